import { expect, test } from 'vitest';
import type { SimulatedService } from '../../simulator/SimulatedService';
import { DynamicRangeMode } from '../../web/veskos/foundation/enums/colour';
import { DeviceBusinessState } from '../../web/veskos/foundation/enums/device';
import { ReplyCode } from '../../web/veskos/foundation/enums/replyCodes';
import { openPage } from '../support/operator';

const BOX = 'SIM25116A';
const DAY_MS = 86_400_000;
const MORNING_MS = Date.UTC(2030, 0, 8, 6);
const NOON_MS = MORNING_MS + DAY_MS / 4;
const SAVE = '.action-dialog .ant-btn-primary:not([disabled])';

function setClock(service: SimulatedService, timeMs: number): void {
  service.happen(({ getDevice, machine }) => {
    getDevice(BOX).clockInfo = { offsetMs: timeMs - machine.now(), zone: 'UTC' };
  });
}

test('a wall is dimmed every day but one, by the clock of its device, and the record tells so', async () => {
  const { page, click, goTo, text, retype, untilGone, service } = await openPage('/device');
  const device = () => service.state.devices[BOX];
  const brightness = () => device()?.cabinetList[0]?.cabinetDisplayParam.brightness.ratio;
  const enterBrightness = (percent: number) => retype('[data-field=brightness-adjust] input', `${percent}\t`);

  setClock(service, MORNING_MS);
  await goTo('/plan');
  await click('[data-command=create-plan]');
  await enterBrightness(30);
  await click('[data-field=repeat] .ant-select');
  await click('.ant-select-item-option[title=Daily]');
  // What was typed is still there after a refusal.
  service.faults.add({ kind: 'refusal', code: ReplyCode.busy, endpoint: 'POST vexhub/plan', times: 1 });
  await click(SAVE);
  await page.waitForSelector('.action-dialog .ant-alert-error');
  await click(SAVE);
  await untilGone('.action-dialog');

  await click('.plan-event ::-p-text(30%)');
  await click('[data-command=edit-plan]');
  await click('.action-dialog ::-p-text(This Schedule)');
  await click(SAVE);
  await enterBrightness(50);
  await click(SAVE);
  await untilGone('.action-dialog');
  expect(device()?.planList.map(({ repeat }) => repeat?.exceptDates)).toEqual([undefined, ['2030-01-08'], undefined]);

  setClock(service, NOON_MS);
  await expect.poll(brightness).toBe(500);
  setClock(service, NOON_MS + DAY_MS);
  await expect.poll(brightness).toBe(300);
  await click('.toolbar ::-p-text(Execution records)');
  await text('.plan-history tbody td:nth-child(5)').toBe('Target brightness 30%, Actual brightness 30%');
  await click('.toolbar ::-p-text(History chart)');
  await page.waitForSelector('.plan-history .uplot canvas');
});

test('an emergency stop takes the power from a wall, and all that was on comes back', async () => {
  const { click, until, untilGone, service } = await openPage('/plan');
  const states = () =>
    service.state.devices[BOX]?.multiCardList.flatMap(({ channels }) => channels.map(({ state }) => state)).join('');
  await click('.toolbar ::-p-text(Relay Configuration)');
  await click('[data-channel="2"] [role=switch]');
  await click(SAVE);
  await expect.poll(states).toBe('11011111');
  await click('[data-channel="3"] .ant-btn');
  await click('.action-dialog [data-field=control-type] .ant-select');
  await click('.ant-select-item-option[title=Temperature]');
  await click('.action-dialog .plan-list > .ant-btn');
  await click(SAVE);
  await untilGone('.action-dialog');
  await click('[data-command=stop-relays]');
  await expect.poll(states).toBe('00000000');
  await click('[data-command=restore-relays]');
  await expect.poll(states).toBe('11011111');

  // The schedule of one wall can be seen while another wall is busy. Its relays can be reached then, and stopped.
  service.cause(BOX, 'condition', { status: DeviceBusinessState.underUpgrade });
  await click('.toolbar ::-p-text(Execution records)');
  await until('.plan-main [role=status]');
  await click('.toolbar ::-p-text(Relay Configuration)');
  await click('[data-command=stop-relays]');
  await expect.poll(states).toBe('00000000');
  await click('aside .screen .ant-select');
  await until('.ant-select-item-option[title="Side LED"]');
});

test('a wall that shows HDR10 is planned only after a choice, which can close the HDR', async () => {
  const { page, click, goTo, untilGone, service } = await openPage('/device');
  const range = () => service.state.devices[BOX]?.screenList[0]?.dynamicRange.actual;
  const { ip, port } = service.state.devices[BOX]?.baseInfo ?? expect.unreachable();
  service.carryOut({
    name: 'PUT screen/color-dynamic-range',
    query: new URLSearchParams(),
    headers: { ip, port: String(port) },
    body: [{ screenId: 1, colorDynamicRange: { preset: DynamicRangeMode.HDR10 } }],
  });
  expect(range()).toBe(DynamicRangeMode.HDR10);
  // A new plan ends at 18:00, and none is taken that is over.
  setClock(service, MORNING_MS);
  await goTo('/plan');
  await click('[data-command=create-plan]');
  await page.waitForSelector('.action-dialog .ant-btn-primary[disabled]');
  await click('.action-dialog ::-p-text(Turn on after disabling HDR)');
  await click(SAVE);
  await untilGone('.action-dialog');
  expect(range()).toBe(DynamicRangeMode.SDR);
  expect(service.state.devices[BOX]?.planList).toHaveLength(2);
});

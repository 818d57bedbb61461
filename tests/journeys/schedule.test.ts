import { expect, test } from 'vitest';
import { openPage } from '../support/operator';

const BOX = 'SIM25116A';
const DAY_MS = 86_400_000;
const MORNING_MS = Date.UTC(2030, 0, 8, 6);
const SAVE = '.action-dialog .ant-btn-primary:not([disabled])';

test('a wall is dimmed every day but one, by the clock of its device, and the record tells so', async () => {
  const { page, click, goTo, text, untilGone, service } = await openPage('/device');
  const device = () => service.state.devices[BOX];
  const brightness = () => device()?.cabinetList[0]?.cabinetDisplayParam.brightness.ratio;
  const setClock = (timeMs: number) =>
    service.happen(({ getDevice, machine }) => {
      getDevice(BOX).clockInfo = { offsetMs: timeMs - machine.now(), zone: 'UTC' };
    });
  async function enterBrightness(percent: number): Promise<void> {
    const field = await page.waitForSelector('[data-field=brightness-adjust] input');
    await field?.click({ count: 3 });
    await field?.type(`${percent}\t`);
  }

  setClock(MORNING_MS);
  await goTo('/plan');
  await click('[data-command=create-plan]');
  await enterBrightness(30);
  await click('[data-field=repeat] .ant-select');
  await click('.ant-select-item-option[title=Daily]');
  await click(SAVE);
  await expect.poll(() => device()?.planList.length).toBe(2);
  await untilGone('.action-dialog');
  await page.screenshot({ path: '/tmp/plan-month.png' });

  await click(`.brightness-plan ::-p-xpath(.//*[contains(@class, "plan-event")][contains(., "30%")])`);
  await page.waitForSelector('[data-command=edit-plan]');
  await new Promise((r) => setTimeout(r, 500));
  await page.screenshot({ path: '/tmp/plan-popup.png' });
  await click('[data-command=edit-plan]');
  await click(SAVE);
  await enterBrightness(50);
  await click(SAVE);
  await expect.poll(() => device()?.planList.length).toBe(3);
  await untilGone('.action-dialog');

  const noon = MORNING_MS + DAY_MS / 4;
  setClock(noon);
  await expect.poll(brightness).toBe(500);
  setClock(noon + DAY_MS);
  await expect.poll(brightness).toBe(300);
  await click('::-p-text(Week)');
  await new Promise((r) => setTimeout(r, 500));
  await page.screenshot({ path: '/tmp/plan-month2.png' });
  await click('::-p-text(Execution records)');
  await text('.plan-history tbody tr td:nth-child(5)').toBe('Target brightness 30%, Actual brightness 30%');
  await page.screenshot({ path: '/tmp/plan-records.png' });
  for (const [name, file] of [
    ['History chart', 'chart'],
    ['Light Sensor', 'sensor'],
    ['Relay Configuration', 'relay'],
  ]) {
    await click(`.toolbar ::-p-text(${name})`);
    await new Promise((r) => setTimeout(r, 1000));
    await page.screenshot({ path: `/tmp/plan-${file}.png` });
  }
});

import { expect, test } from 'vitest';
import { OnOff } from '../../web/veskos/foundation/enums/screen';
import { openPage } from '../support/operator';
import { A } from '../support/showBench';

const BOX = 'SIM25116A';
/** Two outputs of the device: the first shows "Main", and the second belongs to no screen. */
const [USED, FREE] = [101, 103];
const DROPDOWN = '.ant-select-dropdown:not(.ant-select-dropdown-hidden)';

async function openOutputs() {
  const operator = await openPage('/device', { widthPx: 1600, heightPx: 1200 });
  const { click, until, untilGone, service } = operator;
  await click('[data-tester--id=device-home-outputs]');
  return {
    ...operator,
    open: (interfaceId: number) => click(`.interface-card[data-interface="${interfaceId}"]`),
    openTab: (id: string) => click(`.attribute-panel [data-tester--id="${id}"]`),
    async choose(field: string, option: string): Promise<void> {
      await click(`[data-field="${field}"] .ant-select`);
      await click(`${DROPDOWN} .ant-select-item-option[title="${option}"]`);
      await untilGone(DROPDOWN);
    },
    untilPressed: (selector: string) => until(`${selector}[aria-pressed=true]`),
    read: (interfaceId: number, sn = A) =>
      service.state.devices[sn]?.interfaceList.find((one) => one.interfaceId === interfaceId) ?? expect.unreachable(),
  };
}

test('an output of its own is tuned and tested, and one of a screen keeps what it has from there', async () => {
  const { simulator, click, text, until, untilGone, open, openTab, choose, read } = await openOutputs();
  simulator.desk.connect();
  await open(USED);
  await text('.attribute-panel').toContain('PGM');
  await choose('capacity', 'SL');
  await text('[role=dialog]').toContain('On air now: Main.');
  await click('[role=dialog] .ant-btn-default');
  await untilGone('[role=dialog]');
  await openTab('device-attribute-edid');
  await text('.attribute-panel').toContain('The screen is created. Please adjust on the screen configuration page.');
  await until('.attribute-panel .ant-btn-primary:disabled');

  await open(FREE);
  await choose('choice.resolution', '1280 × 720');
  await click('.attribute-panel .ant-btn-primary:enabled');
  await expect.poll(() => read(FREE).presetThumbTiming).toMatchObject({ width: 1280, height: 720 });
  await openTab('device-attribute-base');
  await choose('capacity', 'DL');
  await text(`.interface-card[data-interface="${FREE}"] abbr`).toBe('DL');
  expect(read(USED).auxiliaryInfo.connectorInfo.capacity).toBe(2);

  await openTab('device-attribute-effect');
  await expect
    .poll(() => simulator.desk.read().knobs.map(({ boundTo }) => boundTo))
    .toMatchObject(['contrast', 'brightness', 'hue', 'saturation']);
  for (let step = 0; step < 5; step++) simulator.desk.turnKnob(1, 1);
  await expect.poll(() => read(FREE).imageQuality?.contrast.coefficient).toBe(55);
  await click('[role=switch][aria-label="Test pattern"]');
  await click('[aria-label="Grid"]:enabled');
  await expect.poll(() => read(FREE).testPattern).toMatchObject({ enable: OnOff.on, type: 8, grid: 64 });
});

test('the cabinets on a port of a sender blink until another port is chosen or the page is left', async () => {
  const { service, enter, goTo, click, text, open, untilPressed } = await openOutputs();
  await enter(BOX);
  await click('[data-tester--id=device-home-outputs]');
  await text('.interface-card[data-interface="101"] strong').toBe('OPT 10G');
  await open(101);
  await text('.port-loads').toContain('Port 20');
  const listBlinking = () => service.state.devices[BOX]?.deviceMapping.locatedPortIDs;
  for (const port of [3, 5]) {
    await click(`.net-ports [data-port="${port}"]`);
    await untilPressed(`[data-port="${port}"]`);
    await expect.poll(listBlinking).toEqual([port]);
  }
  await goTo('/screen');
  await expect.poll(listBlinking).toEqual([]);
});

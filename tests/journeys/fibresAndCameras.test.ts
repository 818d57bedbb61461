import { expect, test } from 'vitest';
import { SdiMatrixSourceType } from '../../web/veskos/foundation/enums/interface';
import { startHosted } from '../support/hostedConsole';
import { operate } from '../support/operator';
import { screenRow } from '../support/show/layerVerbs';

const [BOX, ROOM] = ['SIM25116A', 'SIM30006M'];

/** A technician sends pictures through fibres and to SDI monitors, and finds out why a camera has no picture. */
test('the fibre ports, the SDI matrix and the cameras of a device', async () => {
  const { openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  const { service } = simulator;
  await page.setViewport({ width: 1600, height: 1000 });
  const hands = operate(page);
  const { click, text, until, untilGone } = hands;

  await text(`[data-sn=${BOX}] .device-activity`).toBe('Online');
  await hands.enter(BOX);
  await click('[data-slot="100"] h3 button');
  await click('[data-fiber="2"] [role=switch]');
  await until('[data-fiber="2"] [role=switch][aria-checked=true]');
  expect(service.state.devices[BOX]?.baseInfo.fibers?.map(({ loopSwitch }) => loopSwitch)).toEqual([0, 1, 0, 0]);
  service.cause(BOX, 'mixedFibres', { isMixed: true });
  await text('.attribute-panel [role=alert]').toContain('Use OPT 1 to 4 either all');
  service.cause(BOX, 'mixedFibres', { isMixed: false });
  await untilGone('.attribute-panel [role=alert]');

  await hands.chooseFromMenu('#project', 'Open project');
  await hands.tick('PRJ3');
  await click('[role=dialog] .ant-btn-primary');
  await untilGone('[role=dialog]');
  await text(`[data-sn=${ROOM}] .device-activity`).toBe('Online');
  await hands.enter(ROOM);
  await click('[data-slot="14"] [data-interface="222"] button');
  await click('[data-output="222"] .ant-select');
  await click('.ant-select-item-option[title="Single link input"]');
  await text('[data-output="222"]').toContain('Single link input');
  service.cause(ROOM, 'signal', { interfaceId: 2, signal: 'none' });
  await text('[data-output="222"]').toContain('The source is offline.');
  const { Input } = SdiMatrixSourceType;
  expect(service.state.devices[ROOM]?.sdiMatrix).toEqual({ 222: { sourceType: Input, sourceId: 2 } });
  await click('[data-slot="13"] h3 button');
  await text('.attribute-panel').toContain('192.0.2.10');

  await hands.goTo('/editor');
  await click(screenRow(`${ROOM}-3`));
  await click('.scene-layers [data-layer="3"]');
  await click('.name-fields .remote-control button');
  await text('[role=dialog]').toContain('Authentication failed');
  await click('[role=dialog] [data-tester--id=ipc-decode-details]');
  await text('.ipc-stream-info').toContain('None');
  await click('[role=dialog] [data-tester--id=ipc-resource-details]');
  await text('.ipc-stream-info').toContain('4/16');
  await click('[role=dialog] .ant-btn-primary');
  await untilGone('[role=dialog]');
});

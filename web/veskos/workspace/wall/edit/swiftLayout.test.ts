import '../../../../../tests/support/drawnInProcess';
import { setTimeout } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { startLiveReports } from '../../../../../tests/support/liveReports';
import { closeProject } from '../../../device/project/projectActions';
import { closeSwiftLayout, mappedCanvasesAtom, startSwiftLayout, switchCabinetMapping } from './swiftLayout';

const BOX = 'SIM25116A';

test('the numbers on a wall go with the layout that needs them, with the page and with the project', async () => {
  const { service, device } = await startLiveReports();
  const readNumbered = () => device(BOX).deviceMapping.canvasIDs;
  const [id = 0] = device(BOX).canvasList.map(({ canvasID }) => canvasID);
  service.faults.add({ kind: 'delay', delayMs: 200, endpoint: 'PUT cabinet/device-mapping', times: 1 });
  startSwiftLayout(BOX, [id]);
  closeSwiftLayout();
  await setTimeout(250);
  await expect.poll(readNumbered).toEqual([]);

  for (const leave of [() => window.dispatchEvent(new window.Event('pagehide')), closeProject]) {
    await switchCabinetMapping(BOX, true, [id]);
    expect(readNumbered()).toEqual([id]);
    leave();
    await expect.poll(readNumbered).toEqual([]);
  }
});

test('a device that does not show its numbers takes those of no other off the page', async () => {
  const { device } = await startLiveReports();
  const [id = 0] = device(BOX).canvasList.map(({ canvasID }) => canvasID);
  await Promise.all([switchCabinetMapping('gone', true, [1]), switchCabinetMapping(BOX, true, [id])]);
  expect([...mappedCanvasesAtom.get()]).toEqual([[BOX, [id]]]);
});

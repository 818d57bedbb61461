import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { A } from '../../../../tests/support/showBench';
import { startVirtualPage } from '../../../../tests/support/virtual/virtualPage';
import { pass, runOut } from '../../../../tests/support/virtual/virtualTime';
import { closeProject } from '../../device/project/projectActions';
import { undoLayerEdit } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { opacitySection } from './effectSections';

vi.mock('../../foundation/logging/logger');

let page: Awaited<ReturnType<typeof startVirtualPage>>;
beforeEach(async () => {
  page = await startVirtualPage();
  onTestFinished(page.stop);
});

const findLayer = () =>
  useEditorStore.getState().layerList.find(({ general }) => general.name === 'Keynote') ?? expect.unreachable();
const readHeld = () => page.device(A).layerList.find(({ layerId }) => layerId === findLayer().layerId)?.opacity;
const readBoth = () => [findLayer().opacity, readHeld()];
const change = () => runOut(opacitySection.setting.set([findLayer()], () => 40));

test('a change that was made without an answer counts, and can be undone', async () => {
  const before = findLayer().opacity;
  page.service.faults.add({ kind: 'stall', endpoint: 'PUT layers/opacity', times: 1 });
  expect([await change(), readBoth(), page.toasts]).toEqual([true, [40, 40], []]);
  expect([await runOut(undoLayerEdit()), readBoth()]).toEqual([true, [before, before]]);
});

test('a change that was not made without an answer is taken back, and the operator hears of it', async () => {
  const before = findLayer().opacity;
  page.service.faults.add({ kind: 'drop', endpoint: 'PUT layers/opacity', times: 1 });
  expect([await change(), readBoth()]).toEqual([false, [before, before]]);
  expect(page.toasts).toEqual([expect.stringContaining('Check before you try again')]);
  await pass(2000);
  // A slow service may still make it, and no report tells of that.
  page.service.happen((step) => {
    for (const layer of step.getDevice(A).layerList) if (layer.layerId === findLayer().layerId) layer.opacity = 40;
  });
  await pass(6000);
  expect(readBoth()).toEqual([40, 40]);
});

/** Makes a change whose answer is lost, and stops while the device is asked about it, which it does not answer either. */
async function changeUntilAsked(): Promise<ReturnType<typeof opacitySection.setting.begin>> {
  page.service.faults.add({ kind: 'drop', endpoint: 'PUT layers/opacity', times: 1 });
  page.service.faults.add({ kind: 'drop', endpoint: 'GET layers/list-detail', times: 1 });
  const gesture = opacitySection.setting.begin([findLayer()]);
  gesture.move(() => 40);
  await pass(6500);
  return gesture;
}

test('nobody hears of a change whose project is closed while the device is asked', async () => {
  void (await changeUntilAsked()).end();
  closeProject();
  await pass(15_000);
  expect(page.toasts).toEqual([]);
});

test('a hand that moves on while the device is asked loses nothing', async () => {
  const gesture = await changeUntilAsked();
  expect(gesture.move(() => 50)).toBe(true);
  await pass(4000);
  expect(gesture.move(() => 60)).toBe(true);
  expect([await runOut(gesture.end()), readBoth(), page.toasts]).toEqual([true, [60, 60], []]);
});

test('a click while the device is asked about the one before is carried out', async () => {
  const first = (await changeUntilAsked()).end();
  const second = opacitySection.setting.set([findLayer()], () => 50);
  expect([await runOut(Promise.all([first, second])), readBoth(), page.toasts]).toEqual([[true, true], [50, 50], []]);
});

test('a hand that never rests hears that the device is silent', async () => {
  page.service.faults.add({ kind: 'drop', endpoint: 'PUT layers/opacity' });
  page.service.faults.add({ kind: 'drop', endpoint: 'GET layers/list-detail' });
  const gesture = opacitySection.setting.begin([findLayer()]);
  let moves = 0;
  while (moves < 200 && gesture.move(() => moves % 50)) {
    moves++;
    await pass(100);
  }
  expect([moves < 200, page.toasts]).toEqual([true, [expect.stringContaining('Check before you try again')]]);
});

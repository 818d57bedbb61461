import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { A } from '../../../../tests/support/showBench';
import { startVirtualPage } from '../../../../tests/support/virtual/virtualPage';
import { pass, runOut } from '../../../../tests/support/virtual/virtualTime';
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

import { expect, onTestFinished, test } from 'vitest';
import { MAIN, select, startLiveLayers } from '../../../../../tests/support/liveLayers';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { screenPagingAtom } from '../scene/screenPaging';
import { turnToScreens } from './selectOnCanvas';

test('layers stay selected only while their screen is in sight', async () => {
  await startLiveLayers();
  select('Keynote');
  const countSelected = () => useEditorStore.getState().selectedLayerData.length;
  const before = screenPagingAtom.get();
  onTestFinished(() => screenPagingAtom.set(before));
  screenPagingAtom.set({ guids: ['a', 'b', MAIN, 'd', 'e', 'f', 'g', 'h', 'i', 'j', 'k'], drawStartIndex: 0 });
  turnToScreens(-1);
  expect(countSelected()).toBe(1);
  turnToScreens(1);
  expect(countSelected()).toBe(0);
});

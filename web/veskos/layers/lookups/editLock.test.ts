import { expect, test } from 'vitest';
import { shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { OnOff } from '../../foundation/enums/screen';
import { changeScreenShares } from '../../screens/model/changeScreenShares';
import { EditorMode, editorModeAtom } from '../editorMode';
import { useEditorStore } from '../layerEditorStore';
import { findEditHold, findLayerObstacle } from './editLock';

test('layers wait while merged sources are edited in the place of the canvas', () => {
  editorModeAtom.set(EditorMode.mergedSourceEdit);
  expect(findEditHold('Main')).toBe('mosaic-merged-source-editing');
  editorModeAtom.set(EditorMode.layerEdit);
  expect(findEditHold('Main')).toBeUndefined();
});

test('a frozen layer waits, except on an LED wall', async () => {
  await startLiveLayers();
  const SENDER = 'SIM25116A';
  changeScreenShares(SENDER, (share) => ({ ...share, pgmEdit: OnOff.on }));
  const onWall = useEditorStore.getState().layerList.find(({ sn }) => sn === SENDER) ?? expect.unreachable();
  const obstacles = [shown('Keynote'), onWall].map((layer) =>
    findLayerObstacle({ ...layer, general: { ...layer.general, isFreeze: OnOff.on } }),
  );
  expect(obstacles).toEqual(['layer-edit-frozen', undefined]);
});

import { expect, test } from 'vitest';
import { EditorMode, editorModeAtom } from '../editorMode';
import { findEditHold } from './editLock';

test('layers wait while merged sources are edited in the place of the canvas', () => {
  editorModeAtom.set(EditorMode.mergedSourceEdit);
  expect(findEditHold('Main')).toBe('mosaic-merged-source-editing');
  editorModeAtom.set(EditorMode.layerEdit);
  expect(findEditHold('Main')).toBeUndefined();
});

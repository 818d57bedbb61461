import { ownedBy } from '../api/stores/owners';
import { createAtom } from '../foundation/stores/atom';

/** The things that the operating page can edit. */
export enum EditorMode {
  layerEdit = 'layerEdit',
  /** The editor of merged sources stands in the place of the canvas. Layers cannot be changed meanwhile. */
  mergedSourceEdit = 'mergedSourceEdit',
}

export const editorModeAtom = ownedBy('project', createAtom<EditorMode>('editor-mode', EditorMode.layerEdit));

import { ownedBy } from '../../api/stores/owners';
import { FIRST_LAYER_CREATE_OFFSET } from '../../device/placement/layerCreateOffset';
import type { SourceItem } from '../../device/sources/sourceItems';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { createAtom } from '../../foundation/stores/atom';
import { isInTheWay } from '../actions/isInTheWay';
import { useEditorStore } from '../layerEditorStore';
import { isPvwSceneForScreen } from '../screenActivation';
import { dropSourceOnScreen } from './dropSource';
import { findPlaceForKey } from './findPlaceForKey';

const sceneType = RegionFlag.PVW;

/** Where the last layer was put, and on which device. Outputs of two devices may have the same id. */
const lastPlaceAtom = ownedBy('project', createAtom('last-key-layer-place', { ...FIRST_LAYER_CREATE_OFFSET, sn: '' }));

/**
 * Puts a source on the preview without a pointer, for operators who work by keyboard. It always makes a new layer, and
 * never one that is on air.
 */
export async function putSourceOnPreview(source: SourceItem): Promise<boolean> {
  const { activatedScreenData: screen } = useEditorStore.getState();
  if (!screen) return !isInTheWay('editor-please-select-the-screen-first');
  if (!isPvwSceneForScreen(screen)) return !isInTheWay('source-drop-no-preview');
  const { point, next } = findPlaceForKey(source, screen, sceneType, lastPlaceAtom.get());
  lastPlaceAtom.set({ ...next, sn: source.sn });
  return dropSourceOnScreen(source, { guid: screen.guid, sceneType, point });
}

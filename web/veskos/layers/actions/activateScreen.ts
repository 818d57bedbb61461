import { isEqual } from '../../../common/isEqual';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import type { ActivatedScreen } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../layerEditorStore';
import { selectLayers } from './selectLayers';

/** Activates one region of a screen: its preview or its programme. The tools then work on the layers there. */
export function activateScreen({ guid, sceneType }: ActivatedScreen): void {
  const { activatedScreen, screenListModel, setActivatedScreen } = useEditorStore.getState();
  if (!findScreenByGuid(guid, screenListModel) || isEqual(activatedScreen, { guid, sceneType })) return;
  setActivatedScreen({ guid, sceneType });
}

/**
 * Deselects all layers outside the activated region. Otherwise a key could change a layer that the operator has turned
 * away from.
 */
export function dropSelectionElsewhere(): void {
  const { activatedScreen: active, selectedLayerData } = useEditorStore.getState();
  const kept = getScreenLayers(active?.guid, selectedLayerData, [active?.sceneType]);
  if (kept.length < selectedLayerData.length) selectLayers(kept.map(({ sn, layerId }) => ({ id: layerId, sn })));
}

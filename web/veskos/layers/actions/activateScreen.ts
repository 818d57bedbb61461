import { isEqual } from '../../../common/isEqual';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import type { ActivatedScreen } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../layerEditorStore';
import { selectLayers } from './selectLayers';

/** Chooses the window that the tools work on. */
export function activateScreen({ guid, sceneType }: ActivatedScreen): void {
  const { activatedScreen, screenListModel, setActivatedScreen } = useEditorStore.getState();
  if (!findScreenByGuid(guid, screenListModel) || isEqual(activatedScreen, { guid, sceneType })) return;
  setActivatedScreen({ guid, sceneType });
}

/** A key must not hit a layer of a window that the operator has left. */
export function dropSelectionElsewhere(): void {
  const { activatedScreen: active, selectedLayerData } = useEditorStore.getState();
  const kept = getScreenLayers(active?.guid, selectedLayerData, [active?.sceneType]);
  if (kept.length < selectedLayerData.length) selectLayers(kept.map(({ sn, layerId }) => ({ id: layerId, sn })));
}

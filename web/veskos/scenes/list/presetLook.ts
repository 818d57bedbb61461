import { getBoundingRect } from '../../../common/geometry/rectangles';
import { type AggregatedPreset, listPresetScreenGuids } from '../../device/presets/presetList';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import type { PresetDetail } from '../../foundation/types/preset';
import { findEditorScreen } from '../../layers/lookups/findEditorScreen';

/** Bits 16 to 31 of a layer's id name its screen. */
export const SCREEN_ID_STEP = 0x10000;

/** Set in the ids of the preview's layers. */
export const PVW_BIT = 0x8000;

export const listDetailLayers = (detail: PresetDetail | undefined, screenId: number) =>
  (detail?.layers ?? []).filter(
    ({ layerId, layerIdObj }) => (layerIdObj.attachScreenId ?? Math.floor(layerId / SCREEN_ID_STEP)) === screenId,
  );

/**
 * The first screen of a preset as it was saved, over all its devices. Nothing when its screens are gone. A preset that
 * has no window for it is shown on the screen as it is now.
 */
export function getPresetLook({ sceneInfoList }: AggregatedPreset) {
  const [first] = listPresetScreenGuids(sceneInfoList);
  const parts = sceneInfoList.flatMap(({ sn, screens, detail }) =>
    screens.flatMap(({ guid, window, screenIdObj }) =>
      guid === first ? { window, layers: listDetailLayers(detail, screenIdObj.id).map((one) => ({ ...one, sn })) } : [],
    ),
  );
  if (parts.length === 0) return undefined;
  const saved = parts.flatMap(({ window }) => (window.width > 0 ? window : []));
  const { mosaic, physicalSize } = findEditorScreen(first) ?? {};
  const present = mosaic?.window;
  return {
    physicalSize,
    screen: getBoundingRect(saved.length > 0 || !present ? saved : [present]),
    layers: parts.flatMap(({ layers }) => layers).filter(({ layerIdObj }) => layerIdObj.type !== LayerTypeBit.cut),
  };
}

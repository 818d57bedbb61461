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

/** How many screens a preset's picture has room for. Of more, each would be a few pixels wide, or none. */
const MAX_PICTURED_SCREENS = 16;

/** The first screens of a preset as they were saved, each over all its devices. Those that are gone are left out. */
export const listPresetLooks = ({ sceneInfoList }: AggregatedPreset) =>
  listPresetScreenGuids(sceneInfoList)
    .slice(0, MAX_PICTURED_SCREENS)
    .flatMap((guid) => getScreenLook(sceneInfoList, guid) ?? []);

/** A preset that has no window for the screen is shown on the screen as it is now. */
function getScreenLook(sceneInfoList: AggregatedPreset['sceneInfoList'], wanted: string) {
  const parts = sceneInfoList.flatMap(({ sn, screens, detail }) =>
    screens.flatMap(({ guid, window, screenIdObj }) =>
      guid === wanted
        ? { window, layers: listDetailLayers(detail, screenIdObj.id).map((one) => ({ ...one, sn })) }
        : [],
    ),
  );
  if (parts.length === 0) return undefined;
  const saved = parts.flatMap(({ window }) => (window.width > 0 ? window : []));
  const { mosaic, physicalSize } = findEditorScreen(wanted) ?? {};
  const present = mosaic?.window;
  return {
    guid: wanted,
    physicalSize,
    screen: getBoundingRect(saved.length > 0 || !present ? saved : [present]),
    layers: parts.flatMap(({ layers }) => layers).filter(({ layerIdObj }) => layerIdObj.type !== LayerTypeBit.cut),
  };
}

import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { findKeyLayerPoint } from '../../device/placement/keyLayerPoint';
import { FIRST_LAYER_CREATE_OFFSET, type LayerCreateOffset } from '../../device/placement/layerCreateOffset';
import { getFreeResourceSlots } from '../../device/resources/resourceSlots';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import type { SourceItem } from '../../device/sources/sourceItems';
import type { RegionFlag } from '../../foundation/enums/deviceData';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../layerEditorStore';

/** Finds the place for a new layer that is made without a pointer, beside the last one that was made in the same way. */
export function findPlaceForKey(
  source: SourceItem,
  screen: ScreenRecord,
  sceneType: RegionFlag,
  last: LayerCreateOffset & { sn: string },
) {
  const { screenResourceModel, layerList } = useEditorStore.getState();
  const { guid } = screen;
  return findKeyLayerPoint({
    source,
    screen,
    sceneType,
    interfaces: readDeviceInterfaceList(source.sn),
    freeSlots: getFreeResourceSlots(findScreenByGuid(guid, screenResourceModel)?.deviceList ?? [], sceneType),
    enabledLayers: getScreenLayers(guid, layerList, [sceneType]).filter(({ enable }) => enable),
    last: last.sn === source.sn ? last : FIRST_LAYER_CREATE_OFFSET,
  });
}

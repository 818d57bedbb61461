import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { findKeyLayerPoint } from '../../device/placement/keyLayerPoint';
import { FIRST_LAYER_CREATE_OFFSET } from '../../device/placement/layerCreateOffset';
import { getFreeResourceSlots } from '../../device/resources/resourceSlots';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import type { SourceItem } from '../../device/sources/sourceItems';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { isInTheWay } from '../actions/isInTheWay';
import { useEditorStore } from '../layerEditorStore';
import { isPvwSceneForScreen } from '../screenActivation';
import { dropSourceOnScreen } from './dropSource';

const sceneType = RegionFlag.PVW;

/** Where the last layer was put, and on which device. Outputs of two devices may have the same id. */
let last = { ...FIRST_LAYER_CREATE_OFFSET, sn: '' };

/**
 * Puts a source on the preview without a pointer, for operators who work by keyboard. It always makes a new layer, and
 * never one that is on air.
 */
export async function putSourceOnPreview(source: SourceItem): Promise<boolean> {
  const { activatedScreenData: screen, screenResourceModel, layerList } = useEditorStore.getState();
  if (!screen) return !isInTheWay('editor-please-select-the-screen-first');
  if (!isPvwSceneForScreen(screen)) return !isInTheWay('source-drop-no-preview');
  const { guid } = screen;

  const { point, next } = findKeyLayerPoint({
    source,
    interfaces: readDeviceInterfaceList(source.sn),
    screen,
    sceneType,
    freeSlots: getFreeResourceSlots(findScreenByGuid(guid, screenResourceModel)?.deviceList ?? [], sceneType),
    enabledLayers: getScreenLayers(guid, layerList, [sceneType]).filter(({ enable }) => enable),
    last: last.sn === source.sn ? last : FIRST_LAYER_CREATE_OFFSET,
  });
  last = { ...next, sn: source.sn };
  return dropSourceOnScreen(source, { guid, sceneType, point });
}

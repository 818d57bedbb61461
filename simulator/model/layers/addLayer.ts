import type { Rectangle } from '../../../web/common/geometry/shapes';
import { listBorderTypes } from '../../../web/veskos/foundation/enums/borderTypes';
import { LayerTypeBit, type RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { OnOff, ScreenType } from '../../../web/veskos/foundation/enums/screen';
import type { LayerRecord, SourceReference } from '../../../web/veskos/foundation/types/layer';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import { refuse } from '../Refusal';
import { isBackground, isOsdLayer, isStacked, listLayers, listRegions } from './findLayers';
import { BACKGROUND_NUMBER, findFreeNumber, OSD_NUMBER } from './layerIds';
import { setLayerSource } from './layerSources';
import { setLayerWindow } from './layerWindows';
import { makeLayer } from './makeLayer';
import type { LayerHost } from './sections';

export interface LayerDraft {
  window: Rectangle;
  /** The type of the layer. By default it follows from the type of the screen. */
  type?: LayerTypeBit;
  source?: SourceReference;
  name?: string;
  /** The start of the name, which the layer's serial completes. It counts when no name is given. */
  namePrefix?: string;
}

const DEFAULT_NAME_PREFIX = 'Layer ';

/**
 * Puts a new layer in front of the others, with the lowest free id and serial. The caller has to ask `requireResources`
 * whether the cards can carry it.
 */
export function addLayer(
  device: LayerHost,
  screen: DeviceScreenInfo,
  region: RegionFlag,
  draft: LayerDraft,
): LayerRecord {
  if (!listRegions(screen).includes(region)) refuse(`screen ${screen.screenId} has no region ${region}`);

  const stack = listLayers(device, screen.screenId, region).filter(isStacked);
  const numbers = stack.map(({ layerIdObj }) => layerIdObj.id);
  const serials = stack.map(({ serial }) => serial);
  const layer = makeLayer(screen, region, findFreeNumber(numbers, 0), draft.type);
  layer.border.type = listBorderTypes(device.baseInfo.modelId)[0] ?? layer.border.type;
  layer.serial = findFreeNumber(serials, 1);
  layer.zorder = Math.max(0, ...stack.map(({ zorder }) => zorder)) + 1;
  layer.general.name = draft.name || `${draft.namePrefix ?? DEFAULT_NAME_PREFIX}${layer.serial}`;
  if (draft.source) setLayerSource(device, layer, draft.source);
  setLayerWindow(device, layer, draft.window);
  device.layerList.push(layer);
  return layer;
}

/** The place of OSD layers in the stack, in front of all others. */
const OSD_ZORDER = 0x7fff;

/** Adds the OSD layer. A device has only one in its programmes, and one in its previews. */
export function addOsdLayer(
  device: LayerHost,
  screen: DeviceScreenInfo,
  region: RegionFlag,
  { window, source, name }: LayerDraft,
): LayerRecord {
  if (!listRegions(screen).includes(region)) refuse(`screen ${screen.screenId} has no region ${region}`);
  if (device.layerList.some((layer) => isOsdLayer(layer) && layer.layerIdObj.sceneType === region)) {
    refuse('the device has an OSD layer already');
  }
  const layer = makeLayer(screen, region, OSD_NUMBER, LayerTypeBit.osd);
  layer.zorder = OSD_ZORDER;
  layer.general.name = name || 'OSD';
  if (source) setLayerSource(device, layer, source);
  setLayerWindow(device, layer, window);
  device.layerList.push(layer);
  return layer;
}

/** Adds the background layers that a normal screen always has in each region, switched off. Gives the new ones. */
export function addBackgroundLayers(device: LayerHost, screen: DeviceScreenInfo): LayerRecord[] {
  if (screen.screenIdObj.type !== ScreenType.normal) return [];
  return listRegions(screen)
    .filter((region) => !listLayers(device, screen.screenId, region).some(isBackground))
    .map((region) => {
      const layer = makeLayer(screen, region, BACKGROUND_NUMBER, LayerTypeBit.bkg);
      layer.enable = OnOff.off;
      layer.general.name = 'BKG';
      setLayerWindow(device, layer, screen.mosaic.window);
      device.layerList.push(layer);
      return layer;
    });
}

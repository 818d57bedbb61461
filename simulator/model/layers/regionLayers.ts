import { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { listStayingOsd } from '../../../web/veskos/foundation/enums/stayingOsd';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import { snapshot } from '../transact';
import { addBackgroundLayers } from './addLayer';
import { isBackground, isBackgroundMovable, listLayers } from './findLayers';
import { composeLayerId, getLayerNumber } from './layerIds';
import { setLayerSource } from './layerSources';
import { setLayerWindow } from './layerWindows';
import type { LayerHost } from './sections';

// Moves whole regions for cut, take and presets. These rules change the state and report nothing.

/** What a region has lost and gained, in the form of a preset's play report. */
export interface LayerExchange {
  deleteLayers: { layerId: number }[];
  createLayers: LayerRecord[];
}

/** Removes layers, and gives the entries of a deletion report. */
export function removeLayers(device: LayerHost, layers: readonly LayerRecord[]): { layerId: number }[] {
  const ids = new Set(layers.map(({ layerId }) => layerId));
  device.layerList = device.layerList.filter(({ layerId }) => !ids.has(layerId));
  device.selectedLayerIds = device.selectedLayerIds.filter((layerId) => !ids.has(layerId));
  return [...ids].map((layerId) => ({ layerId }));
}

const listStaying = (
  device: LayerHost,
  screen: DeviceScreenInfo,
  region: RegionFlag,
  coming: readonly LayerRecord[],
) => (region === RegionFlag.PGM ? listStayingOsd(listLayers(device, screen.screenId, region), coming) : []);

/**
 * Makes copies of the layers, which may come from either region or from a preset, the whole content of a region. They
 * keep their numbers, serials and pairs, and get the ids of the region and their sources as those are today.
 */
export function replaceRegionLayers(
  device: LayerHost,
  screen: DeviceScreenInfo,
  region: RegionFlag,
  layers: readonly LayerRecord[],
): LayerExchange {
  const copies = snapshot(layers);
  const staying = listStaying(device, screen, region, layers);
  const isGoing = (layer: LayerRecord) => !staying.includes(layer);
  const deleteLayers = removeLayers(device, listLayers(device, screen.screenId, region).filter(isGoing));
  const toRegion = (layerId: number) => layerId && composeLayerId(screen.screenId, region, getLayerNumber(layerId));
  for (const layer of copies) {
    Object.assign(layer, {
      layerId: toRegion(layer.layerId),
      cutId: toRegion(layer.cutId),
      fillId: toRegion(layer.fillId),
    });
    Object.assign(layer.layerIdObj, { sceneType: region, screenGuid: screen.guid, attachScreenId: screen.screenId });
    setLayerSource(device, layer, layer.source.primary);
    const isCovering = isBackground(layer) && !isBackgroundMovable(device);
    setLayerWindow(device, layer, isCovering ? screen.mosaic.window : layer.window);
  }
  device.layerList.push(...copies);
  addBackgroundLayers(device, screen);
  return { deleteLayers, createLayers: listLayers(device, screen.screenId, region).filter(isGoing) };
}

/** Copies the programme into the preview, without what the programme keeps for itself. */
export function copyRegionLayers(device: LayerHost, screen: DeviceScreenInfo, from: RegionFlag, to: RegionFlag) {
  const staying = listStaying(device, screen, from, []);
  const layers = listLayers(device, screen.screenId, from).filter((layer) => !staying.includes(layer));
  return replaceRegionLayers(device, screen, to, layers);
}

export function swapRegionLayers(device: LayerHost, screen: DeviceScreenInfo): void {
  const staying = listStaying(device, screen, RegionFlag.PGM, listLayers(device, screen.screenId, RegionFlag.PVW));
  const onAir = listLayers(device, screen.screenId, RegionFlag.PGM).filter((layer) => !staying.includes(layer));
  copyRegionLayers(device, screen, RegionFlag.PVW, RegionFlag.PGM);
  replaceRegionLayers(device, screen, RegionFlag.PVW, onAir);
}

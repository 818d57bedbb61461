import { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { keepUnheldParams } from '../../../web/veskos/foundation/enums/presetParams';
import { PresetLoadType } from '../../../web/veskos/foundation/enums/presets';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { PresetDetail } from '../../../web/veskos/foundation/types/preset';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import { isOsdLayer, isStacked, listLayers } from '../layers/findLayers';
import { findFreeNumber, getLayerNumber } from '../layers/layerIds';
import { type LayerExchange, replaceRegionLayers } from '../layers/regionLayers';
import type { LayerHost } from '../layers/sections';
import { snapshot } from '../transact';
import { PRESET_PARAMS } from './presetParams';
import { listPresetLayers } from './presetRecords';

/** Plans what a region holds after a load: `kept` of its own layers, and the preset's `coming`. Both are copies. */
export function planRestore(device: LayerHost, screen: DeviceScreenInfo, region: RegionFlag, preset: PresetDetail) {
  const saved = snapshot(listPresetLayers(preset, screen.screenId));
  followScreen(saved, screen, preset);
  const shown = listLayers(device, screen.screenId, region);
  const coming = snapshot([...keepUnheldParams(saved, shown, preset.params ?? [], PRESET_PARAMS)]);
  // The programme loses its OSD layer with every load, and a preview only when another one comes.
  const isReplaced = (layer: LayerRecord) =>
    isOsdLayer(layer)
      ? region === RegionFlag.PGM || coming.some(isOsdLayer)
      : coming.some(({ serial }) => serial === layer.serial);
  const isSpared = (layer: LayerRecord) => preset.loadType === PresetLoadType.relative && !isReplaced(layer);
  return { kept: snapshot(shown.filter(isSpared)), coming };
}

/** Puts a preset into a region. Gives the layers that went and came, without those that stayed. */
export function restoreLayers(
  device: LayerHost,
  screen: DeviceScreenInfo,
  region: RegionFlag,
  preset: PresetDetail,
): LayerExchange {
  const { kept, coming } = planRestore(device, screen, region, preset);
  if (kept.length > 0) {
    avoidNumbers(coming, kept);
    restack([...kept, ...coming]);
  }
  const { deleteLayers, createLayers } = replaceRegionLayers(device, screen, region, [...kept, ...coming]);
  const isExchanged = ({ layerId }: { layerId: number }) => !kept.some((layer) => layer.layerId === layerId);
  return { deleteLayers: deleteLayers.filter(isExchanged), createLayers: createLayers.filter(isExchanged) };
}

/** Moves saved layers along with their screen, which may have another place now. */
function followScreen(layers: LayerRecord[], { screenId, mosaic }: DeviceScreenInfo, { screens }: PresetDetail): void {
  const saved = screens.find((screen) => screen.screenId === screenId)?.window ?? mosaic.window;
  for (const { window } of layers) {
    window.x += mosaic.window.x - saved.x;
    window.y += mosaic.window.y - saved.y;
  }
}

/** Gives coming layers free numbers. Serials can be edited, so a layer that stays may have the number of another. */
function avoidNumbers(coming: LayerRecord[], kept: LayerRecord[]): void {
  const numbersOf = (layers: LayerRecord[]) => layers.map(({ layerId }) => getLayerNumber(layerId));
  for (const layer of coming) {
    const oldId = layer.layerId;
    const number = getLayerNumber(oldId);
    if (!numbersOf(kept).includes(number)) continue;
    layer.layerIdObj.id = findFreeNumber(numbersOf([...kept, ...coming]), number);
    layer.layerId += layer.layerIdObj.id - number;
    for (const partner of coming) {
      if (partner.cutId === oldId) partner.cutId = layer.layerId;
      if (partner.fillId === oldId) partner.fillId = layer.layerId;
    }
  }
}

/** Numbers the stack anew. Of two layers at the same height, the later one in the list goes in front. */
function restack(layers: LayerRecord[]): void {
  const stack = layers.filter(isStacked).sort((a, b) => a.zorder - b.zorder);
  for (const [index, layer] of stack.entries()) layer.zorder = index + 1;
}

// What a device will hold after a load, worked out from the preset's layers. Its reports have the last word.

import { getScreenLayers, isBackgroundLayer } from '../../device/layerRules/layerLookup';
import type { SceneInfo } from '../../device/presets/presetList';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { PresetLoadType } from '../../foundation/enums/presets';
import type { LayerRecord } from '../../foundation/types/layer';
import type { PresetDetail } from '../../foundation/types/preset';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import type { Layers } from '../../layers/changeLayers';
import { listDetailLayers, SCREEN_ID_STEP } from '../list/presetLook';

export interface RestoreContext {
  layerList: Layers;
  screenList: readonly DeviceScreenInfo[];
}

/** The whole content of one region of a screen. */
export interface RegionContent {
  guid: string;
  layers: Layers;
}

const PVW_BIT = 0x8000;

const numberOf = ({ layerId }: LayerRecord) => layerId % PVW_BIT;

/** Nothing while the preset's layers have not been read. */
export function restoreLayersFromPresetCache(
  { detail, loadType }: Pick<SceneInfo, 'detail' | 'loadType'>,
  region: RegionFlag,
  { layerList, screenList }: RestoreContext,
): RegionContent[] {
  if (!detail) return [];
  return detail.screens.flatMap((saved) => {
    const screen = screenList.find(({ screenId }) => screenId === Number(saved.screenId));
    if (!screen) return [];
    const coming = listDetailLayers(detail, screen.screenId);
    // A cut layer has the serial of its fill layer, so the two stay or go together.
    const kept = getScreenLayers(screen.guid, layerList, [region]).filter(
      ({ serial }) => loadType === PresetLoadType.relative && !coming.some((layer) => layer.serial === serial),
    );
    const numbers = dealNumbers(coming, kept);
    const toId = (layerId: number) => {
      const number = numbers.get(layerId);
      return number === undefined
        ? 0
        : screen.screenId * SCREEN_ID_STEP + (region === RegionFlag.PVW ? PVW_BIT : 0) + number;
    };
    const { dx, dy } = getPresetScreenOffset(saved, screen);
    const restored = coming.map((layer) => ({
      ...layer,
      layerId: toId(layer.layerId),
      cutId: toId(layer.cutId),
      fillId: toId(layer.fillId),
      layerIdObj: {
        ...layer.layerIdObj,
        id: toId(layer.layerId) % PVW_BIT,
        sceneType: region,
        screenGuid: screen.guid,
      },
      window: isBackgroundLayer(layer)
        ? screen.mosaic.window
        : { ...layer.window, x: layer.window.x + dx, y: layer.window.y + dy },
      source: { ...layer.source, primary: layer.source.primary ?? layer.source.general },
    }));
    return { guid: screen.guid, layers: [...kept, ...restored] };
  });
}

/** The screen may have been moved since the preset was saved. */
function getPresetScreenOffset({ window: saved }: PresetDetail['screens'][number], { mosaic }: DeviceScreenInfo) {
  const { x, y } = mosaic.window;
  return { dx: x - (saved?.x ?? x), dy: y - (saved?.y ?? y) };
}

/** By saved id. A layer keeps its number within the region, unless one that stays has it. */
function dealNumbers(coming: Layers, kept: Layers): Map<number, number> {
  const staying = new Set(kept.map(numberOf));
  const taken = new Set([...staying, ...coming.map(numberOf)]);
  return new Map(
    coming.map((layer) => {
      let number = numberOf(layer);
      if (staying.has(number)) while (taken.has(number)) number++;
      taken.add(number);
      return [layer.layerId, number];
    }),
  );
}

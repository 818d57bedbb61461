import type { Body } from '../../../web/veskos/api/contract/index';
import { RegionUsage } from '../../../web/veskos/foundation/enums/keyArea';
import { PresetLoadType } from '../../../web/veskos/foundation/enums/presets';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import { findCutLayer, listLayers } from '../layers/findLayers';
import type { LayerHost } from '../layers/sections';
import type { NodeSections } from '../nodes/sections';
import { getScreenByGuid } from '../screens/lookups';
import { snapshot } from '../transact';
import { type StoredPreset, saveSettings } from './presetParams';
import type { PresetSections } from './sections';

export type PresetWish = Body<'POST vexhub/preset/create'>[number]['data'];

/** Stores what a region shows now, in place of the preset with the same serial. */
export function storePreset(presets: PresetSections, device: NodeSections & LayerHost, wish: PresetWish): StoredPreset {
  const { serial, name, type, loadType, sourceRegion, switchEffect = device.switchEffectInfo } = wish;
  const parts = wish.screens.map(({ guid, layers: chosen }) => {
    const screen = getScreenByGuid(device, guid);
    const shown = listLayers(device, screen.screenId, sourceRegion);
    return { screen, layers: loadType === PresetLoadType.absolute ? shown : pickLayers(shown, chosen) };
  });

  presets.savedPresetCount += 1;
  const preset = snapshot<StoredPreset>({
    guid: `${device.baseInfo.sn}-p${presets.savedPresetCount}`,
    serial,
    // Id and serial are equal, because the console sometimes takes one for the other.
    presetId: serial,
    name,
    type,
    loadType,
    sourceRegion,
    currentRegion: RegionUsage.none,
    switchEffect,
    screens: parts.map(({ screen }) => ({
      screenId: screen.screenId,
      screenName: screen.name,
      window: screen.mosaic.window,
    })),
    layers: parts.flatMap(({ layers }) => layers),
    params: wish.params ?? [],
    settings: saveSettings(device, wish),
  });

  presets.presetList = [...presets.presetList.filter((other) => other.serial !== serial), preset];
  presets.presetList.sort((a, b) => a.serial - b.serial);
  return preset;
}

/** The chosen layers. A fill layer brings its cut layer, and one that is missing here lies on another device. */
function pickLayers(shown: LayerRecord[], chosen: PresetWish['screens'][number]['layers']): LayerRecord[] {
  const picked = shown.filter(({ serial, layerIdObj }) =>
    chosen.some((wanted) => wanted.serial === serial && wanted.type === layerIdObj.type),
  );
  return [...new Set(picked.flatMap((layer) => [layer, findCutLayer({ layerList: shown }, layer) ?? []].flat()))];
}

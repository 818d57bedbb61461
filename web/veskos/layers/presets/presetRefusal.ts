// Why a layer cannot take a preset, as far as the page can tell. Only the device knows whether its resources suffice.
import { LayerSourceType } from '../../foundation/enums/source';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { allowsBorder } from '../attributes/layerFeatureSupport';
import { findShapeObstacle, findSourceObstacle } from '../drop/planDrop';
import type { EditorLayer } from '../editorTypes';
import { findBarOfMoving, findLayerBar, type LayerBarFinder } from '../lookups/editBars';
import { findEditHold } from '../lookups/editLock';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { getSourceChangeLimitText } from '../lookups/sourceChangeLimit';
import type { LayerPreset } from './layerPresetStore';
import { supportsLayerPresets } from './presetFeatures';

const EMPTY_TYPES = [LayerSourceType.empty, LayerSourceType.noSource];

export function findPresetRefusal(preset: LayerPreset, layer: EditorLayer): string | undefined {
  if (layer.sn !== preset.sn) {
    const { deviceName = preset.sn } = readDeviceBaseInfo(preset.sn) ?? {};
    return formatMessage({ id: 'layer-preset-foreign-layer' }, { deviceName });
  }
  const id =
    findEditHold(layer.layerIdObj.screenGuid) ??
    findPresetBar(preset)(layer) ??
    (supportsLayerPresets(layer) ? checkPresetSourcesForLayer(preset, layer) : 'layer-tool-fixed-kind');
  if (id) return formatMessage({ id });
  const { sourcePreset, borderPreset } = preset;
  const border = borderPreset.enable ? borderPreset.border : layer.border;
  const allows = !sourcePreset.enable || !border.enable || allowsBorder(layer, sourcePreset.source.general.sourceType);
  return allows ? undefined : getSourceChangeLimitText({ ...layer, border });
}

/** A frozen layer takes no edit but the one that lets it go on. */
export const findPresetBar =
  ({ freezePreset }: LayerPreset): LayerBarFinder =>
  (layer) =>
    freezePreset.enable && !freezePreset.isFreeze ? findBarOfMoving(layer) : findLayerBar(layer);

/** Finds the reason why a layer, or the cut layer that the preset gives it, cannot show the preset's sources. */
function checkPresetSourcesForLayer(
  { sourcePreset, cutFillPreset }: LayerPreset,
  { sn, layerIdObj, cutFill: ownCutFill }: EditorLayer,
): MessageId | undefined {
  const screen = findEditorScreen(layerIdObj.screenGuid);
  const cutFill = cutFillPreset.enable ? cutFillPreset.cutFill : ownCutFill;
  const sources = [
    ...(sourcePreset.enable ? [sourcePreset.source.general] : []),
    ...(cutFillPreset.enable && cutFill.enable ? [cutFillPreset.source.general] : []),
  ];
  return sources
    .filter(({ sourceType }) => !EMPTY_TYPES.includes(sourceType))
    .map((general) => ({ sn, ...general }))
    .map((source) => (screen && findSourceObstacle(source, screen)) ?? findShapeObstacle(source, cutFill))
    .find(Boolean);
}

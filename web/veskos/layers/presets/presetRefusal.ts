// The reasons why a layer cannot take a preset, as far as the page can tell. Only the device knows whether its
// resources suffice.
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { isKeyed } from '../attributes/keyingConflicts';
import { allowsBorder } from '../attributes/layerFeatureSupport';
import { findShapeObstacle, findSourceObstacle } from '../drop/planDrop';
import type { EditorLayer } from '../editorTypes';
import { findBarOfMoving, findLayerBar, type LayerBarFinder } from '../lookups/editBars';
import { findEditHold } from '../lookups/editLock';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { findFixedMode, findFixedPlace, findFixedSize } from '../lookups/fixedLayers';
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
    (supportsLayerPresets(layer) ? undefined : 'layer-tool-fixed-kind') ??
    findFixedShape(preset, layer) ??
    checkPresetSourcesForLayer(preset, layer);
  return id ? formatMessage({ id }) : findBorderRefusal(preset, layer);
}

/** Finds the reason why a layer cannot have the preset's place, size or border. */
const findFixedShape = ({ posPreset, sizePreset, borderPreset }: LayerPreset, layer: EditorLayer) =>
  (posPreset.enable ? findFixedPlace(layer) : undefined) ??
  (sizePreset.enable ? findFixedSize(layer) : undefined) ??
  (borderPreset.enable ? findFixedMode(findEditorScreen(layer.layerIdObj.screenGuid)) : undefined);

/** Finds the reason why a layer cannot have a border with its source. Either of the two may come from the preset. */
function findBorderRefusal({ sourcePreset, borderPreset }: LayerPreset, layer: EditorLayer): string | undefined {
  if (!sourcePreset.enable && !borderPreset.enable) return undefined;
  const border = borderPreset.enable ? borderPreset.border : layer.border;
  const { sourceType } = (sourcePreset.enable ? sourcePreset : layer).source.general;
  if (!border.enable || allowsBorder(layer, sourceType)) return undefined;
  return sourcePreset.enable
    ? getSourceChangeLimitText({ ...layer, border })
    : formatMessage({ id: 'layer-preset-no-border' });
}

/**
 * Makes the function that finds a layer's obstacle to a preset. A frozen layer takes no edit but the one that lets it
 * go on.
 */
export const findPresetBar =
  ({ freezePreset }: LayerPreset): LayerBarFinder =>
  (layer) =>
    freezePreset.enable && !freezePreset.isFreeze ? findBarOfMoving(layer) : findLayerBar(layer);

/** Finds the reason why a layer, or the cut layer that the preset gives it, cannot show the preset's sources. */
function checkPresetSourcesForLayer(
  { sourcePreset, cutFillPreset }: LayerPreset,
  layer: EditorLayer,
): MessageId | undefined {
  const { sn, layerIdObj, cutFill: ownCutFill, cutout } = layer;
  // The key of a source goes with that source, but the layer's own key stays.
  const staysKeyed = sourcePreset.enable ? cutout.enable === OnOff.on : isKeyed(layer);
  if (cutFillPreset.enable && cutFillPreset.cutFill.enable && staysKeyed) return 'backup-cutout-for-cut-fill-tip';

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

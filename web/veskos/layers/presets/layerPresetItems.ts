// The items that a layer preset can keep of a layer. There are eleven, each of which can be switched off.
import { getChosenSource } from '../../device/sources/layerSource';
import type { LayerPresetKind } from '../../foundation/enums/layer';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { MessageId } from '../../foundation/messages/lookup';
import type { LayerSource, SourceReference } from '../../foundation/types/layer';
import type { LayerPresetContent } from '../../foundation/types/layerPreset';
import type { EditorLayer } from '../editorTypes';

export type LayerPresetItemName = keyof typeof LayerPresetKind;
type ItemContent<Name extends LayerPresetItemName> = Omit<LayerPresetContent[Name], 'enable'>;

interface LayerPresetItemSpec<Name extends LayerPresetItemName> {
  titleId: MessageId;
  read(layer: EditorLayer): ItemContent<Name>;
}

/** The items in the order in which the operator sees them. */
export const LAYER_PRESET_ITEMS: { readonly [Name in LayerPresetItemName]: LayerPresetItemSpec<Name> } = {
  sourcePreset: {
    titleId: 'editor-cut-source-input-source',
    read: ({ source }) => ({ source: toChosenSource(source) }),
  },
  /** The cut and fill of a layer. It is read from the cut layer. */
  cutFillPreset: {
    titleId: 'layer-cut-fill',
    read: ({ general: { isInverse }, cutFill, source }) => ({ isInverse, cutFill, source: toChosenSource(source) }),
  },
  flipPreset: { titleId: 'layer-attr-flip', read: ({ general: { flipType } }) => ({ flipType }) },
  borderPreset: { titleId: 'layer-attr-border', read: ({ border }) => ({ border }) },
  maskPreset: { titleId: 'layer-attr-mask', read: ({ mask }) => ({ mask }) },
  sizePreset: { titleId: 'layer-preset-config-size', read: ({ window: { width, height } }) => ({ width, height }) },
  posPreset: { titleId: 'layer-preset-config-pos', read: ({ window: { x, y } }) => ({ x, y }) },
  effectPreset: {
    titleId: 'tab-attribute-effect',
    read: ({ general: { isMonochrome, isInverse }, imageQuality, opacity }) => ({
      isMonochrome,
      isInverse,
      imageQuality,
      opacity,
    }),
  },
  cropPreset: { titleId: 'layer-preset-config-crop', read: ({ crop }) => ({ crop }) },
  shadowPreset: { titleId: 'layer-shadow', read: ({ shadow }) => ({ shadow }) },
  freezePreset: { titleId: 'top-toolbar-freeze', read: ({ general: { isFreeze } }) => ({ isFreeze }) },
};

export const LAYER_PRESET_ITEM_NAMES = Object.keys(LAYER_PRESET_ITEMS) as LayerPresetItemName[];

/** The cut and fill of a layer that has no cut layer. */
export const LAYER_PRESET_EMPTY_CUT_FILL: ItemContent<'cutFillPreset'> = {
  source: {
    general: {
      connectCapacityNum: 0,
      connectorType: 0,
      sourceId: 0,
      sourceName: '',
      sourceType: LayerSourceType.noSource,
    },
  },
  isInverse: OnOff.off,
  cutFill: {
    enable: OnOff.off,
    relative: { x: 0, y: 0, width: 100, height: 100 },
    curve: { start: { x: 0, y: 0 }, end: { x: 255, y: 255 } },
  },
};

/** Gives the source that the operator has chosen, and not the backup that may be running in its place. */
function toChosenSource({ primary, ...source }: LayerSource): Omit<LayerSource, 'primary'> {
  const { sourceId, sourceType } = getChosenSource<SourceReference>({ general: source.general, primary });
  return { ...source, general: { ...source.general, sourceId, sourceType } };
}

/** Builds the items of a preset. Those that are not kept are in it too, switched off. */
export function buildPresetItems(
  layer: EditorLayer,
  cut: EditorLayer | undefined,
  isKept: (name: LayerPresetItemName) => boolean,
): Omit<LayerPresetContent, 'general'> {
  const items = LAYER_PRESET_ITEM_NAMES.map((name) => {
    const { read } = LAYER_PRESET_ITEMS[name];
    const content = name === 'cutFillPreset' ? (cut ? read(cut) : LAYER_PRESET_EMPTY_CUT_FILL) : read(layer);
    return [name, { enable: isKept(name) ? OnOff.on : OnOff.off, ...content }];
  });
  return Object.fromEntries(items);
}

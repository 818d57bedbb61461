/*
 * Builds a device's list of layer presets from a fixed table keyed by serial number. A table entry
 * names just the items it switches on; the others are filled from the given layer and stay off.
 * The merged preset goes through snapshot before it is returned.
 */
import { LayerBorderType } from '../../../web/veskos/foundation/enums/layer';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { LayerPresetContent, LayerPresetRecord } from '../../../web/veskos/foundation/types/layerPreset';
import { snapshot } from '../transact';

type Items = Omit<LayerPresetContent, 'general'>;

interface SeededPreset {
  name: string;
  labelColor: LayerPresetContent['general']['labelColor'];
  /** The items of the preset that are switched on. */
  items(layer: LayerRecord): Partial<{ [Name in keyof Items]: Omit<Items[Name], 'enable'> }>;
}

const BLUE = { R: 37, G: 124, B: 255 };
const ORANGE = { R: 250, G: 173, B: 20 };
const WHITE = { R: 255, G: 255, B: 255 };
const frame = (widthPx: number) => ({
  enable: OnOff.on,
  type: LayerBorderType.HARD_INNER,
  color: WHITE,
  size: { hWidth: widthPx, vWidth: widthPx },
});

/** The presets by serial number. Each device counts its own ids, so both switchers have a preset 1. */
const PRESETS: Record<string, SeededPreset[]> = {
  SIM30006A: [
    {
      name: 'Corner window',
      labelColor: BLUE,
      items: () => ({
        sizePreset: { width: 480, height: 270 },
        posPreset: { x: 1400, y: 40 },
        borderPreset: { border: frame(6) },
      }),
    },
    {
      name: 'Dimmed',
      labelColor: ORANGE,
      // Repeats the inversion and picture quality of the layer, because an item replaces its
      // switched-off counterpart whole and would lose them otherwise.
      items: ({ general, imageQuality }) => ({
        effectPreset: { isInverse: general.isInverse, isMonochrome: OnOff.on, imageQuality, opacity: 60 },
      }),
    },
  ],
  SIM30006B: [
    {
      name: 'Left half',
      labelColor: ORANGE,
      items: () => ({ sizePreset: { width: 960, height: 1080 }, posPreset: { x: 1920, y: 0 } }),
    },
  ],
};

/** Makes the presets of a device. What they leave as it is has the values of the given layer, switched off. */
export function seedLayerPresets(sn: string, layer: LayerRecord | undefined): LayerPresetRecord[] {
  // Without a layer there is nothing to fill the items from, so the list is empty even when the
  // table has entries.
  if (!layer) return [];
  const { general, window, source, cutFill, border, mask, imageQuality, opacity, crop, shadow } = layer;
  const { isInverse, isMonochrome, flipType, isFreeze } = general;
  const enable = OnOff.off;
  const chosen = { source: { general: source.general } };
  const unused: Items = {
    sourcePreset: { enable, ...chosen },
    cutFillPreset: { enable, isInverse, cutFill, ...chosen },
    flipPreset: { enable, flipType },
    borderPreset: { enable, border },
    maskPreset: { enable, mask },
    sizePreset: { enable, width: window.width, height: window.height },
    posPreset: { enable, x: 0, y: 0 },
    effectPreset: { enable, isInverse, isMonochrome, imageQuality, opacity },
    cropPreset: { enable, crop },
    shadowPreset: { enable, shadow },
    freezePreset: { enable, isFreeze },
  };
  // A serial number that the table lacks gives an empty list.
  return (PRESETS[sn] ?? []).map(({ name, labelColor, items }, at) => {
    const used = Object.entries(items(layer)).map(([item, content]) => [item, { enable: OnOff.on, ...content }]);
    // Ids follow the table order from 1 up: for SIM30006A, Corner window gets 1 and Dimmed 2. An
    // entry inserted earlier renumbers those after it.
    const layerPresetId = at + 1;
    // Later spreads win, so the used items have to follow the unused ones. Corner window ends with
    // size, position and border on and the other eight items off.
    return snapshot({
      layerPresetId,
      general: { name, labelColor, index: layerPresetId },
      ...unused,
      ...(Object.fromEntries(used) as Partial<Items>),
    });
  });
}

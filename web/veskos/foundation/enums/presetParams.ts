import type { LayerRecord } from '../types/layer';

/** An entry of the tree from which the operator chooses what a preset holds. */
export interface PresetParam {
  value: string;
  /** The message id of the entry's text, such as "preset-param-layer-size". */
  description: string;
}

type Keep = (saved: LayerRecord, shown: LayerRecord) => Partial<LayerRecord>;

/** The properties that a layer keeps when a preset does not contain them, by the entry's `description`. */
const KEPT_OF_LAYER: Readonly<Record<string, Keep>> = {
  'preset-param-layer-source': (_, { source }) => ({ source }),
  'preset-param-layer-position': ({ window }, { window: { x, y } }) => ({ window: { ...window, x, y } }),
  'preset-param-layer-size': ({ window }, { window: { width, height } }) => ({ window: { ...window, width, height } }),
  'preset-param-layer-switch': (_, { enable }) => ({ enable }),
  'preset-param-layer-splice': (_, { crop }) => ({ crop }),
  'preset-param-layer-border': (_, { border }) => ({ border }),
  'preset-param-layer-mask': (_, { mask }) => ({ mask }),
  'preset-param-layer-shadow': (_, { shadow }) => ({ shadow }),
  'preset-param-layer-flip': ({ general }, { general: { flipType } }) => ({ general: { ...general, flipType } }),
  'preset-param-layer-effect': (_, { opacity, imageQuality, threeD, keyFrame }) => ({
    opacity,
    imageQuality,
    threeD,
    keyFrame,
  }),
};

/**
 * Whether a preset contains a property. A preset without a list contains everything, as does every preset of a device
 * that offers no choice.
 */
export const isParamHeld = (params: readonly unknown[], value: string) => params.length === 0 || params.includes(value);

/**
 * Gives the layers of a preset as they are after its load. A layer whose number is already shown keeps the properties
 * that the preset does not contain. A new layer is loaded whole.
 */
export function keepUnheldParams(
  saved: readonly LayerRecord[],
  shown: readonly LayerRecord[],
  params: readonly unknown[],
  offered: readonly PresetParam[],
): readonly LayerRecord[] {
  const keeps = offered.flatMap(({ value, description }) =>
    isParamHeld(params, value) ? [] : (KEPT_OF_LAYER[description] ?? []),
  );
  if (keeps.length === 0) return saved;
  return saved.map((layer) => {
    const own = shown.find(
      ({ serial, layerIdObj }) => serial === layer.serial && layerIdObj.type === layer.layerIdObj.type,
    );
    const mixed = { ...layer };
    if (own) for (const keep of keeps) Object.assign(mixed, keep(mixed, own));
    return mixed;
  });
}

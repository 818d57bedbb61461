// Joins the borders of the selected layers for the panel.
import { toPhysicalLength, toPixelLength } from '../../../../veskos/device/geometry/physicalLength';
import type { FormScreen } from '../../../../veskos/device/geometry/positionFields';
import { findFeature } from '../../../../veskos/device/settings/findFeature';
import type { Description } from '../../../../veskos/device/utils/xml/readers';
import type { LayerBorder, LayerRecord } from '../../../../veskos/foundation/types/layer';
import type { BorderSide, InitialBorder, LayerBorderValue, MixedBorder } from '../../../attributes/border/layerBorder';
import { LayerBorderType, OnOffValue } from '../../../model/enums';

const SIDES = {
  hWidth: { across: 'width', feature: 'Size.HWidth' },
  vWidth: { across: 'height', feature: 'Size.VWidth' },
} as const;

const unitsPerPixel = ({ physicalSize }: FormScreen, side: BorderSide) =>
  (physicalSize?.enable && physicalSize.scale[SIDES[side].across]) || 1;

const describeBorder = (description: Description, { layerIdObj }: LayerRecord) =>
  findFeature(description?.layer(layerIdObj.type), 'Borders.Border');

/** The width of a new border where the switcher gives none, in pixels. */
const FIRST_WIDTH = 4;

const WHITE = { R: 255, G: 255, B: 255 };

/** Gives the widths of a new border, in pixels. */
export function readUsualSize(description: Description, layer: LayerRecord): LayerBorder['size'] {
  const read = (side: BorderSide) =>
    describeBorder(description, layer)?.number(`${SIDES[side].feature}.Value`) || FIRST_WIDTH;
  return { hWidth: read('hWidth'), vWidth: read('vWidth') };
}

export const hasBorder = (description: Description, layer: LayerRecord) =>
  Boolean(describeBorder(description, layer)?.number('Support') ?? 1);

/** Gives a width of all layers together. The borders of the opposite edges never overlap. */
export function readBorderWidth(
  layers: readonly LayerRecord[],
  side: BorderSide,
  screen: FormScreen,
  description: Description,
) {
  const { across, feature } = SIDES[side];
  const toShown = (pixels: number) => toPhysicalLength(pixels, unitsPerPixel(screen, side));
  const limits = layers.map((layer) => {
    const width = describeBorder(description, layer)?.child(feature);
    const room = Math.floor(layer.window[across] / 2);
    return {
      min: width?.number('Min') ?? 0,
      max: Math.min(width?.number('Max') ?? room, room),
      usual: readUsualSize(description, layer)[side],
    };
  });
  const values = layers.map(({ border }) => border.size[side]);
  const min = toShown(Math.max(0, ...limits.map((limit) => limit.min)));
  const max = toShown(Math.min(...limits.map((limit) => limit.max)));
  const value = toShown(Math.min(...values));
  const usual = toShown(limits[0]?.usual ?? 0);
  return { value, usual, min, max: Math.max(min, max), mixed: values.some((other) => other !== values[0]) };
}

const isMixed = (layers: readonly LayerRecord[], read: (border: LayerBorder) => unknown) =>
  new Set(layers.map(({ border }) => JSON.stringify(read(border)))).size > 1;

export function readBorders(
  layers: readonly [LayerRecord, ...LayerRecord[]],
  screen: FormScreen,
  description: Description,
): { initialValues: InitialBorder; mixed: MixedBorder } {
  const [{ border: first }] = layers;
  const { mixed: isAcrossMixed, ...hWidth } = readBorderWidth(layers, 'hWidth', screen, description);
  const { mixed: isDownMixed, ...vWidth } = readBorderWidth(layers, 'vWidth', screen, description);
  return {
    initialValues: {
      enable: layers.some(({ border }) => border.enable) ? OnOffValue.on : OnOffValue.off,
      type: isMixed(layers, ({ type }) => type) ? LayerBorderType.MIXED : first.type,
      size: { hWidth, vWidth },
      color: { ...first.color, opacity: 1 },
    },
    mixed: {
      enable: isMixed(layers, ({ enable }) => enable),
      color: isMixed(layers, ({ color }) => color),
      hWidth: isAcrossMixed,
      vWidth: isDownMixed,
    },
  };
}

/** Gives the change that sets one width. */
export const setBorderWidth = (side: BorderSide, width: number, screen: FormScreen) => (border: LayerBorder) => ({
  ...border,
  size: { ...border.size, [side]: toPixelLength(width, unitsPerPixel(screen, side)) },
});

/** Gives a layer that has had no border so far one that can be seen. */
function beginBorder(border: LayerBorder, usual: LayerBorder['size']): LayerBorder {
  const { size, color } = border;
  if (size.hWidth || size.vWidth) return border;
  return { ...border, size: usual, color: color.R || color.G || color.B ? color : WHITE };
}

/**
 * Makes the change that the operator has made in the panel, for each layer. Of the widths only the one that was moved
 * counts, and what only the panel knows is never sent. `usual` has the widths of a new border.
 */
export function toBorderChange(
  { enable, type, size, color }: Partial<LayerBorderValue>,
  screen: FormScreen,
  usual: LayerBorder['size'],
) {
  const side = size?.changedFieldKey;
  const begin = (border: LayerBorder) => (enable === OnOffValue.on ? beginBorder(border, usual) : border);
  return (border: LayerBorder): LayerBorder => ({
    ...(size && side ? setBorderWidth(side, size[side], screen)(border) : begin(border)),
    ...(enable !== undefined && { enable }),
    ...(type !== undefined && type !== LayerBorderType.MIXED && { type }),
    ...(color && { color: { R: color.R, G: color.G, B: color.B } }),
  });
}

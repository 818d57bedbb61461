import type { FeatureElement, Field, Option, Section } from '../../../kit/form/section';
import type { PageMessageId } from '../../messages/lookup';
import { BORDER_SIZE_ATTRS, listBorderStyles } from '../../model/borders';
import { LayerBorderType, type ModelId, OnOffValue } from '../../model/enums';
import type { PanelThing } from '../panelForm';

export type BorderSide = (typeof BORDER_SIZE_ATTRS)[number]['attr'];

export interface BorderColor {
  R: number;
  G: number;
  B: number;
  opacity: number;
}

export interface LayerBorderValue {
  enable: OnOffValue;
  type: LayerBorderType;
  /** The widths, with the side that was moved last. An owner of several layers leaves the other side alone. */
  size: Record<BorderSide, number> & { changedFieldKey?: BorderSide };
  color: BorderColor;
}

/** Further settings of the slider for a width, which depend on the rest of the border. */
export interface WidthSettings {
  min?: number;
  max?: number;
  step?: number;
  defaultValue?: number;
}

export interface BorderWidth {
  /** The width at the beginning. */
  value: number;
  min: number;
  max: number;
  resetAttribute?(border: LayerBorderValue): WidthSettings;
}

export type InitialBorder = Omit<LayerBorderValue, 'size'> & { size: Record<BorderSide, BorderWidth> };

/** Which fields differ between the selected layers. */
export type MixedBorder = Partial<Record<'enable' | 'color' | BorderSide, boolean>>;

/** What the owner of the panel says of the border that it shows. */
export interface ToldOfBorder {
  widths: Record<BorderSide, BorderWidth>;
  mixed?: MixedBorder;
  deviceType?: ModelId;
  /** Why nothing can be changed. */
  obstacle?: string;
  showReset?: boolean;
  /** Gives the border after the owner was asked to reset a width. */
  reset(side: BorderSide, border: LayerBorderValue): LayerBorderValue;
}

export type BorderThing = PanelThing<LayerBorderValue, ToldOfBorder>;

/** The colour of all soft borders. */
const SOFT_GREY = { R: 50, G: 50, B: 50 };

export const CLEARED_BORDER: LayerBorderValue = {
  enable: OnOffValue.on,
  type: LayerBorderType.HARD_INNER,
  size: { hWidth: 0, vWidth: 0 },
  color: { R: 0, G: 0, B: 0, opacity: 0 },
};

export const toBorderValue = ({ size, ...border }: InitialBorder): LayerBorderValue => ({
  ...border,
  size: { hWidth: size.hWidth.value, vWidth: size.vWidth.value },
});

/** The buttons for the types of border that a model has. */
const listTypeOptions = (model: ModelId | undefined): Option<PageMessageId>[] =>
  listBorderStyles(model).map(({ attr: value, title: labelId, src: icon }) => ({ value, labelId, icon }));

/** Gives the limits of the widths in the form of a description, which is where sections take them from. */
const describeWidths = ({ value, told: { widths, showReset } }: BorderThing): FeatureElement => ({
  number: () => undefined,
  numbers: () => [],
  child(side) {
    const { min, max, resetAttribute } = widths[side as BorderSide];
    const settings: WidthSettings = { min, max, ...resetAttribute?.(value) };
    const numbers: Readonly<Record<string, number | undefined>> = {
      Min: settings.min,
      Max: settings.max,
      Step: settings.step,
      Value: showReset ? (settings.defaultValue ?? 0) : undefined,
    };
    return { child: () => undefined, numbers: () => [], number: (name) => numbers[name] };
  },
});

const toWidthField = ({
  attr: side,
  title: labelId,
}: (typeof BORDER_SIZE_ATTRS)[number]): Field<BorderThing, LayerBorderValue, PageMessageId> => ({
  kind: 'slider',
  path: `size.${side}`,
  labelId,
  feature: side,
  knob: { unique: side },
  isMixed: (_, { told }) => Boolean(told.mixed?.[side]),
  standIn: (_, { told }) => (told.mixed?.[side] ? told.widths[side].min : undefined),
  complete: (border) => ({ ...border, size: { ...border.size, changedFieldKey: side } }),
  reset: (border, { told }) => told.reset(side, border),
});

/** The table of the border panel. */
export const BORDER_TABLE: Omit<Section<BorderThing, LayerBorderValue, PageMessageId>, 'setting'> = {
  titleId: 'layer-attr-border',
  feature: describeWidths,
  switchPath: 'enable',
  isSwitchMixed: (_, { told }) => Boolean(told.mixed?.enable),
  // The switch follows its own value, because a mixed switch is shown on, whatever the border says.
  completeSwitch: (border, { value }) => ({ ...border, enable: value.enable ? OnOffValue.off : OnOffValue.on }),
  fields: [
    {
      kind: 'buttons',
      path: 'type',
      labelId: 'device-attribute-type',
      options: ({ told }) => listTypeOptions(told.deviceType),
    },
    ...BORDER_SIZE_ATTRS.map(toWidthField),
    {
      kind: 'colour',
      path: 'color',
      labelId: 'layer-attr-color-select',
      isMixed: (_, { told }) => Boolean(told.mixed?.color),
      standIn: ({ type }) => (type === LayerBorderType.SOFT ? SOFT_GREY : undefined),
      findObstacle: ({ type }) => (type === LayerBorderType.SOFT ? 'border-soft-color' : undefined),
      // The opacity is kept, because the picker has no control for it.
      complete: (border) => ({ ...border, color: { ...border.color, opacity: 1 } }),
    },
  ],
};

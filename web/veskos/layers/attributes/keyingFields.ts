// The fields of keying, which an input has as well as a layer.
import { resetFields } from '../../../kit/form/changeField';
import type { FeatureElement, Field, Section } from '../../../kit/form/section';
import { LayerValueGetterKey } from '../../foundation/enums/desk';
import { CutoutType } from '../../foundation/enums/layer';
import { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import type { CutoutSettings } from '../../foundation/types/inputPicture';
import { ChromaKeyAttrKey, LumaKeyAttrKey } from '../../sync/binding/attributeKeys';

type KeyField = Field<unknown, CutoutSettings, MessageId>;
type KeyingTable<Thing> = Omit<Section<Thing, CutoutSettings, MessageId>, 'setting'>;

/**
 * Gives keying without the cursor that a device shows in the picture during a pick. Smart keying has a cursor of its
 * own. Only the requests of a pick may switch them on: with an undo, or a change that arrives after the end of the pick,
 * a cursor would come back and stay on air.
 */
export const withoutCursor = (cutout: CutoutSettings): CutoutSettings => ({
  ...cutout,
  cursor: { ...cutout.cursor, enable: OnOff.off },
  intelligence: { ...cutout.intelligence, enable: OnOff.off },
});

/**
 * Gives keying as it is after a change. When it is switched off, that ends the pick of a colour and forgets the
 * foreground colour.
 */
export const withKeying = (cutout: CutoutSettings): CutoutSettings =>
  cutout.enable === OnOff.on
    ? cutout
    : {
        ...cutout,
        cursor: { ...cutout.cursor, enable: OnOff.off },
        brightness: {
          ...cutout.brightness,
          foregroundColor: { ...cutout.brightness.foregroundColor, enable: OnOff.off },
        },
      };

const KINDS = [
  { value: CutoutType.color, labelId: 'device-attribute-colorMatting', feature: 'Hue' },
  { value: CutoutType.intelligent, labelId: 'device-attribute-intelligentMatting', feature: 'Intelligence' },
  { value: CutoutType.brightness, labelId: 'device-attribute-brightnessMatting', feature: 'Brightness' },
] as const;

const onlyFor =
  (kind: CutoutType) =>
  ({ type }: CutoutSettings) =>
    type === kind;

const chroma = (
  name: Exclude<keyof CutoutSettings['hue'], 'pos' | 'color'>,
  labelId: MessageId,
  feature: string,
): KeyField => ({
  kind: 'slider',
  path: `hue.${name}`,
  labelId,
  feature: `Hue.${feature}`,
  isOffered: onlyFor(CutoutType.color),
  knob: { unique: ChromaKeyAttrKey[name] },
});

const keepClipInRamp = (cutout: CutoutSettings): CutoutSettings => ({
  ...cutout,
  hue: { ...cutout.hue, hueClip: Math.min(cutout.hue.hueClip, cutout.hue.hueRamp) },
});

const luma = (name: 'threshold' | 'gain', labelId: MessageId, feature: string): KeyField => ({
  kind: 'slider',
  path: `brightness.${name}`,
  labelId,
  feature: `Brightness.${feature}`,
  isOffered: onlyFor(CutoutType.brightness),
  knob: { unique: LumaKeyAttrKey[name] },
});

const smart = (name: 'mattingStrength' | 'gainAdjust', labelId: MessageId, feature: string): KeyField => ({
  kind: 'slider',
  path: `intelligence.${name}`,
  labelId,
  feature: `Intelligence.${feature}`,
  isOffered: onlyFor(CutoutType.intelligent),
});

const hueRamp = chroma('hueRamp', 'color-attribute-toneThreshold', 'HueRamp');

const FIELDS: readonly KeyField[] = [
  { kind: 'colour', path: 'hue.color', labelId: 'layer-attr-color-select', isOffered: onlyFor(CutoutType.color) },
  {
    kind: 'colour',
    path: 'intelligence.color',
    labelId: 'layer-attr-color-select',
    isOffered: onlyFor(CutoutType.intelligent),
  },
  {
    ...hueRamp,
    complete: keepClipInRamp,
    knob: {
      unique: ChromaKeyAttrKey.hueRamp,
      related: () => ({ callback: LayerValueGetterKey.getHueClip, data: {} }),
    },
  },
  {
    ...chroma('hueClip', 'color-attribute-hueTolerance', 'HueClip'),
    range: ({ hue }) => ({ max: hue.hueRamp }),
    // A fader may not know yet that another one has lowered its limit.
    complete: keepClipInRamp,
  },
  chroma('saturationClip', 'color-attribute-saturationThreshold', 'SaturationClip'),
  chroma('saturationGain', 'color-attribute-saturationGain', 'SaturationGain'),
  chroma('spill', 'color-attribute-spillSuppressor', 'Spill'),
  chroma('shadow', 'color-attribute-shadowSuppression', 'Shadow'),
  chroma('highLigh', 'color-attribute-highlightSuppression', 'HighLigh'),
  luma('threshold', 'bright-attribute-brightnessThreshold', 'Threshold'),
  luma('gain', 'bright-attribute-soften', 'Gain'),
  {
    kind: 'switch',
    path: 'brightness.foregroundColor.enable',
    labelId: 'device-attribute-foregroundColor',
    isOffered: onlyFor(CutoutType.brightness),
  },
  {
    kind: 'colour',
    path: 'brightness.foregroundColor',
    labelId: 'device-attribute-color-select',
    isOffered: ({ type, brightness }) =>
      type === CutoutType.brightness && brightness.foregroundColor.enable === OnOff.on,
  },
  smart('mattingStrength', 'device-attribute-cutout-keying-strength', 'MattingStrength'),
  smart('gainAdjust', 'device-attribute-cutout-gain-adjustment', 'GainAdjust'),
];

/** The colour of the usual studio wall. */
const FIRST_COLOUR = { R: 0, G: 255, B: 0 };

/** Makes the section that turns the parts of a picture transparent that have a certain colour or brightness. */
export function keyingTable<Thing>(describe: (thing: Thing) => FeatureElement | undefined): KeyingTable<Thing> {
  const listKinds = (thing: Thing) => KINDS.filter(({ feature }) => describe(thing)?.child(feature));
  const table: KeyingTable<Thing> = {
    titleId: 'tab-attribute-cutout',
    feature: describe,
    switchPath: 'enable',
    fields: [
      {
        kind: 'buttons',
        path: 'type',
        labelId: 'device-attribute-type',
        options: listKinds,
        // A colour that is being picked is for the old kind of key. Its cursor must not come back with the new one.
        complete: (cutout) => ({ ...cutout, cursor: { ...cutout.cursor, enable: OnOff.off } }),
      },
      ...FIELDS,
    ],
  };

  /**
   * Begins with what the description says where there was no key before. Devices leave that out, and a key without a
   * kind means nothing to them.
   */
  function beginKeying(cutout: CutoutSettings, thing: Thing): CutoutSettings {
    if (cutout.enable !== OnOff.on || cutout.type) return cutout;
    const [{ value: type } = { value: CutoutType.color }] = listKinds(thing);
    const hue = { ...cutout.hue, color: FIRST_COLOUR };
    const intelligence = { ...cutout.intelligence, color: FIRST_COLOUR };
    return resetFields(table)({ ...cutout, type, hue, intelligence }, thing);
  }

  return { ...table, completeSwitch: (cutout, thing) => withKeying(beginKeying(cutout, thing)) };
}

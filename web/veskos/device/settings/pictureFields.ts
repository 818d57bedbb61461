import type { Field } from '../../../kit/form/section';
import type { MessageId } from '../../foundation/messages/lookup';

interface PictureColours {
  contrast: { coefficient: number };
  brightness: { coefficient: number };
  hue: number;
  saturation: number;
}

/** The colours of a picture as a whole, which layers, screens and inputs have alike. `knobs` has the desk's keys. */
export const colourFields = (knobs: Readonly<Record<keyof PictureColours, string>>) =>
  [
    {
      kind: 'slider',
      path: 'contrast.coefficient',
      labelId: 'effect-adjust-contrast-ratio',
      feature: 'Contrast.Coefficient',
      knob: { unique: knobs.contrast },
    },
    {
      kind: 'slider',
      path: 'brightness.coefficient',
      labelId: 'effect-adjust-brightness',
      feature: 'Brightness.Coefficient',
      knob: { unique: knobs.brightness },
    },
    { kind: 'slider', path: 'hue', labelId: 'effect-adjust-tone', feature: 'Hue', knob: { unique: knobs.hue } },
    {
      kind: 'slider',
      path: 'saturation',
      labelId: 'effect-adjust-saturation',
      feature: 'Saturation',
      knob: { unique: knobs.saturation },
    },
  ] as const satisfies readonly Field<unknown, PictureColours, MessageId>[];

const CHANNELS = [
  ['R', 'device-attribute-red'],
  ['G', 'device-attribute-green'],
  ['B', 'device-attribute-blue'],
] as const;

/** The three colour channels of one part of a picture, such as its contrast. */
export const channelFields = <Part extends string>(part: Part, feature: string) =>
  CHANNELS.map(([channel, labelId]) => {
    const path = `${part}.${channel}` as const;
    return { kind: 'slider', path, labelId, feature: `${feature}.${channel}` } as const;
  });

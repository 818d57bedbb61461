import { section } from '../../../device/settings/section';
import { LightType } from '../../../foundation/enums/consoleSettings';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { LightRecord } from '../../../foundation/types/consoleSettings';
import { lightSetting } from './consoleLights';

/** The sections of the view. A line follows each from `dorazi` on. */
export enum LightSection {
  led = 0,
  lcd = 1,
  dorazi = 2,
  logo = 3,
  gooseneck = 4,
  atmosphere = 5,
  midiknob = 6,
  midibar = 7,
}

/** The range of the brightness in per cent. A screen that is quite dark could not be made brighter again. */
const BRIGHTNESS = { min: 1, max: 100, step: 1 };
const PER_CENT = { toShown: (stored: number) => stored, toStored: Math.round, suffix: '%' };

export interface LightGroup {
  key: LightSection;
  table: ReturnType<typeof lightTable>;
  /** Whether a light belongs to the section. */
  holds(light: Pick<LightRecord, 'lightType' | 'index'>): boolean;
  /** The names of the rows with colours, one for each light. */
  colourIds: readonly MessageId[];
}

interface TableOptions {
  brightnessId?: MessageId;
  hasSwitch?: boolean;
}

/** Makes the table of fields for lights. One without a brightness has only its switch. */
const lightTable = (titleId: MessageId, { brightnessId, hasSwitch }: TableOptions = {}) =>
  section<LightRecord, LightRecord>({
    titleId,
    setting: lightSetting,
    switchPath: hasSwitch ? 'onOff' : undefined,
    fields: brightnessId
      ? [
          {
            kind: 'slider',
            path: 'brightness',
            labelId: brightnessId,
            showsFirst: true,
            range: () => BRIGHTNESS,
            unit: PER_CENT,
          },
        ]
      : [{ kind: 'switch', path: 'onOff', labelId: titleId }],
  });

const ofKind = (kind: LightType) => ({
  holds: ({ lightType }: Pick<LightRecord, 'lightType'>) => lightType === kind,
});

/** Makes the section of one of the console's screens. They are of one kind, and told apart by their number. */
const ofScreen = (number: number, titleId: MessageId) => ({
  holds: ({ lightType, index }: Pick<LightRecord, 'lightType' | 'index'>) =>
    lightType === LightType.screen && index === number,
  table: lightTable(titleId, { brightnessId: titleId }),
  colourIds: [],
});

export const LIGHT_GROUPS: readonly LightGroup[] = [
  { key: LightSection.led, ...ofScreen(0, 'panel-setting-light-LED-screen') },
  { key: LightSection.lcd, ...ofScreen(1, 'panel-setting-light-LCD-button') },
  { key: LightSection.dorazi, ...ofScreen(2, 'panel-setting-light-wisdom-screen') },
  {
    key: LightSection.logo,
    ...ofKind(LightType.logo),
    table: lightTable('panel-setting-light-logo'),
    colourIds: [],
  },
  {
    key: LightSection.gooseneck,
    ...ofKind(LightType.gooseneck),
    table: lightTable('panel-setting-light-gooseneck-switch', {
      brightnessId: 'panel-setting-light-gooseneck',
      hasSwitch: true,
    }),
    colourIds: [],
  },
  {
    key: LightSection.atmosphere,
    ...ofKind(LightType.atmosphere),
    table: lightTable('panel-setting-light-atmosphere-switch', {
      brightnessId: 'panel-setting-light-atmosphere',
      hasSwitch: true,
    }),
    colourIds: ['panel-setting-light-atmosphere-color'],
  },
  {
    key: LightSection.midiknob,
    ...ofKind(LightType.midiknob),
    table: lightTable('panel-setting-light-knob', { brightnessId: 'panel-setting-light-knob' }),
    colourIds: ['panel-knob-one-color', 'panel-knob-two-color', 'panel-knob-three-color', 'panel-knob-four-color'],
  },
  {
    key: LightSection.midibar,
    ...ofKind(LightType.midibar),
    table: lightTable('panel-setting-light-push', { brightnessId: 'panel-setting-light-push' }),
    colourIds: [
      ...(['panel-push-one-color', 'panel-push-two-color', 'panel-push-three-color'] as const),
      ...(['panel-push-four-color', 'panel-push-five-color', 'panel-push-six-color'] as const),
      ...(['panel-push-seven-color', 'panel-push-eight-color'] as const),
    ],
  },
];

// How an HDMI or DP input makes up for what a long or lossy cable takes from the signal.
import type { Field } from '../../../kit/form/section';
import type { Setting } from '../../../kit/form/setting';
import { putInterfaceInputDriver } from '../../api/endpoints/interfaceFiles';
import { type DeviceInterface, interfaceSetting } from '../../device/settings/interfaceSetting';
import { describeInterface, section, whenDescribed } from '../../device/settings/section';
import { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import {
  DEFAULT_DRIVE_LEVELS,
  DEFAULT_DRIVE_SUPPORT,
  DRIVE_GEARS,
  GAIN_AMPLITUDE_OPTIONS,
  GainAmplitude,
} from '../../foundation/tables/driveLevels';

/**
 * The table of usual levels defines the shape, so a level added there becomes part of each
 * complete set of values.
 */
type InputDriver = typeof DEFAULT_DRIVE_LEVELS;
type GainField = Field<DeviceInterface, InputDriver, MessageId>;

/** What the card of an input lets an operator set. */
export function readDriveSupport(input: DeviceInterface): typeof DEFAULT_DRIVE_SUPPORT {
  const described = describeInterface(input, 'InputDriver');
  // A card without any description gets the default support. Once there is a description, a part
  // that it leaves out counts as not supported.
  if (!described) return DEFAULT_DRIVE_SUPPORT;
  const supports = (name: string) => described.child(name)?.number('Support') === OnOff.on;
  return {
    eqSettingSupport: supports('EQSetting'),
    cdrSettingSupport: supports('CDRSetting'),
    driverModeSupport: supports('DriverMode'),
  };
}

const gainField = (
  path: keyof InputDriver,
  support: keyof typeof DEFAULT_DRIVE_SUPPORT,
  rest: Pick<GainField, 'kind' | 'labelId' | 'options' | 'isOffered'>,
): GainField => ({
  ...rest,
  path,
  // The usual levels stand in while the input has not told its own.
  standIn: (driver) => driver?.[path] ?? DEFAULT_DRIVE_LEVELS[path],
  // Fills the gaps before a change is sent: a driver with only EQLevel 7 keeps the 7 and takes the
  // other three values from the table.
  complete: (driver) => ({ ...DEFAULT_DRIVE_LEVELS, ...driver }),
  // This replaces the condition spread in from `rest`, so it has to call that one itself. Both the
  // card and the field's own condition must agree.
  isOffered: (driver, input) => readDriveSupport(input)[support] && (rest.isOffered?.(driver, input) ?? true),
});

/** One request carries the mode and all levels, so none of them resets the others. */
export const inputGainSection = section<DeviceInterface, InputDriver>({
  titleId: 'input-gain-title',
  setting: interfaceSetting('inputDriver', {
    pace: 'end',
    isUnreported: true,
    // The levels go next to the interfaceId in each entry, not nested under inputDriver.
    send: (entries, device) =>
      putInterfaceInputDriver(
        entries.map(({ interfaceId, inputDriver }) => ({ interfaceId, ...inputDriver })),
        device,
      ),
  }) as Setting<DeviceInterface, InputDriver>,
  feature: whenDescribed,
  fields: [
    gainField('driverMode', 'driverModeSupport', {
      kind: 'select',
      labelId: 'input-gain-amplitude-mode',
      options: () => GAIN_AMPLITUDE_OPTIONS,
    }),
    gainField('swingLevel', 'driverModeSupport', {
      kind: 'select',
      labelId: 'input-gain-amplitude-level',
      options: () => DRIVE_GEARS,
      // The level matters only in enhanced mode. Hiding the field does not clear its value, which
      // is still sent with the others. An input without values is judged by the usual mode.
      isOffered: (driver) => (driver ?? DEFAULT_DRIVE_LEVELS).driverMode === GainAmplitude.enhanced,
    }),
    gainField('EQLevel', 'eqSettingSupport', {
      kind: 'select',
      labelId: 'input-gain-eq-level',
      options: () => DRIVE_GEARS,
    }),
    gainField('CDRLevel', 'cdrSettingSupport', {
      kind: 'select',
      labelId: 'input-gain-cdr-level',
      options: () => DRIVE_GEARS,
    }),
  ],
});

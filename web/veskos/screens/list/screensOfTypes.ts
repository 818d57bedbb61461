/*
 * Picks and sorts screens by type. Both pickers share one helper that lists the screens type by
 * type, so the order of the types they pass decides the order of the result. The comparison stands
 * apart and serves as a sort callback.
 */
import { compareScreens, type OrderedScreen } from '../../device/screenRules/screenOrder';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import type { DeviceScreenInfo } from '../../foundation/types/screen';

type Typed = Pick<DeviceScreenInfo, 'screenIdObj' | 'enable'>;

/** Every other type comes before these. */
const LAST_TYPES = [ScreenType.null, ScreenType.LED, ScreenType.MVR];

/**
 * Within a type the screens keep their given order. The set keeps a type that is named twice from
 * listing its screens twice.
 */
const ofTypes = <Screen extends Typed>(screens: readonly Screen[], types: readonly ScreenType[]) =>
  [...new Set(types)].flatMap((type) => screens.filter(({ screenIdObj }) => screenIdObj.type === type));

export const enabledScreensOfTypes = <Screen extends Typed>(screens: readonly Screen[], types: readonly ScreenType[]) =>
  ofTypes(
    screens.filter(({ enable }) => enable === OnOff.on),
    types.toSorted((a, b) => a - b),
  );

/** For the `screenList` of one device: its normal and LED screens in the order of the types, then its AUX screens. */
export const currentDeviceScreensOfTypes = <Screen extends Typed>(
  screens: readonly Screen[],
  types: readonly ScreenType[],
) =>
  ofTypes(screens, [
    ...types.filter((type) => type === ScreenType.normal || type === ScreenType.LED),
    ...types.filter((type) => type === ScreenType.AUX),
  ]);

export function compareScreensByType(a: OrderedScreen, b: OrderedScreen): number {
  // A type that is not in `LAST_TYPES` gets -1 and so precedes `null` at 0, LED at 1 and MVR at 2.
  // Equal places are left to `compareScreens`.
  const placeOf = ({ screenIdObj, type }: OrderedScreen) =>
    LAST_TYPES.indexOf((screenIdObj?.type ?? type) as ScreenType);
  return placeOf(a) - placeOf(b) || compareScreens(a, b);
}

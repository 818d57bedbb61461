import { useDeviceDataStore } from '../../api/stores/deviceData';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import { useScreenStore } from '../stores/screenStore';

/** The screens of these types that are switched on, in the order of the types' numbers. */
export const enabledScreensOfTypes = (types: readonly ScreenType[]) =>
  useScreenStore
    .getState()
    .allScreen.filter(({ enable, type }) => enable === OnOff.on && types.includes(type))
    .sort((a, b) => a.type - b.type);

/**
 * The screens of these types on the entered device, in the order of the types. AUX screens come last, and there are no
 * other types.
 */
export function currentDeviceScreensOfTypes(types: readonly ScreenType[]) {
  const screens = readDeviceScreenList(useDeviceDataStore.getState().selectDeviceKey ?? '');
  const ordered = [
    ...types.filter((type) => type === ScreenType.normal || type === ScreenType.LED),
    ...types.filter((type) => type === ScreenType.AUX),
  ];
  return ordered.flatMap((type) => screens.filter(({ screenIdObj }) => screenIdObj.type === type));
}

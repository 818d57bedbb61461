import { useDeviceDataStore } from '../../api/stores/deviceData';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import { useScreenStore } from '../stores/screenStore';

type Typed = { screenIdObj: { type: ScreenType } };

const pickTypes = <Screen extends Typed>(screens: readonly Screen[], types: readonly ScreenType[]): Screen[] =>
  types.flatMap((type) => screens.filter(({ screenIdObj }) => screenIdObj.type === type));

/** The screens of these types that are switched on, in the order of the types' numbers. */
export const enabledScreensOfTypes = (types: readonly ScreenType[]) =>
  pickTypes(
    useScreenStore.getState().allScreen.filter(({ enable }) => enable === OnOff.on),
    types,
  ).sort((a, b) => a.screenIdObj.type - b.screenIdObj.type);

/** The screens of these types on the entered device. AUX screens come last, and there are no other types. */
export function currentDeviceScreensOfTypes(types: readonly ScreenType[]) {
  const screens = pickTypes(readDeviceScreenList(useDeviceDataStore.getState().selectDeviceKey ?? ''), types);
  const isMain = ({ screenIdObj: { type } }: Typed) => type === ScreenType.normal || type === ScreenType.LED;
  return [...screens.filter(isMain), ...screens.filter(({ screenIdObj }) => screenIdObj.type === ScreenType.AUX)];
}

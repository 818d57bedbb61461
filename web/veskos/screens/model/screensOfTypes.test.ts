import { expect, test } from 'vitest';
import { startLiveScreens } from '../../../../tests/support/liveScreens';
import { enterDevice } from '../../device/project/deviceActions';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { useScreenStore } from '../stores/screenStore';
import { currentDeviceScreensOfTypes, enabledScreensOfTypes } from './screensOfTypes';

test('screens by type: only those that are on, and the AUX screens of the entered device last', async () => {
  await startLiveScreens();
  const { allScreen } = useScreenStore.getState();
  const typesOf = (screens: readonly { screenIdObj: { type: ScreenType } }[]) => [
    ...new Set(screens.map(({ screenIdObj }) => screenIdObj.type)),
  ];
  expect(typesOf(enabledScreensOfTypes([ScreenType.AUX, ScreenType.normal]))).toEqual([
    ScreenType.normal,
    ScreenType.AUX,
  ]);
  const [first] = enabledScreensOfTypes([ScreenType.normal]);
  useScreenStore.setState({
    allScreen: allScreen.map((screen) => (screen.guid === first?.guid ? { ...screen, enable: OnOff.off } : screen)),
  });
  expect(enabledScreensOfTypes([ScreenType.normal])).not.toContainEqual(expect.objectContaining({ guid: first?.guid }));

  enterDevice('SIM30006A');
  const own = currentDeviceScreensOfTypes([ScreenType.AUX, ScreenType.MVR, ScreenType.LED, ScreenType.normal]);
  expect(typesOf(own)).toEqual([ScreenType.normal, ScreenType.AUX]);
});

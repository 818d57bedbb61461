/*
 * Runs both lookups by type against a started set of live screens, the first over the whole screen
 * store, the second over the screens of one entered device. The types are passed in another order
 * than the expected one, so the order of the result comes from the functions themselves.
 */
import { expect, test } from 'vitest';
import { startLiveScreens } from '../../../../tests/support/liveScreens';
import { enterDevice } from '../../device/project/deviceActions';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { useScreenStore } from '../stores/screenStore';
import { currentDeviceScreensOfTypes, enabledScreensOfTypes } from './screensOfTypes';

const { AUX, LED, MVR, normal } = ScreenType;

test('screens by type: only those that are on, and the AUX screens of the entered device last', async () => {
  await startLiveScreens();
  const { allScreen } = useScreenStore.getState();
  const screens = enabledScreensOfTypes([AUX, normal]);
  expect([...new Set(screens.map(({ type }) => type))]).toEqual([normal, AUX]);
  const [first] = screens;
  // Switches off one screen that the first call returned, so the same call must then return one
  // fewer.
  useScreenStore.setState({
    allScreen: allScreen.map((screen) => (screen.guid === first?.guid ? { ...screen, enable: OnOff.off } : screen)),
  });
  expect(enabledScreensOfTypes([AUX, normal])).toHaveLength(screens.length - 1);

  enterDevice('SIM30006A');
  const own = currentDeviceScreensOfTypes([AUX, MVR, LED, normal]);
  expect([...new Set(own.map(({ screenIdObj }) => screenIdObj.type))]).toEqual([normal, AUX]);
});

import { expect, test, vi } from 'vitest';
import { findScreen, startLiveScreens } from '../../../tests/support/liveScreens';
import { A, B, MAIN } from '../../../tests/support/showBench';
import { findScreenByGuid } from '../device/screenRules/screenLookup';
import { DeviceOnlineState } from '../foundation/enums/device';
import { readDeviceBaseInfo } from '../foundation/stores/readDeviceSections';
import { dropConnector } from '../screens/allocation/dropConnector';
import { addScreenDevice } from '../screens/lifecycle/saveScreen';
import { changeOutputs } from '../screens/mosaic/changeOutputs';
import { setScreenAudio } from '../screens/settings/screenAudio';

vi.mock('../foundation/logging/logger');

const SPARE = 'SIM30006X001';

test('with one device of a screen dead, its sound and outputs follow, and the page names the device once', async () => {
  const { service, toasts } = await startLiveScreens({ extraDevices: 1 });
  const name = readDeviceBaseInfo(B)?.deviceName;
  const setOnline = async (online: DeviceOnlineState) => {
    service.cause(B, 'condition', { online });
    await expect.poll(() => readDeviceBaseInfo(B)?.online).toBe(online);
  };
  const readMain = () => findScreenByGuid(MAIN, service.state.devices[A]?.screenList ?? []) ?? expect.unreachable();
  await setOnline(DeviceOnlineState.offline);

  for (const muted of [true, false]) {
    setScreenAudio({ muted });
    await expect.poll(() => readMain().audio.isMute === 1).toBe(muted);
  }
  // The outputs of the dead device go, and a spare takes its place.
  expect(await changeOutputs(MAIN, (outputs) => outputs.filter(({ sn }) => sn === A))).toBe(true);
  expect(findScreen(MAIN)?.mosaic.outputs.map(({ sn }) => sn)).not.toContain(B);
  expect(await addScreenDevice(MAIN, SPARE)).toBeUndefined();
  expect(await dropConnector({ guid: MAIN, connector: { sn: SPARE, interfaceId: 103 } })).toBe(true);
  expect(findScreen(MAIN)?.mosaic.outputs.map(({ sn }) => sn)).toContain(SPARE);
  expect(toasts).toEqual([`${name} cannot be reached and did not follow the last change.`]);

  await setOnline(DeviceOnlineState.online);
  await expect.poll(() => toasts.at(-1)).toBe(`${name} is back, and has missed changes. Compare what it shows.`);
});

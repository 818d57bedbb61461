/*
 * Drives the overdrive switch and the brightness setting against a live service and compares what
 * the page's stores show with what the service holds. A switch goes out as a request and is
 * followed by a reread of the cabinets, so its result can be checked as soon as the call resolves.
 * A brightness set through the setting reaches the cabinet list later and has to be polled for.
 * The last test needs no service and checks the percentage reckoning alone.
 */
import { expect, test } from 'vitest';
import { startLiveLayers } from '../../../../tests/support/liveLayers';
import { BRIGHTNESS_RATIO_SCALE } from '../../device/cabinets/brightnessScale';
import { holdRereadsUntil } from '../../device/reread/drawnAhead';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { currentDeviceManager } from '../../foundation/stores/readDeviceSections';
import type { CabinetRecord } from '../../foundation/types/cabinet';
import { listShares } from '../model/memberShares';
import {
  changeBrightness,
  getBrightnessToolbarState,
  getCabinetPercent,
  screenBrightnessSetting,
} from '../settings/screenBrightness';
import { useScreenStore } from '../stores/screenStore';
import { setBrightnessOverdrive } from './setBrightnessOverdrive';

const BOX = 'SIM25116A';

test('overdrive lets the brightness of a wall reach beyond 100 per cent, and a refusal is told', async () => {
  const { service, toasts } = await startLiveLayers();
  const wall = useScreenStore.getState().allScreen.find(({ type }) => type === ScreenType.LED) ?? expect.unreachable();
  // Reads the store at each call, since a reread changes the cabinet list. Until that list has
  // arrived the state is worked out from no cabinets.
  const readState = () => {
    const cabinets = currentDeviceManager()?.getDeviceStoreByKey(BOX, DeviceStoreKey.cabinetList) ?? [];
    return getBrightnessToolbarState(cabinets as readonly CabinetRecord[], wall);
  };
  // A peak of 1000 nit shows that the cabinets have been read, which the checks below depend on.
  await expect.poll(() => readState().peakNit).toBe(1000);
  expect(readState()).toMatchObject({ brightnessMarks: 0, brightnessRatioConfig: { max: 100 } });

  // The fault holds for one request, so the first switch is refused and the second goes through.
  service.faults.add({
    kind: 'refusal',
    endpoint: 'POST vexhub/cabinet/brightness-overdrive',
    code: ReplyCode.badParameter,
    times: 1,
  });
  await setBrightnessOverdrive(wall, OnOff.on);
  expect(toasts).toHaveLength(1);
  expect(readState().brightnessOverdriveEnable).toBe(OnOff.off);

  await setBrightnessOverdrive(wall, OnOff.on);
  expect(readState()).toMatchObject({ brightnessMarks: 100, brightnessRatioConfig: { max: 120 } });
  // With a peak of 1000 nit, 110 per cent is 1100 nit.
  const wanted = changeBrightness({ brightnessRatio: 110, brightnessNit: 1100 });
  expect(await screenBrightnessSetting.set(listShares(wall), wanted)).toBe(true);
  await expect.poll(() => readState().brightnessRatio).toBe(110);

  await setBrightnessOverdrive(wall, OnOff.off);
  // Without overdrive the range ends at 100 per cent again, and the 110 set before comes down with
  // it, from 1100 to 1000 nit.
  expect(readState()).toMatchObject({ brightnessRatio: 100, brightnessNit: 1000, brightnessRatioConfig: { max: 100 } });

  // A slider of the device that is still moving keeps no more than what it has drawn.
  let release = () => {};
  // The promise runs its function at once, so release is already the real resolver when the switch
  // is called. The switch must finish and show its result while the hold still lasts.
  holdRereadsUntil([BOX], new Promise<void>((resolve) => (release = resolve)));
  await setBrightnessOverdrive(wall, OnOff.on);
  expect(readState().brightnessOverdriveEnable).toBe(OnOff.on);
  release();
});

test('each of two screens gets its own brightness while the first request is still under way', async () => {
  const { service } = await startLiveLayers();
  const [one, other] = useScreenStore.getState().allScreen.filter(({ type }) => type === ScreenType.normal);
  if (!one || !other) expect.unreachable();
  const dim = (screen: typeof one, brightnessRatio: number) =>
    screenBrightnessSetting.set(listShares(screen), changeBrightness({ brightnessRatio, brightnessNit: 0 }));
  // None of the three waits for another. The later 40 must win over the 30 for the first screen,
  // the 80 must not be lost, and the overtaken call still resolves to true.
  expect(await Promise.all([dim(one, 30), dim(one, 40), dim(other, 80)])).toEqual([true, true, true]);
  // Asks the service's own state and not the page's stores, so it proves what has arrived there.
  const ratioOf = ({ sn, guid }: typeof one) =>
    service.state.devices[sn]?.screenList.find((share) => share.guid === guid)?.adjustment.brightness.ratio;
  expect([one, other].map(ratioOf)).toEqual([40, 80].map((percent) => (percent * BRIGHTNESS_RATIO_SCALE) / 100));
});

test('a cabinet that gives no scale counts in that of the console', () => {
  const percentOf = (ratioScale: number) =>
    getCabinetPercent({ cabinetDisplayParam: { brightness: { ratio: 800, ratioScale, nit: 0 } } } as CabinetRecord);
  // A scale of 0 would make the division give infinity, so 1000 is used instead: 800 of 1000 is 80
  // per cent, while 800 of 1600 is 50.
  expect([0, 1000, 1600].map(percentOf)).toEqual([80, 80, 50]);
});

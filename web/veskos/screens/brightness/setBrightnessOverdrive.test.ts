import { expect, test } from 'vitest';
import { startLiveLayers } from '../../../../tests/support/liveLayers';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { currentDeviceManager } from '../../foundation/stores/readDeviceSections';
import type { CabinetRecord } from '../../foundation/types/cabinet';
import { getBrightnessToolbarState } from '../settings/screenBrightness';
import { useScreenStore } from '../stores/screenStore';
import { setBrightnessOverdrive } from './setBrightnessOverdrive';

const BOX = 'SIM25116A';

test('overdrive lets the brightness of a wall reach beyond 100 per cent, and a refusal is told', async () => {
  const { service, toasts } = await startLiveLayers();
  const wall = useScreenStore.getState().allScreen.find(({ type }) => type === ScreenType.LED) ?? expect.unreachable();
  const readState = () => {
    const cabinets = currentDeviceManager()?.getDeviceStoreByKey(BOX, DeviceStoreKey.cabinetList) ?? [];
    return getBrightnessToolbarState(cabinets as readonly CabinetRecord[], wall);
  };
  await expect.poll(() => readState().peakNit).toBe(1000);
  expect(readState()).toMatchObject({ brightnessMarks: 0, brightnessRatioConfig: { max: 100 } });

  service.faults.add({
    ...{
      kind: 'refusal',
      endpoint: 'POST vexhub/cabinet/brightness-overdrive',
      code: ReplyCode.badParameter,
      times: 1,
    },
  });
  await setBrightnessOverdrive(wall, OnOff.on);
  expect(toasts).toHaveLength(1);
  expect(readState().brightnessOverdriveEnable).toBe(OnOff.off);

  await setBrightnessOverdrive(wall, OnOff.on);
  expect(readState()).toMatchObject({ brightnessMarks: 100, brightnessRatioConfig: { max: 120 } });
});

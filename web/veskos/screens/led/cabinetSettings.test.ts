import { expect, test } from 'vitest';
import { startLiveReports } from '../../../../tests/support/liveReports';
import { deviceManager } from '../../device/core/DeviceManager';
import { CabinetDisplayMode as Mode } from '../../foundation/enums/cabinets';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { CabinetRecord } from '../../foundation/types/cabinet';
import { cabinetDisplaySection, setCabinetDisplayMode } from './cabinetSettings';

const BOX = 'SIM25116A';

test('the end of a blackout leaves frozen cabinets frozen, and a cancelled one gives each its own state back', async () => {
  const { device } = await startLiveReports();
  const read = () =>
    (deviceManager.getDeviceStoreByKey(BOX, DeviceStoreKey.cabinetList) as CabinetRecord[]).slice(0, 3);
  const modes = () =>
    device(BOX)
      .cabinetList.slice(0, 3)
      .map(({ cabinetDisplayParam }) => cabinetDisplayParam.displayMode);
  await setCabinetDisplayMode(read().slice(0, 1), BOX, Mode.Frozen);
  await setCabinetDisplayMode(read().slice(1, 2), BOX, Mode.Black);
  expect(modes()).toEqual([Mode.Frozen, Mode.Black, Mode.Normal]);

  const things = () => read().map((cabinet) => ({ ...cabinet, sn: BOX }));
  const { setting } = cabinetDisplaySection;
  const gesture = setting.begin(things());
  gesture.move(() => ({ isBlack: OnOff.on, isFrozen: OnOff.off }));
  await expect.poll(modes).toEqual([Mode.Black, Mode.Black, Mode.Black]);
  gesture.cancel();
  const shown = () => read().map(({ cabinetDisplayParam }) => cabinetDisplayParam.displayMode);
  await expect.poll(() => [modes(), shown()]).toEqual(Array(2).fill([Mode.Frozen, Mode.Black, Mode.Normal]));

  expect(await setting.set(things(), (value) => ({ ...value, isBlack: OnOff.off }))).toBe(true);
  expect(modes()).toEqual([Mode.Frozen, Mode.Normal, Mode.Normal]);
});

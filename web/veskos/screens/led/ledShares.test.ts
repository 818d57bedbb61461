import { expect, onTestFinished, test, vi } from 'vitest';
import { startModel } from '../../../../tests/support/modelBench';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { hasScreenCabinets } from './ledShares';

vi.mock('../../foundation/logging/logger');

const BOX = 'SIM25116A';

test('only cabinets that their own device lists count as on a screen', () => {
  const model = startModel();
  const shares = model.send('GET vexhub/screen/topology').data;
  const [known] = model.device(BOX).cabinetList;
  deviceManager.registerDevice(BOX);
  onTestFinished(() => deviceManager.removeDevice(BOX));
  deviceManager.updateDeviceStoreByKey(BOX, DeviceStoreKey.cabinetList, known ? [known] : []);

  expect(
    [`${BOX}-1`, 'SIM25116B-1'].map((guid) => hasScreenCabinets(shares.filter((share) => share.guid === guid))),
  ).toEqual([true, false]);
});

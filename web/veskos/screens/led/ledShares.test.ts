/*
 * Checks against a model of the devices that a cabinet counts only while the stored cabinet list
 * of its device has it, and that canvas updates merge field by field and give no new list for
 * equal values.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startModel } from '../../../../tests/support/modelBench';
import { deviceManager } from '../../device/core/DeviceManager';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { hasScreenCabinets, mergeCanvasGeometry, screensHoldCabinets } from './ledShares';

vi.mock('../../foundation/logging/logger');

const BOX = 'SIM25116A';

test('only cabinets that their own device lists count as on a screen', () => {
  const model = startModel();
  const shares = model.send('GET vexhub/screen/topology').data;
  const [known, gone] = model.device(BOX).cabinetList;
  deviceManager.registerDevice(BOX);
  onTestFinished(() => deviceManager.removeDevice(BOX));
  // Only the first of the two cabinets goes into the store, so the second is unknown there
  // whatever the shares say.
  deviceManager.updateDeviceStoreByKey(BOX, DeviceStoreKey.cabinetList, known ? [known] : []);

  expect([`${BOX}-1`, 'SIM25116B-1'].map((guid) => hasScreenCabinets(shares, [guid]))).toEqual([true, false]);
  expect([known, gone].map((one) => screensHoldCabinets(shares, [one?.cabinetID ?? 0]))).toEqual([true, false]);
});

test('a canvas takes the given part of its size, and equal values give the same list', () => {
  const canvases = startModel().device(BOX).canvasList;
  const { canvasID = 0, canvasSize } = canvases[0] ?? {};
  // The spread makes a new size object, so getting the same list back shows that values are
  // compared, not references.
  expect(mergeCanvasGeometry(canvases, [{ canvasID, canvasSize: { ...canvasSize } }])).toBe(canvases);
  const [merged] = mergeCanvasGeometry(canvases, [{ canvasID, canvasSize: { canvasWidth: 7 } }]);
  expect(merged?.canvasSize).toEqual({ ...canvasSize, canvasWidth: 7 });
});

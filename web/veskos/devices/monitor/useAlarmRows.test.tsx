/*
 * Checks that the rows of useAlarmRows follow the device stores and not only the alarms passed in.
 * Each test draws the hook first and then writes one store key inside act, while the alarms and
 * the range stay the same objects. A changed result can therefore come only from the store.
 */
import '../../../../tests/support/drawnInProcess';
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { deviceManager } from '../../device/core/DeviceManager';
import { AlarmKind, AlarmLevel } from '../../foundation/enums/monitoring';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { CabinetRecord } from '../../foundation/types/cabinet';
import { useAlarmRows } from './useAlarmRows';

afterEach(cleanup);

test('an alarm names its cabinet as soon as the cabinets of its device are known', () => {
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  deviceManager.registerDevice('A');
  const record = { id: 1, time: 5, kind: AlarmKind.temperature, level: AlarmLevel.error, value: 80, cabinetID: 7 };
  const alarms = [{ sn: 'A', monitorAlarmInfo: { records: [record], cabinetStates: [] } }];
  const rangeTime = { start: 0 };
  const { result } = renderHook(() => useAlarmRows(alarms, rangeTime));
  const readPlaces = () => result.current.map(({ place }) => place);
  // The store has no cabinet 7 yet, so the row is listed with an empty place instead of being left
  // out.
  expect(readPlaces()).toEqual(['- -']);

  const cabinet = { cabinetID: 7, cabinetIdObj: { slotId: 0, connectorId: 0 }, cabinetIndex: 2 } as CabinetRecord;
  act(() => void deviceManager.updateDeviceStoreByKey('A', DeviceStoreKey.cabinetList, [cabinet]));
  // The label counts cabinets from one: cabinetIndex 2 is shown as 3.
  expect(readPlaces()).toEqual(['A_P1_3']);
});

test('an alarm of now is listed, though the clock of its device is days behind', () => {
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  deviceManager.registerDevice('A');
  const [hourMs, behindMs] = [3_600_000, 48 * 3_600_000];
  const nowMs = Date.now();
  const alarm = { kind: AlarmKind.temperature, level: AlarmLevel.error, value: 80 };
  // Record 0 is from 50 hours ago by the clock of the page, and record 1 from 48 hours ago, which
  // is the present for the device.
  const records = [2 * hourMs, 0].map((agoMs, id) => ({ ...alarm, id, time: nowMs - behindMs - agoMs }));
  const alarms = [{ sn: 'A', monitorAlarmInfo: { records, cabinetStates: [] } }];
  const rangeTime = { start: nowMs - hourMs };
  const { result } = renderHook(() => useAlarmRows(alarms, rangeTime));
  // The difference of -48 hours moves the start of the range from 1 hour ago to 49 hours ago.
  // Record 1 is then inside and record 0 still outside.
  act(() => void deviceManager.updateDeviceStoreByKey('A', DeviceStoreKey.clockDiff, -behindMs));
  expect(result.current.map(({ record }) => record.id)).toEqual([1]);
});

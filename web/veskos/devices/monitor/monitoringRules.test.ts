import { expect, test, vi } from 'vitest';
import { LinkState, SignalState } from '../../foundation/enums/interface';
import { AbnormalCategory, AlarmKind, AlarmLevel } from '../../foundation/enums/monitoring';
import type { AlarmRecord, CabinetAbnormality, MonitorAlarm } from '../../foundation/types/monitoring';
import {
  mergeMonitorAlarms,
  netportColour,
  pickAbnormalCategory,
  toCabinetPosition,
  updateNetportPanelStates,
} from './monitoringRules';

const state = (id: number, temperature: [number, number], bits: [number, number]): CabinetAbnormality => {
  const counts = ([error, warning]: [number, number]) => ({ error, warning });
  return { id, abnormalStatus: { temperature: counts(temperature), voltage: counts([0, 0]), errorBit: counts(bits) } };
};

test.for([
  ['first', 0, 'Wall_P1_3'],
  ['ninth, which is the first of its card', 8, 'Wall_P9_3'],
] as const)(
  'the third cabinet on the %s port of a device named Wall is named after that port',
  ([, netportIndex, position]) => {
    const cabinet = { netportID: 7, cabinetIdObj: { slotId: 0, connectorId: 0 }, cabinetIndex: 2 };
    expect(toCabinetPosition('Wall', cabinet, [{ netportID: 7, netportIndex }])).toBe(position);
  },
);

test('heat counts before bit errors, and only what has the asked level', () => {
  const states = [state(1, [0, 2], [3, 0])];
  expect(pickAbnormalCategory(states, 1, 'error')).toBe(AbnormalCategory.bitError);
  expect(pickAbnormalCategory(states, 1, 'warning')).toBe(AbnormalCategory.temperature);
  expect(pickAbnormalCategory(states, 9, 'error')).toBe(AbnormalCategory.temperature);
});

test.for([
  [LinkState.noLink, SignalState.noSignal, true, 'red'],
  [LinkState.noLink, SignalState.noSignal, false, 'gray'],
  [LinkState.noLink, SignalState.haveSignal, true, 'gray'],
  [LinkState.normalLink, SignalState.haveSignal, true, 'green'],
  [LinkState.normalLink, SignalState.noSignal, true, 'red'],
  [LinkState.normalLink, SignalState.haveSignal, false, 'blue'],
  [LinkState.normalLink, SignalState.superLoad, false, 'gray'],
] as const)('a port with link %i, signal %i and cabinets %s is %s', ([link, signal, isNeeded, colour]) => {
  expect(netportColour(link, signal, isNeeded)).toBe(colour);
});

test('the rear panel shows each port that it has and of which something is known', () => {
  const updatePanelState = vi.fn();
  const port = (netportID: number, element?: string) => ({ netportID, fiberPortId: 0, element });
  const status = (netPortId: number, link: LinkState) => ({ netPortId, fiberPortId: 0, status: link });
  updateNetportPanelStates(
    [port(1, 'a'), port(2, 'b'), port(3, 'c'), port(4)],
    'element',
    { isAllBackup: false, pairs: [{ backupNetportId: 2 }] },
    [status(1, LinkState.superLoadLink), status(2, LinkState.normalLink), status(4, LinkState.noLink)],
    { updatePanelState },
  );
  expect(updatePanelState.mock.calls).toEqual([
    ['a', 'superload'],
    ['b', 'haveSignalBackup'],
  ]);
});

test('new alarms join those of known devices, once each and only within the range', () => {
  const record = (id: number, time: number): AlarmRecord => ({
    id,
    time,
    kind: AlarmKind.temperature,
    level: AlarmLevel.error,
    value: 80,
    cabinetID: 1,
  });
  const alarm = (sn: string, records: AlarmRecord[], cabinetStates: CabinetAbnormality[] = []): MonitorAlarm => ({
    sn,
    monitorAlarmInfo: { records, cabinetStates },
  });
  const monitorAlarmList = [alarm('A', [record(1, 50)], [state(1, [1, 0], [0, 0])])];
  const merge = (...alarms: MonitorAlarm[]) =>
    mergeMonitorAlarms(alarms, { monitorAlarmList, rangeTime: { start: 40 } });
  expect(merge(alarm('B', [record(2, 60)]), alarm('A', [record(3, 20)]))).toEqual(monitorAlarmList);
  const [merged] = merge(alarm('A', [record(1, 50), record(4, 70)], [state(1, [2, 0], [0, 0])]));
  expect(merged?.monitorAlarmInfo.records.map(({ id }) => id)).toEqual([1, 4]);
  expect(merged?.monitorAlarmInfo.cabinetStates).toEqual([state(1, [2, 0], [0, 0])]);
  const [twice] = merge(alarm('A', [record(5, 40)]), alarm('A', [record(1, 90), record(6, 80)]));
  expect(twice?.monitorAlarmInfo.records).toEqual([record(1, 90), record(5, 40), record(6, 80)]);
  expect(monitorAlarmList).toEqual([alarm('A', [record(1, 50)], [state(1, [1, 0], [0, 0])])]);
});

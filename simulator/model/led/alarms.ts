/*
 * Turns cabinet readings into alarm levels, counts them per cabinet and category, and logs and
 * reports each alarm. A reading goes through measure, which judges it and updates the counts, and
 * then through raise, which other kinds of alarm can call directly. Counts grow with each bad
 * reading and fall back to zero with the first normal one.
 */
import { AbnormalCategory, AlarmKind, AlarmLevel } from '../../../web/veskos/foundation/enums/monitoring';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { CabinetRecord } from '../../../web/veskos/foundation/types/cabinet';
import type { AlarmRecord, CabinetAbnormality } from '../../../web/veskos/foundation/types/monitoring';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { nextRecordId } from './lookups';

const MAX_RECORDS = 10_000;
const NO_COUNTS = { error: 0, warning: 0 };

type Measure = AlarmKind.temperature | AlarmKind.voltage | AlarmKind.bitError;

const CATEGORIES: Record<Measure, AbnormalCategory> = {
  [AlarmKind.temperature]: AbnormalCategory.temperature,
  [AlarmKind.voltage]: AbnormalCategory.voltage,
  [AlarmKind.bitError]: AbnormalCategory.bitError,
};

/** The level of each value: from where on it is worth a warning, and a fault. */
const judge: Record<Measure, (value: number) => AlarmLevel> = {
  [AlarmKind.temperature]: (celsius) => levelOf(celsius > 60, celsius > 75),
  // Voltage is judged on both sides: 3.7 is a warning, 3.4 and 5.6 are faults, and 3.9 and 5.2
  // themselves are still normal.
  [AlarmKind.voltage]: (volts) => levelOf(volts < 3.9 || volts > 5.2, volts < 3.5 || volts > 5.5),
  [AlarmKind.bitError]: (count) => levelOf(count > 0, count > 100),
};

/**
 * The fault is tested first, since a value past the fault limit is past the warning limit too.
 */
const levelOf = (isWarning: boolean, isError: boolean) =>
  isError ? AlarmLevel.error : isWarning ? AlarmLevel.warning : AlarmLevel.normal;

/** Sets a reading of a cabinet, and raises an alarm when it is wrong, or right again. */
export function measure(step: Step, device: DeviceState, cabinet: CabinetRecord, kind: Measure, value: number): void {
  const { cabinetID, monitor } = cabinet;
  // The reading is stored before any check, so it is current even when no alarm follows.
  monitor[kind === AlarmKind.bitError ? 'errorBits' : kind] = value;
  const state = findState(device, cabinetID);
  const category = CATEGORIES[kind];
  const counts = state.abnormalStatus[category];
  const isWatched = kind !== AlarmKind.bitError || device.deviceMonitorConfig.isErrorBitOn;
  const level = judge[kind](value);
  // Unwatched bit errors raise nothing, but a normal value passes on, so counts from before the
  // switch-off can still be cleared.
  if (!isWatched && level !== AlarmLevel.normal) return;
  if (level === AlarmLevel.normal) {
    // Normal after normal is no news; just the return from a counted alarm is raised.
    if (counts.error + counts.warning === 0) return;
    // A copy is needed, because the counts are incremented in place and would otherwise change the
    // shared constant.
    state.abnormalStatus[category] = { ...NO_COUNTS };
  } else counts[level]++;
  raise(step, device, { kind, level, value, cabinetID }, [state]);
}

export function raise(
  step: Step,
  device: DeviceState,
  fact: Omit<AlarmRecord, 'id' | 'time'>,
  cabinetStates: CabinetAbnormality[] = [],
): void {
  const record: AlarmRecord = { id: nextRecordId(step), time: step.machine.now(), ...fact };
  const { records } = device.monitorAlarmInfo;
  records.push(record);
  // Drops the oldest records beyond the limit. Below it the delete count is negative, which splice
  // treats as zero.
  records.splice(0, records.length - MAX_RECORDS);
  // The report carries the new record alone, not the whole log.
  const monitorAlarmInfo = { records: [record], cabinetStates };
  step.report(device, DeviceReportTag.cabinetAlarmTag, [{ sn: device.baseInfo.sn, monitorAlarmInfo }]);
}

function findState({ monitorAlarmInfo: { cabinetStates } }: DeviceState, id: number): CabinetAbnormality {
  const known = cabinetStates.find((state) => state.id === id);
  if (known) return known;
  const { temperature, voltage, bitError } = AbnormalCategory;
  const abnormalStatus = {
    [temperature]: { ...NO_COUNTS },
    [voltage]: { ...NO_COUNTS },
    [bitError]: { ...NO_COUNTS },
  };
  cabinetStates.push({ id, abnormalStatus });
  return cabinetStates.at(-1) as CabinetAbnormality;
}

import type { AbnormalCategory, AlarmKind, AlarmLevel } from '../enums/monitoring';

/** The number of faults since the value was last in order. */
export type AbnormalCounts = Record<'error' | 'warning', number>;

export interface CabinetAbnormality {
  /** The id of the cabinet. */
  id: number;
  abnormalStatus: Record<AbnormalCategory, AbnormalCounts>;
}

export interface AlarmRecord {
  /** The record's id, which is unique within its device. */
  id: number;
  /** The time in milliseconds since 1970. */
  time: number;
  kind: AlarmKind;
  level: AlarmLevel;
  /** The measured value, in degrees Celsius, volts or bit errors. */
  value: number;
  /** The cabinet with the fault. Without this field and the next, the fault is in the device itself. */
  cabinetID?: number;
  netportID?: number;
}

export interface MonitorAlarmInfo {
  records: readonly AlarmRecord[];
  /** The faults of the cabinets. A cabinet without an entry has none. */
  cabinetStates: readonly CabinetAbnormality[];
}

/** The alarms of one device. A report contains only the new records, and the cabinets whose counts have changed. */
export interface MonitorAlarm {
  sn: string;
  monitorAlarmInfo: MonitorAlarmInfo;
  /** The values that the device monitors. Reports leave them out. */
  settings?: { isErrorBitOn: boolean; isFanOn: boolean };
}

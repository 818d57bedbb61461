import type { AbnormalCategory, AlarmKind, AlarmLevel } from '../enums/monitoring';

/** How often something was wrong since it was last in order. */
export type AbnormalCounts = Record<'error' | 'warning', number>;

export interface CabinetAbnormality {
  /** Of the cabinet. */
  id: number;
  abnormalStatus: Record<AbnormalCategory, AbnormalCounts>;
}

export interface AlarmRecord {
  /** Unique among the records of its device. */
  id: number;
  /** In milliseconds since 1970. */
  time: number;
  kind: AlarmKind;
  level: AlarmLevel;
  /** In degrees Celsius, volts or bit errors. */
  value: number;
  /** What it has happened to. Without either it is the device itself. */
  cabinetID?: number;
  netportID?: number;
}

export interface MonitorAlarmInfo {
  records: readonly AlarmRecord[];
  /** A cabinet without an entry has nothing wrong. */
  cabinetStates: readonly CabinetAbnormality[];
}

/** The alarms of one device. A report tells the new records only, and the cabinets whose counts have changed. */
export interface MonitorAlarm {
  sn: string;
  monitorAlarmInfo: MonitorAlarmInfo;
  /** What the device watches. A report leaves it out. */
  settings?: { isErrorBitOn: boolean; isFanOn: boolean };
}

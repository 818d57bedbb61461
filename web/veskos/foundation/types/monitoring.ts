import type { Of } from '../../api/contract/records/shape';
import type { MONITOR_ALARM } from '../../api/contract/records/wallShapes';

/** The number of faults since the value was last in order. */
export type AbnormalCounts = Record<'error' | 'warning', number>;

export type CabinetAbnormality = MonitorAlarm['monitorAlarmInfo']['cabinetStates'][number];
export type AlarmRecord = MonitorAlarm['monitorAlarmInfo']['records'][number];
export type MonitorAlarm = Of<typeof MONITOR_ALARM>;

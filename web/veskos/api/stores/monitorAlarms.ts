/**
 * The fields of an alarm that the merge needs. What the alarm is about stands in further fields, which are kept as they
 * are.
 */
export interface MonitorAlarm {
  /** Unique per device. An alarm comes again with the same id when its state changes. */
  id: number | string;
  timeMs: number;
}

export interface MonitorAlarmEntry<Alarm extends MonitorAlarm = MonitorAlarm> {
  sn: string;
  monitorAlarmInfo?: { list: Alarm[] };
}

export interface MergeOptions<Alarm extends MonitorAlarm> {
  monitorAlarmList: readonly MonitorAlarmEntry<Alarm>[];
  /** The shown period, with both its ends. `Infinity` as the end means that new alarms are always shown. */
  rangeTime: readonly [startMs: number, endMs: number];
}

/**
 * Adds new alarms to the shown list, the newest first for each device. Alarms of devices that are not in the list are
 * left out. None of the arguments changes.
 */
export function mergeMonitorAlarms<Alarm extends MonitorAlarm>(
  newAlarms: readonly MonitorAlarmEntry<Alarm>[],
  { monitorAlarmList, rangeTime: [startMs, endMs] }: MergeOptions<Alarm>,
): MonitorAlarmEntry<Alarm>[] {
  return monitorAlarmList.map((shown) => {
    const arrived = newAlarms
      .flatMap(({ sn, monitorAlarmInfo }) => (sn === shown.sn && monitorAlarmInfo?.list) || [])
      .filter(({ timeMs }) => timeMs >= startMs && timeMs <= endMs);
    if (!shown.monitorAlarmInfo || arrived.length === 0) return shown;

    const byId = new Map([...shown.monitorAlarmInfo.list, ...arrived].map((alarm) => [alarm.id, alarm]));
    const list = [...byId.values()].sort((a, b) => b.timeMs - a.timeMs);
    return { ...shown, monitorAlarmInfo: { ...shown.monitorAlarmInfo, list } };
  });
}

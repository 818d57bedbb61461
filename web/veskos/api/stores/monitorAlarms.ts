/** What an alarm is about travels in further fields, which the merge leaves alone. */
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
  /** Both ends count. `Infinity` as the end follows the present. */
  rangeTime: readonly [startMs: number, endMs: number];
}

/** Adds no device to the shown list, and none of its arguments changes. A device's alarms stand newest first. */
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

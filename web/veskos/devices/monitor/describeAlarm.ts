import { AlarmKind, AlarmLevel } from '../../foundation/enums/monitoring';
import type { MessageId } from '../../foundation/messages/lookup';
import type { AlarmRecord } from '../../foundation/types/monitoring';

export const LEVEL_LABELS = {
  [AlarmLevel.normal]: 'monitor-log-alarmStatus-normal',
  [AlarmLevel.warning]: 'monitor-log-alarmStatus-warning',
  [AlarmLevel.error]: 'monitor-log-alarmStatus-fault',
} as const;

/** The texts for each kind of alarm, and for its end. */
const TEXTS: Record<AlarmKind, readonly [wrong: MessageId, over: MessageId]> = {
  [AlarmKind.temperature]: ['monitor-log-receive-card-temperature', 'monitor-log-receive-card-temperature'],
  [AlarmKind.voltage]: ['monitor-log-receive-card-voltage', 'monitor-log-receive-card-voltage'],
  [AlarmKind.bitError]: ['monitor-log-receive-card-bit-error', 'monitor-log-receive-bit-normal'],
  [AlarmKind.link]: ['monitor-log-network-line-disconnected', 'monitor-log-network-line-connected'],
  [AlarmKind.source]: ['monitor-log-source-disconnected', 'monitor-log-source-recovery'],
  [AlarmKind.backup]: ['monitor-log-backup-main-fail-backup-work', 'monitor-log-backup-main-work-standby'],
};

export const getAlarmTextId = ({ kind, level }: Pick<AlarmRecord, 'kind' | 'level'>) =>
  TEXTS[kind][level === AlarmLevel.normal ? 1 : 0];

export function formatMeasure(kind: AlarmKind | string, value: number): string {
  if (kind === AlarmKind.temperature) return `${value} °C`;
  if (kind === AlarmKind.voltage) return `${value} V`;
  return kind === AlarmKind.bitError && value > 0 ? String(value) : '';
}

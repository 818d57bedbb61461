import type { Tone } from '../../../../kit/controls/smallControls';
import { toDeviceTime } from '../../../api/contract/led/planTimes';
import {
  BrightnessAdjustMode,
  PlanChangeOrigin,
  PlanFailureReason,
  PlanOperation,
  PlanStrategyKind,
  RelayChannelAction,
  RelayStrategyKind,
} from '../../../foundation/enums/schedule';
import { formatMessage, type MessageId } from '../../../foundation/messages/lookup';
import type { PlanLogRecord, SchedulePlan } from '../../../foundation/types/schedule';

export interface PlanLogSource {
  sn: string;
  name: string;
  ip: string;
  zone: string;
  records: readonly PlanLogRecord[];
}

export interface PlanLogRow {
  key: string;
  /** The time by the clock of the device. */
  time: Date;
  timeText: string;
  tone: Tone;
  status: string;
  screenName: string;
  strategyName: string;
  description: string;
  failureReason: string;
  /** The text that the search looks through. */
  searched: string;
  record: PlanLogRecord;
}

const ACTIONS: Record<RelayChannelAction, MessageId> = {
  [RelayChannelAction.off]: 'plan-log-channel-off',
  [RelayChannelAction.on]: 'plan-log-channel-on',
  [RelayChannelAction.keep]: 'plan-log-channel-keep',
};
const FAILURES: Record<PlanFailureReason, MessageId | undefined> = {
  [PlanFailureReason.success]: undefined,
  [PlanFailureReason.hdr10EnableFailed]: 'plan-log-error-hdr10',
  [PlanFailureReason.boxOffline]: 'plan-log-error-boxOffline-simple',
  [PlanFailureReason.correcting]: 'plan-log-error-correcting',
  [PlanFailureReason.subScreenNotExist]: 'plan-log-error-subScreenNotExist',
  [PlanFailureReason.relayInvalid]: 'plan-log-error-relayInvalid',
  [PlanFailureReason.lightProbeInvalid]: 'plan-log-error-lightProbeInvalid',
};
const OPERATIONS = {
  [PlanOperation.add]: 'add',
  [PlanOperation.delete]: 'delete',
  [PlanOperation.edit]: 'edit',
} as const;

/** Makes the rows of the log, the newest first. */
export const toLogRows = (sources: readonly PlanLogSource[]): PlanLogRow[] =>
  sources
    .flatMap((source) => source.records.map((record, index) => toRow(source, record, index)))
    .sort((a, b) => b.record.timeMs - a.record.timeMs);

function toRow({ sn, name, ip, zone }: PlanLogSource, record: PlanLogRecord, index: number): PlanLogRow {
  const time = toDeviceTime(record.timeMs, zone);
  const texts = {
    timeText: time.toISOString().slice(0, 19).replace('T', ' '),
    status: formatMessage({ id: getStatusId(record) }),
    screenName: record.screenName ?? '',
    strategyName: formatMessage({ id: getStrategyId(record.plan) }),
    description: describe(record),
    failureReason: explainFailure(record),
  };
  return {
    ...texts,
    key: `${sn} ${record.timeMs} ${index}`,
    time,
    tone: record.result === PlanFailureReason.success ? 'good' : record.isPartial ? 'attention' : 'error',
    searched: [name, ip, ...Object.values(texts)].join(' ').toLowerCase(),
    record,
  };
}

function getStatusId({ result, isPartial, origin }: PlanLogRecord): MessageId {
  if (result !== PlanFailureReason.success)
    return isPartial ? 'plan-log-status-partial-success' : 'plan-log-status-failed';
  return origin === PlanChangeOrigin.device ? 'plan-log-status-executed' : 'plan-log-status-success';
}

function getStrategyId({ type, brightnessStrategy, relayStrategy }: SchedulePlan): MessageId {
  if (type === PlanStrategyKind.brightness) {
    if (brightnessStrategy?.adjustMode === BrightnessAdjustMode.lightProbe) return 'plan-log-strategy-light-probe';
    return brightnessStrategy ? 'plan-log-strategy-specified-light' : 'plan-log-strategy-brightness';
  }
  if (relayStrategy?.controlMode === RelayStrategyKind.temperature) return 'plan-log-strategy-temperature';
  return relayStrategy?.controlMode === RelayStrategyKind.time ? 'plan-log-strategy-time' : 'plan-log-strategy-relay';
}

/** Gives the text for a change of a plan, for the operator and for the record. */
export function describeOperation(
  { type, brightnessStrategy, relayStrategy }: Partial<SchedulePlan>,
  operation: PlanOperation,
): string {
  const kind =
    type === PlanStrategyKind.replay
      ? 'relay'
      : brightnessStrategy?.adjustMode === BrightnessAdjustMode.lightProbe
        ? 'lightProbe'
        : 'specifiedLight';
  return formatMessage(
    { id: `plan-log-${kind}-${OPERATIONS[operation]}-success` },
    { index: (relayStrategy?.channelIndex ?? 0) + 1 },
  );
}

function describe({
  origin,
  operation,
  plan,
  targetBrightness,
  actualBrightness,
  channelAction,
}: PlanLogRecord): string {
  if (origin === PlanChangeOrigin.userOperate && operation !== undefined) return describeOperation(plan, operation);
  if (plan.relayStrategy) {
    if (channelAction === undefined) return formatMessage({ id: 'plan-log-empty-description' });
    const index = plan.relayStrategy.channelIndex + 1;
    const status = formatMessage({ id: ACTIONS[channelAction] });
    if (actualBrightness === undefined) return formatMessage({ id: 'plan-log-relay-description' }, { index, status });
    const values = { index, status, brightness: actualBrightness };
    return formatMessage({ id: 'plan-log-relay-description-with-brightness' }, values);
  }
  const parts = [
    ['plan-log-target-brightness', targetBrightness],
    ['plan-log-actual-brightness', actualBrightness],
  ] as const;
  const told = parts.flatMap(([id, value]) => (value === undefined ? [] : `${formatMessage({ id })} ${value}%`));
  return told.join(', ') || formatMessage({ id: 'plan-log-empty-description' });
}

function explainFailure({ result, isPartial, offline = [] }: PlanLogRecord): string {
  const id = FAILURES[result];
  if (!id) return '';
  const prefix = formatMessage({
    id: isPartial ? 'plan-log-failure-reason-partial-prefix' : 'plan-log-failure-reason-prefix',
  });
  if (offline.length === 0) return prefix + formatMessage({ id });
  const ports = offline.map(({ port, cabinets }) =>
    formatMessage({ id: 'plan-log-error-boxOffline' }, { port, cabinets: cabinets.join(', ') }),
  );
  return prefix + ports.join('; ');
}

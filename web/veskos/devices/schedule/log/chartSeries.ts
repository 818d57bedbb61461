import { RelayChannelAction } from '../../../foundation/enums/schedule';
import { toTargetKey } from '../editor/planDraft';
import type { PlanLogRow } from './planLogRows';

export interface ChartLine {
  screenName: string;
  /** The channel of a relay, counted from 1. */
  channel?: number;
  kind: 'planned' | 'actual' | 'relay';
  /** The values at these times. A record says nothing about most lines, which then keep the value that they had. */
  values: (number | undefined)[];
}

export interface ChartData {
  /** The times in seconds, rising. */
  times: number[];
  lines: ChartLine[];
}

/** Makes the lines for the brightness of each screen, as planned and as measured. */
export function listBrightnessLines(rows: readonly PlanLogRow[]): ChartData {
  return drawLines(rows, ({ record: { targetBrightness, actualBrightness, plan } }) =>
    plan.relayStrategy
      ? []
      : [
          { kind: 'planned', value: targetBrightness },
          { kind: 'actual', value: actualBrightness },
        ],
  );
}

/** Makes the lines for the states of the channels. Each has a band of its own, from its number up. */
export function listRelayLines(rows: readonly PlanLogRow[]): ChartData {
  return drawLines(rows, ({ record: { plan, channelAction } }) => {
    if (!plan.relayStrategy || channelAction === undefined || channelAction === RelayChannelAction.keep) return [];
    const channel = plan.relayStrategy.channelIndex + 1;
    const value = channel + (channelAction === RelayChannelAction.on ? 0.7 : 0);
    return [{ channel, kind: 'relay', value }];
  });
}

type Point = Pick<ChartLine, 'channel' | 'kind'> & { value: number | undefined };

function drawLines(rows: readonly PlanLogRow[], toPoints: (row: PlanLogRow) => Point[]): ChartData {
  const moments = rows
    .map((row) => ({
      second: row.time.getTime() / 1000,
      timeMs: row.record.timeMs,
      screenName: row.screenName,
      // The part of a wall, or the relay, that it is about. Several can have one name.
      subject: `${row.screenName} ${toTargetKey(row.record.plan)}`,
      points: toPoints(row).filter(({ value }) => value !== undefined),
    }))
    .filter(({ points }) => points.length > 0)
    .sort((a, b) => a.second - b.second || a.timeMs - b.timeMs);
  const times = [...new Set(moments.map(({ second }) => second))];
  const places = new Map(times.map((second, place) => [second, place]));
  const lines = new Map<string, ChartLine>();
  for (const { second, subject, points, screenName } of moments) {
    for (const { value, ...point } of points) {
      const key = `${point.kind} ${subject}`;
      const line = lines.get(key) ?? { screenName, ...point, values: times.map(() => undefined) };
      line.values[places.get(second) ?? 0] = value;
      lines.set(key, line);
    }
  }
  return { times, lines: [...lines.values()] };
}

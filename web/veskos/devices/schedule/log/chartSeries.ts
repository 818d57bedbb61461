import { RelayChannelAction } from '../../../foundation/enums/schedule';
import type { PlanLogRow } from './planLogRows';

export interface ChartLine {
  name: string;
  kind: 'planned' | 'actual' | 'relay';
  /** A record says nothing about most lines. They keep the value that they had. */
  values: (number | undefined)[];
}

export interface ChartData {
  /** In seconds, rising. */
  times: number[];
  lines: ChartLine[];
}

/** The brightness of each screen, as planned and as measured. */
export function listBrightnessLines(rows: readonly PlanLogRow[]): ChartData {
  return drawLines(rows, ({ screenName, record: { targetBrightness, actualBrightness, plan } }) =>
    plan.relayStrategy
      ? []
      : [
          { name: screenName, kind: 'planned', value: targetBrightness },
          { name: screenName, kind: 'actual', value: actualBrightness },
        ],
  );
}

/** The states of the channels. Each has a band of its own, from its number up. */
export function listRelayLines(rows: readonly PlanLogRow[]): ChartData {
  return drawLines(rows, ({ record: { plan, channelAction } }) => {
    if (!plan.relayStrategy || channelAction === undefined || channelAction === RelayChannelAction.keep) return [];
    const channel = plan.relayStrategy.channelIndex + 1;
    const value = channel + (channelAction === RelayChannelAction.on ? 0.7 : 0);
    return [{ name: String(channel), kind: 'relay', value }];
  });
}

type Point = Pick<ChartLine, 'name' | 'kind'> & { value: number | undefined };

function drawLines(rows: readonly PlanLogRow[], toPoints: (row: PlanLogRow) => Point[]): ChartData {
  const moments = rows
    .map((row) => ({
      second: row.time.getTime() / 1000,
      points: toPoints(row).filter(({ value }) => value !== undefined),
    }))
    .filter(({ points }) => points.length > 0)
    .sort((a, b) => a.second - b.second);
  const times = [...new Set(moments.map(({ second }) => second))];
  const places = new Map(times.map((second, place) => [second, place]));
  const lines = new Map<string, ChartLine>();
  for (const { second, points } of moments) {
    for (const { name, kind, value } of points) {
      const line = lines.get(`${kind} ${name}`) ?? { name, kind, values: times.map(() => undefined) };
      line.values[places.get(second) ?? 0] = value;
      lines.set(`${kind} ${name}`, line);
    }
  }
  return { times, lines: [...lines.values()] };
}

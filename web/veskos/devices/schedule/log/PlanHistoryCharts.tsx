import { useEffect, useMemo, useRef } from 'react';
import uPlot from 'uplot';
import { getThemeToken } from '../../../../kit/theme/tokens';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { formatDate } from '../calendar/calendarDates';
import { type ChartData, type ChartLine, listBrightnessLines, listRelayLines } from './chartSeries';
import type { PlanLogRow } from './planLogRows';
import 'uplot/dist/uPlot.min.css';

const MINUTE_MS = 60_000;

/** The charts of the chosen time: how bright the walls were, and which channels had power. */
export function PlanHistoryCharts({ rows, start, end }: { rows: readonly PlanLogRow[]; start: Date; end: Date }) {
  const formatMessage = useFormatMessage();
  const brightness = useMemo(() => listBrightnessLines(rows), [rows]);
  const relays = useMemo(() => listRelayLines(rows), [rows]);
  // The span is rounded to whole minutes, so that the charts are not drawn anew with every tick of the clock.
  const span = {
    startMinute: Math.floor(start.getTime() / MINUTE_MS),
    endMinute: Math.ceil(end.getTime() / MINUTE_MS),
  };
  return (
    <section className="charts" aria-label={formatMessage({ id: 'plan-history-chart-record' })}>
      <Chart
        title={formatMessage({ id: 'plan-chart-panel-brightness' })}
        data={brightness}
        {...span}
        unit="%"
        nameLine={({ kind, screenName }) =>
          formatMessage(
            { id: kind === 'planned' ? 'plan-legend-brightness' : 'plan-legend-actual-brightness' },
            { screenName },
          )
        }
      />
      <Chart
        title={formatMessage({ id: 'plan-chart-panel-relay' })}
        data={relays}
        {...span}
        nameLine={({ screenName, channel = 0 }) =>
          `${screenName} ${formatMessage({ id: 'relay-channel' }, { channelIndex: channel })}`
        }
      />
    </section>
  );
}

interface ChartProps {
  title: string;
  data: ChartData;
  startMinute: number;
  endMinute: number;
  unit?: string;
  nameLine(line: ChartLine): string;
}

const formatSecond = (second: number, format: string) => formatDate(new Date(second * 1000), format);

const CHART_HEIGHT = 200;
/** One for each line, so that its name in the legend tells it from the others. */
const COLOURS = ['#4C9BFF', '#E0A030', '#4FC07A', '#C879D8', '#5BC7D0', '#E07060', '#A0B050', '#9AA0B0'];

function Chart({ title, data, startMinute, endMinute, unit = '', nameLine }: ChartProps) {
  const formatMessage = useFormatMessage();
  const host = useRef<HTMLDivElement>(null);
  const names = data.lines.map(nameLine).join('\n');
  const timeLabel = formatMessage({ id: 'panel-time' });
  useEffect(() => {
    const element = host.current;
    if (!element || data.times.length === 0) return;
    const colours = getThemeToken(['text', 'line']);
    const labels = names.split('\n');
    const axis = {
      font: `11px ${getComputedStyle(element).fontFamily}`,
      stroke: colours.text,
      grid: { stroke: colours.line, width: 1 },
      ticks: { stroke: colours.line },
    };
    const stepped = uPlot.paths.stepped?.({ align: 1 });
    const chart = new uPlot(
      {
        width: element.clientWidth,
        height: CHART_HEIGHT,
        // The room at the right is for the last time, which may stand below the end of the axis.
        padding: [null, 48, null, null],
        // The seconds are those of a device's clock, written as UTC.
        tzDate: (second) => uPlot.tzDate(new Date(second * 1000), 'Etc/UTC'),
        axes: [
          { ...axis, space: 96, values: (_, ticks) => ticks.map((tick) => formatSecond(tick, 'MM-DD HH:mm')) },
          { ...axis, values: (_, ticks) => ticks.map((tick) => `${tick}${unit}`) },
        ],
        scales: {
          x: { range: [startMinute * 60, endMinute * 60] },
          y: unit ? { range: [0, 100] } : { range: (_, min, max) => [Math.floor(min) - 0.3, Math.ceil(max)] },
        },
        series: [
          { label: timeLabel, value: (_, second) => (second ? formatSecond(second, 'YYYY-MM-DD HH:mm:ss') : '–') },
          ...data.lines.map(({ kind }, index) => ({
            label: labels[index],
            stroke: COLOURS[index % COLOURS.length],
            // What was planned shows as a band behind what was measured.
            width: kind === 'planned' ? 7 : 2,
            alpha: kind === 'planned' ? 0.4 : 1,
            paths: stepped,
            spanGaps: true,
            points: { show: true, size: 5 },
          })),
        ],
      },
      [data.times, ...data.lines.map(({ values }) => values)],
      element,
    );
    const watcher = new ResizeObserver(() => chart.setSize({ width: element.clientWidth, height: CHART_HEIGHT }));
    watcher.observe(element);
    return () => {
      watcher.disconnect();
      chart.destroy();
    };
  }, [data, names, timeLabel, unit, startMinute, endMinute]);
  return (
    <section aria-label={title}>
      <h2>{title}</h2>
      {data.times.length > 0 ? (
        <div ref={host} />
      ) : (
        <p className="quiet">{formatMessage({ id: 'plan-log-empty-description' })}</p>
      )}
    </section>
  );
}

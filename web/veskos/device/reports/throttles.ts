import type { DeviceReport } from '../../../common/frames/index';
import { isRecord } from '../../../common/isRecord';
import { DeviceReportTag } from '../../foundation/enums/reportTags';

type Send = (report: DeviceReport) => void;

export interface ThrottleOptions {
  throttleInterval: number;
  /** A field of the body. Reports that differ in it do not hold each other back, and one without it is never held. */
  mergeKey?: string;
}

/** Progress that comes faster than anyone can read. Every other report goes straight through. */
export const THROTTLED_TAGS: Readonly<Partial<Record<number, ThrottleOptions>>> = {
  [DeviceReportTag.tag050631]: { throttleInterval: 500 },
  [DeviceReportTag.tag050632]: { throttleInterval: 500 },
  [DeviceReportTag.tag050633]: { throttleInterval: 500 },
  [DeviceReportTag.tag050634]: { throttleInterval: 500 },
  [DeviceReportTag.projectImportProgressTag]: { throttleInterval: 500 },
  [DeviceReportTag.tag09010A]: { throttleInterval: 500, mergeKey: 'pictureId' },
  [DeviceReportTag.tag09010C]: { throttleInterval: 1000, mergeKey: 'pictureId' },
  [DeviceReportTag.tag30032F]: { throttleInterval: 100 },
};

/**
 * Lets one report an interval through for each device and key: the first at once, and the newest of the others when
 * the interval is over. It reads no clock, which the console can set back.
 */
export class ThrottleReportStrategy {
  private readonly slots = new Map<string, { timer: ReturnType<typeof setTimeout>; held?: DeviceReport }>();

  constructor(
    private readonly send: Send,
    private readonly options: ThrottleOptions,
  ) {}

  report(report: DeviceReport): void {
    const key = this.keyOf(report);
    const slot = key === undefined ? undefined : this.slots.get(key);
    if (slot) slot.held = report;
    else if (key === undefined) this.send(report);
    else this.sendAndWait(key, report);
  }

  /** Drops what is held. The next report goes at once. */
  clearPendingData(): void {
    for (const { timer } of this.slots.values()) clearTimeout(timer);
    this.slots.clear();
  }

  private keyOf({ header, data }: DeviceReport): string | undefined {
    const { mergeKey } = this.options;
    if (!mergeKey) return header.sn ?? '';
    const value = isRecord(data) ? data[mergeKey] : undefined;
    return value === undefined || value === null ? undefined : `${header.sn} ${value}`;
  }

  private sendAndWait(key: string, report: DeviceReport): void {
    const timer = setTimeout(() => {
      const held = this.slots.get(key)?.held;
      this.slots.delete(key);
      if (held) this.sendAndWait(key, held);
    }, this.options.throttleInterval);
    this.slots.set(key, { timer });
    this.send(report);
  }
}

/** Passes every report on, through the throttle of its tag if that has one. */
export function createDeviceReportDispatcher(send: Send) {
  const strategies = new Map<number, ThrottleReportStrategy>();
  for (const [tag, options] of Object.entries(THROTTLED_TAGS)) {
    if (options) strategies.set(Number(tag), new ThrottleReportStrategy(send, options));
  }
  return {
    report(report: DeviceReport): void {
      const strategy = strategies.get(report.tag);
      if (strategy) strategy.report(report);
      else send(report);
    },
    clearPendingData(): void {
      for (const strategy of strategies.values()) strategy.clearPendingData();
    },
  };
}

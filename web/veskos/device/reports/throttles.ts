import type { DeviceReport } from '../../../common/frames/index';
import { isRecord } from '../../../common/isRecord';
import { DeviceReportTag } from '../../foundation/enums/reportTags';

type Send = (report: DeviceReport) => void;

export interface ThrottleOptions {
  throttleInterval: number;
  /**
   * A field of the report's body, such as the id of a picture. Reports that differ in this field are throttled
   * separately, and a report without the field is never held back.
   */
  mergeKey?: string;
}

/**
 * The reports that are throttled, because they tell of progress faster than anyone can read. Every other report is
 * passed on at once.
 */
export const THROTTLED_TAGS: Readonly<Partial<Record<number, ThrottleOptions>>> = {
  [DeviceReportTag.upgradeProgressTag]: { throttleInterval: 500 },
  [DeviceReportTag.layerModeSwitchTag]: { throttleInterval: 500 },
  [DeviceReportTag.factoryResetProgressTag]: { throttleInterval: 500 },
  [DeviceReportTag.logExportProgressTag]: { throttleInterval: 500 },
  [DeviceReportTag.projectImportProgressTag]: { throttleInterval: 500 },
  [DeviceReportTag.pictureProgressTag]: { throttleInterval: 500, mergeKey: 'pictureId' },
  [DeviceReportTag.snapshotProgressTag]: { throttleInterval: 1000, mergeKey: 'pictureId' },
  [DeviceReportTag.timecodeTag]: { throttleInterval: 100 },
};

/**
 * Passes on one report per interval for each device and each value of the merge key: the first one at once, and the
 * newest of the others when the interval is over. Timers measure the interval, because the console can set the clock
 * back.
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

  /** Drops the reports that are held back. The next report is passed on at once. */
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

import { isOwnReport } from '../../device/reports/reportBus';
import { DeviceBusinessState } from '../../foundation/enums/device';
import type { PageReport } from '../../foundation/types/pageReport';
import type { LayerTravel } from '../switching/transitions';
import { tracePresetPerf } from '../tracePresetPerf';

export interface DeviceProgress {
  /** Whether the device has reported something of this load. */
  hasBegun: boolean;
  /** Whether the device has reported its layers after the load. */
  hasLayers: boolean;
  /** Whether the new look comes in by a take that the device has not begun yet. */
  awaitsTake: boolean;
  /** Why the device is no longer waited for. */
  end?: 'idle' | 'refused' | 'unreachable';
}

/** One load of this page, from its request until each of its devices is free again. */
export class SceneLoadIntent {
  readonly startedAt = Date.now();
  readonly devices = new Map<string, DeviceProgress>();
  isAborted = false;
  /** How long the new look takes to come in on air. */
  fadeMs = 0;
  /** The ways of the layers that go on air by key frames. */
  travels: readonly LayerTravel[] = [];

  private readonly waiters = new Set<() => void>();

  constructor(
    readonly seq: number,
    snList: readonly string[],
    /** The screens that were chosen when it began. */
    readonly choice: readonly string[],
  ) {
    for (const sn of snList) this.devices.set(sn, { hasBegun: false, hasLayers: false, awaitsTake: false });
  }

  list(holds: (progress: DeviceProgress) => unknown): string[] {
    return [...this.devices].flatMap(([sn, progress]) => (holds(progress) ? sn : []));
  }

  /** Whether a report answers this load. Neither an older load nor that of another console can move this one on. */
  owns(header: PageReport['protocolHeader']): boolean {
    return isOwnReport(header) && header?.seq === this.seq && this.devices.has(header.sn ?? '');
  }

  observeReport(sn: string, { hasLayers }: Pick<DeviceProgress, 'hasLayers'>): void {
    const progress = this.devices.get(sn);
    if (progress) Object.assign(progress, { hasBegun: true, hasLayers: progress.hasLayers || hasLayers });
  }

  /** Has these devices waited for until their take is over. */
  awaitTakes(snList: readonly string[]): void {
    for (const [sn, progress] of this.devices) progress.awaitsTake = snList.includes(sn);
  }

  noteTake(sn: string): void {
    const progress = this.devices.get(sn);
    if (progress) progress.awaitsTake = false;
  }

  /**
   * Notes what a device says of its state. A notice that answers no request ends the load only on a device that has
   * begun it. Between reading the preset and its take, a device may be free for a moment, which ends nothing.
   */
  observeLocalDeviceStatus(header: NonNullable<PageReport['protocolHeader']>, status: DeviceBusinessState): void {
    const { sn = '', seq = 0 } = header;
    const isOwn = this.owns(header);
    if (isOwn) this.observeReport(sn, { hasLayers: false });
    if ((isOwn || seq <= 0) && status === DeviceBusinessState.isTake) this.noteTake(sn);
    const progress = this.devices.get(sn);
    const counts = (isOwn || (seq <= 0 && progress?.hasBegun)) && !progress?.awaitsTake;
    if (counts && status === DeviceBusinessState.businessFree) this.endOn([sn], 'idle');
  }

  endOn(snList: readonly string[], end: DeviceProgress['end']): void {
    for (const [sn, progress] of this.devices) if (snList.includes(sn)) progress.end ??= end;
    this.wake();
  }

  abort(): void {
    this.isAborted = true;
    this.wake();
  }

  /** Whether no device is waited for any more. */
  get isCollected(): boolean {
    return this.isAborted || this.list(({ end }) => !end).length === 0;
  }

  /** Waits for the work. Gives nothing when the devices are through before it is. */
  untilCollected<Result>(work: Promise<Result>): Promise<Result | undefined> {
    return this.race(work, () => this.isCollected);
  }

  untilAborted<Result>(work: Promise<Result>): Promise<Result | undefined> {
    return this.race(work, () => this.isAborted);
  }

  trace(name: string): void {
    tracePresetPerf(`scheduler-${name}`, this);
  }

  private race<Result>(work: Promise<Result>, isOver: () => boolean): Promise<Result | undefined> {
    const over = new Promise<undefined>((resolve) => this.waiters.add(() => isOver() && resolve(undefined)));
    this.wake();
    return Promise.race([work, over]);
  }

  private wake(): void {
    for (const waiter of this.waiters) waiter();
  }
}

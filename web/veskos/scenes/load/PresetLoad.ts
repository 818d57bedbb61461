import { toast } from '../../../kit/toast/toast';
import { deviceManager } from '../../device/core/DeviceManager';
import { isOwnReport } from '../../device/reports/reportBus';
import { holdLoadedUntil } from '../../device/reread/drawnAhead';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { trackBusiness } from '../../foundation/logging/businessTracker';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { PageReport } from '../../foundation/types/pageReport';
import { useEditorStore } from '../../layers/layerEditorStore';
import { listTurns, publishHolds, Turn } from '../switching/Turn';
import { tracePresetPerf } from '../tracePresetPerf';

/** The longest time for which a load holds cut and take, whatever its devices say. */
export const PGM_OCCUPANCY_TIMEOUT_MS = 35_000;

/** Which preset is loaded, and where. */
export interface WantedPreset {
  serial: number;
  region: RegionFlag;
  guids: readonly string[];
  /** Whether the layers that the preset does not hold stay. */
  isRelative: boolean;
}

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

/** The loads of this page that are not over. One runs, and the others wait for it. */
export const listLoads = () => listTurns().filter((turn) => turn instanceof PresetLoad);

export const isLoadingToAir = () => listLoads().some(({ wanted }) => wanted.region === RegionFlag.PGM);

/** One load of this page, from its press until each of its devices is free again. */
export class PresetLoad extends Turn {
  /** The devices that load. There are none before the load has begun. */
  readonly devices = new Map<string, DeviceProgress>();
  startedAt = Date.now();
  /** The settings at its press. Later ones are meant for what is pressed after it. */
  readonly settings = useEditorStore.getState();
  isAborted = false;
  /** Whether the page has the new layers. Until then, the ids that it shows may name others on the devices. */
  private hasNewLayers = false;

  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly waiters = new Set<() => void>();

  constructor(readonly wanted: WantedPreset) {
    // A preview that comes later surprises nobody, as when the operator leafs through the presets.
    super(ScreenLoadingType.load, true, wanted.region === RegionFlag.PVW ? PGM_OCCUPANCY_TIMEOUT_MS : undefined);
  }

  /** Begins the load. `fadeMs` is the shortest time after which a device has the new look. */
  begin(snList: readonly string[], fadeMs: number): void {
    // A load reports a take as well. It shares the counter of the takes, so the reports of the two cannot be mixed up.
    this.seq = tagSequence.next(DeviceReportTag.screenTakeTag);
    this.startedAt = Date.now();
    for (const sn of snList) this.devices.set(sn, { hasBegun: false, hasLayers: false, awaitsTake: false });
    holdLoadedUntil(snList, this.outcome, fadeMs);
    publishHolds();
    this.timer = setTimeout(() => {
      this.trace('pgm-occupancy-timeout-release');
      // Nobody can tell how it has ended, so no other load follows it by itself.
      for (const load of listLoads()) load.giveUp();
    }, PGM_OCCUPANCY_TIMEOUT_MS);
    void this.outcome.then(trackBusiness('preset load'));
  }

  override get exchanging() {
    return this.devices.size > 0 && !this.hasNewLayers ? [this.wanted.region] : [];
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
    // What is pressed next for the preview follows at once, though a device may go on with another screen.
    const isDone = this.list((one) => !one.hasLayers && !one.end).length === 0;
    if (!isDone || this.wanted.region !== RegionFlag.PVW || this.isTaken) return;
    this.noteTaken();
    // By then the stores have the list, whichever listener is called first.
    queueMicrotask(() => void this.endExchange());
  }

  /** Lets edits go on once the page has the new layers. A list that may be older than what it shows is read again first. */
  private async endExchange(): Promise<void> {
    const doubted = this.list(({ hasLayers }) => hasLayers).filter((sn) =>
      deviceManager.isReadingDue(sn, Key.layerList),
    );
    await Promise.all(doubted.map((sn) => deviceManager.reloadSections(sn, [Key.layerList])));
    this.hasNewLayers = true;
    publishHolds();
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

  /** Waits no longer. What the devices have done by then is still found out and told. */
  abort(): void {
    this.isAborted = true;
    this.wake();
  }

  /** What the devices have done by then is found out and told. A load that still waits is dropped. */
  override giveUp(): void {
    if (this.seq === 0) {
      toast.warning(formatMessage({ id: 'preset-load-fail-all' }));
      this.finish(false);
    }
    this.abort();
  }

  /** Ends a load that still waits, since a newer press stands in its place. */
  replace(): void {
    this.trace('drop-pending-task');
    this.finish(false);
  }

  override finish(isLoaded: boolean): void {
    if (this.isOver) return;
    clearTimeout(this.timer);
    if (this.seq > 0) this.trace(this.isAborted ? 'local-intent-abort' : 'local-intent-finish');
    super.finish(isLoaded);
    this.abort();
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

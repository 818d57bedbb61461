import { toast } from '../../../kit/toast/toast';
import { deviceManager } from '../../device/core/DeviceManager';
import { ON_ITS_WAY_MS } from '../../device/reread/drawnAhead';
import { REPORT_GRACE_MS } from '../../foundation/config/requestConstants';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { businessLogger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { SwitchingAction } from './actionNotes';
import { listTurns, publishHolds, Turn } from './Turn';
import { TakePictures } from './takePictures';
import type { SwitchingReport } from './tellOperator';

export type SwitchKind = ScreenLoadingType.cut | ScreenLoadingType.take;

/** The longest time for which a switch holds its screens after its request or the last start of a device. */
export const PENDING_REPORT_TIMEOUT_MS = 15_000;

/** How long the new layers may come after the report of the end, which they follow at once. */
const LIST_GRACE_MS = 300;

/** The sections that say what is on air and whether the device still switches. They are read first. */
const SHOWN = [Key.baseInfo, Key.layerList];
const FURTHER = [Key.presetList, Key.screenResources];

/** The sections of a device that a cut or take changes, and a load too. */
export const CHANGED_BY_A_SWITCH = [...SHOWN, ...FURTHER];

const BOTH_REGIONS = [RegionFlag.PVW, RegionFlag.PGM];

export const isTaking = (sn: string) => readDeviceBaseInfo(sn)?.status === DeviceBusinessState.isTake;

/** The cuts and takes that are under way, the oldest first. */
export const listSwitchRuns = () => listTurns().filter((turn) => turn instanceof SwitchRun);

/**
 * One cut or take, until the page has the new layers of all its devices. Reports end it. A device whose reports stay
 * away is read instead.
 */
export class SwitchRun extends Turn {
  readonly pictures = new TakePictures();
  /** The devices that are still waited for, with the last that each has reported. */
  readonly stages = new Map<string, 'silent' | 'started' | 'ended'>();
  /** Is called once, when the service or a device first shows that the switch is under way. */
  onUnderWay: (() => void) | undefined;
  /** The devices of which nobody knows whether they have switched. */
  readonly doubted: string[] = [];
  /** Whether a device has reported something of this switch. */
  hasBegun = false;

  private readonly timers = new Set<ReturnType<typeof setTimeout>>();
  private limit: ReturnType<typeof setTimeout> | undefined;
  private wereAllRead = true;
  /** Whether its layers stay where they are for now, and can be edited. */
  private isFading = false;

  /** Only of a switch that this page has asked for the operator hears, by its `report`. */
  constructor(
    kind: SwitchKind,
    readonly report?: SwitchingReport,
    /** The key that has asked for it. */
    readonly action?: SwitchingAction,
  ) {
    super(kind, report !== undefined);
  }

  /** Whether it is still to be done by a device. After that, the page only waits for the new layers. */
  get isRunning(): boolean {
    return this.stages.size === 0 || this.listUnanswered().length > 0;
  }

  /** Lists the devices that have yet to say that they have switched. */
  listUnanswered(): string[] {
    return [...this.stages].flatMap(([sn, stage]) => (stage === 'ended' ? [] : sn));
  }

  override get exchanging() {
    return this.stages.size > 0 && !this.isFading ? BOTH_REGIONS : [];
  }

  /**
   * Waits for the reports of these devices from now on. They exchange the layers at the end of a fade, whose length nobody
   * tells if another console has begun it.
   */
  follow(snList: readonly string[], fadeMs = 0): void {
    for (const sn of snList) this.stages.set(sn, 'silent');
    this.limitWait();
    // An edit that leaves later might reach the layers that come.
    const editableMs = fadeMs - ON_ITS_WAY_MS;
    this.isFading = editableMs > 0;
    if (this.isFading && fadeMs < Infinity) this.after(editableMs, () => this.endFade());
    publishHolds();
  }

  private endFade(): void {
    this.isFading = false;
    publishHolds();
  }

  noteUnderWay(): void {
    if (!this.isOver) this.onUnderWay?.();
    this.onUnderWay = undefined;
  }

  noteStart(sn: string): void {
    if (this.stages.get(sn) !== 'silent') return;
    this.stages.set(sn, 'started');
    // A slow device may begin late, and then fades for as long as any other.
    this.limitWait();
    this.hasBegun = true;
    this.noteUnderWay();
  }

  noteEnd(sn: string): void {
    if (!this.stages.has(sn)) return;
    this.stages.set(sn, 'ended');
    this.hasBegun = true;
    this.checkAfter(LIST_GRACE_MS, [sn]);
    if (!this.isRunning) {
      this.noteTaken();
      this.report?.end();
    }
    this.endFade();
  }

  /**
   * Ends the wait for a device whose layers the page has. The list of another console's switch is always taken in as it is.
   * That of an own one may be older than what the page shows, which then reads it at once.
   */
  noteLayerList(sn: string): void {
    if (this.stages.get(sn) !== 'ended') return;
    if (this.isOwn && deviceManager.isReadingDue(sn, Key.layerList)) void this.check(sn, [Key.layerList]);
    else this.settle([sn]);
  }

  /**
   * Reads those of the devices that are still waited for by then, again and again while they say that they take. What is on
   * air comes first: a device that cannot tell the rest, such as its resources, has switched all the same.
   */
  checkAfter(delayMs: number, snList = [...this.stages.keys()]): void {
    const readFurther = (sn: string) => deviceManager.reloadSections(sn, FURTHER);
    this.after(delayMs, () => {
      for (const sn of snList) if (this.stages.has(sn)) void this.check(sn).then(() => readFurther(sn));
    });
  }

  override finish(isConfirmed: boolean): void {
    if (this.isOver) return;
    for (const timer of this.timers) clearTimeout(timer);
    this.stages.clear();
    this.pictures.clear();
    this.report?.end();
    super.finish(isConfirmed);
  }

  override giveUp(): void {
    const isSent = this.seq > 0;
    if (isSent) {
      const reason = formatMessage({ id: 'switching-connection-lost' });
      this.report?.note('unconfirmed', { reason });
      toast.alarm(reason);
    } else this.report?.isStopped(formatMessage({ id: 'service-connection-lost' }));
    this.finish(false);
  }

  private async check(sn: string, sections = SHOWN): Promise<void> {
    const isRead = await deviceManager.reloadSections(sn, sections);
    if (!this.stages.has(sn)) return;
    const hasEnded = this.stages.get(sn) === 'ended';
    // After its report of the end, a device fades another screen.
    if (isRead && isTaking(sn) && !hasEnded) return this.checkAfter(REPORT_GRACE_MS, [sn]);
    if (!isRead || !hasEnded) this.doubted.push(sn);
    this.wereAllRead &&= isRead;
    if (!isRead && this.kind === ScreenLoadingType.cut) {
      const entries = [{ sn, screenGuids: this.guids }];
      businessLogger.warn('[CutLayerSync] layer list sync failed, treat as finished', { entries });
    }
    this.settle([sn]);
  }

  private limitWait(): void {
    clearTimeout(this.limit);
    this.limit = this.after(PENDING_REPORT_TIMEOUT_MS, () => this.timeOut());
  }

  private timeOut(): void {
    const waiting = [...this.stages.keys()];
    for (const sn of waiting) {
      const facts = { sn, guid: this.guids.join(), count: 1 };
      businessLogger.warn('[Take] pending reports timed out, reset reconcile count', facts);
      void deviceManager.reloadSections(sn, CHANGED_BY_A_SWITCH);
    }
    this.doubted.push(...this.listUnanswered());
    this.wereAllRead = false;
    this.settle(waiting);
  }

  private settle(snList: readonly string[]): void {
    for (const sn of snList) this.stages.delete(sn);
    if (this.stages.size > 0) return;
    const { kind, guids, doubted } = this;
    const tag = kind === ScreenLoadingType.cut ? '[Cut Sync]' : '[Take End]';
    businessLogger.info(`${tag} layers are in step`, { guids, doubted });
    if (doubted.length > 0) this.report?.doubt(doubted.toSorted(), this.wereAllRead);
    this.finish(doubted.length === 0);
  }

  private after(delayMs: number, work: () => unknown): ReturnType<typeof setTimeout> | undefined {
    if (this.isOver) return undefined;
    const timer = setTimeout(work, delayMs);
    this.timers.add(timer);
    return timer;
  }
}

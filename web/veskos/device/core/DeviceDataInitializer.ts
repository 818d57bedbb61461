import { type Failure, failedReply, isTokenRefusal } from '../../api/client/serviceReply';
import { setDeviceReadiness, useProjectDeviceStore } from '../../api/stores/projectDevices';
import { lasting } from '../../api/stores/terms';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { logger } from '../../foundation/logging/logger';
import { changeInBatch } from '../../foundation/stores/changeBatch';
import type { DeviceState } from '../../foundation/stores/deviceSections';
import type { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { getCachedDeviceToken, logIn } from './accessToken';
import type { DeviceManager } from './DeviceManager';
import type { DeviceLoad, LoadMode, LoadOutcome } from './loadQueue';
import { loadSlots } from './loadSlots';
import { LOADING_STEPS, type SectionLoader } from './sectionLoaders';

type Store = ReturnType<DeviceManager['beginReading']>;

const storeNothing = () => {};

/** How long a reply may wait for others, to be stored together with them. */
const LONGEST_WAIT_MS = 100;

/**
 * One loading run of one device: the login, and then a request for every dirty section. A section is one kind of the
 * device's data, such as its layers. It is dirty when it has never been read or may be out of date. In the background a
 * run ends halfway, with what a show needs, and another one reads the rest when it is the device's turn again.
 */
export class DeviceDataInitializer implements DeviceLoad {
  private readonly isSameProject = lasting();
  private isCancelled = false;
  /** Why the device cannot be used. Once this is set, the sections that are left are not requested any more. */
  private failure: Failure | undefined;
  /** Whether the device has refused a section that is not essential. That section stays dirty and is tried again. */
  private isIncomplete = false;
  /** Whether this run has left sections to a later one. */
  private hasSkipped = false;

  constructor(
    private readonly manager: DeviceManager,
    private readonly sn: string,
    public mode: LoadMode,
    private readonly isHalfway: boolean,
  ) {}

  cancel(): void {
    this.isCancelled = true;
  }

  async run(): Promise<LoadOutcome> {
    if (!this.manager.canLoad(this.sn)) return 'refused';
    if (!getCachedDeviceToken(this.sn)) {
      const refusal = await this.logIn();
      if (refusal) return refusal;
    }

    for (const step of LOADING_STEPS) {
      if (this.mode === 'foreground')
        await Promise.all(step.map(async (loader) => this.storeTogether([await this.load(loader)])));
      else await this.loadInTurn(step);
    }

    if (!this.isCurrent()) return 'refused';
    if (this.failure) {
      setDeviceReadiness(this.sn, { stage: 'failed', failure: this.failure });
      return 'failed';
    }
    if (this.hasSkipped) return 'halfway';
    setDeviceReadiness(this.sn, { stage: 'ready' });
    return this.isIncomplete ? 'incomplete' : 'ready';
  }

  /**
   * Logs in. Gives nothing on success, or else the outcome with which the run ends. A refused account is not tried
   * again without the operator, because a device may lock an account after several failures.
   */
  private async logIn(): Promise<LoadOutcome | undefined> {
    const device = readDeviceBaseInfo(this.sn);
    if (!device || this.stage === 'needsLogin') return 'refused';
    this.showProgress();
    const outcome = await this.inSlot(() => logIn(device));
    if (!this.isCurrent()) return 'refused';
    if (typeof outcome === 'string') return undefined;
    const isAccountRefused = outcome.code !== ReplyCode.failure && outcome.code !== ReplyCode.busy;
    setDeviceReadiness(this.sn, isAccountRefused ? { stage: 'needsLogin' } : { stage: 'failed', failure: outcome });
    return isAccountRefused ? 'refused' : 'failed';
  }

  /**
   * Loads one section after another. What comes soon after each other is stored together, since the page draws anew each
   * time, and the next replies would wait for that.
   */
  private async loadInTurn(step: readonly SectionLoader[]): Promise<void> {
    const read: (() => void)[] = [];
    const storeAll = () => this.storeTogether(read.splice(0));
    const timer = setInterval(storeAll, LONGEST_WAIT_MS);
    try {
      for (const loader of step) read.push(await this.load(loader));
    } finally {
      clearInterval(timer);
      storeAll();
    }
  }

  private storeTogether(read: readonly (() => void)[]): void {
    changeInBatch(() => {
      for (const store of read) store();
      this.showProgress();
    });
  }

  /** Requests the sections of a loader. Gives the function that stores them, which has to be called in any case. */
  private async load(loader: SectionLoader): Promise<() => void> {
    if (!this.isDue(loader)) return storeNothing;
    if (this.mode === 'background' && !this.isHalfway && !loader.isEssential && !loader.isForShow) {
      this.hasSkipped = true;
      return storeNothing;
    }
    return this.inSlot(async () => (this.failure || !this.isCurrent() ? storeNothing : this.request(loader)));
  }

  private async request(loader: SectionLoader): Promise<() => void> {
    const { manager, sn } = this;
    const [key] = loader.sections;
    const device = readDeviceBaseInfo(sn);
    if (!device || loader.isOffered?.(device) === false) {
      manager.markDeviceDataClean(sn, key);
      return storeNothing;
    }

    const store = manager.beginLoading(sn, loader.sections);
    try {
      const result = await loader.read(device);
      if (!('code' in result)) return () => this.store(loader, store, result);
      this.giveUp(loader, result);
    } catch (error) {
      this.giveUp(loader, this.toFailure(key, error));
    }
    return storeNothing;
  }

  private store(loader: SectionLoader, store: Store, result: DeviceState): void {
    const [key] = loader.sections;
    if (!this.isCurrent()) {
      this.giveUp(loader);
      return;
    }
    try {
      store(result);
      this.manager.updateDeviceStoreByDataLoadList(this.sn, key);
    } catch (error) {
      this.giveUp(loader, this.toFailure(key, error));
    }
  }

  private toFailure(section: DeviceStoreKey, error: unknown): Failure {
    logger.error('[DeviceManager] a reply could not be read', { sn: this.sn, section }, error);
    return { ...failedReply('unreadable reply'), code: ReplyCode.badParameter };
  }

  /** Leaves the section dirty. A failure may also end the whole load. */
  private giveUp({ sections: [section], isEssential }: SectionLoader, failure?: Failure): void {
    const { manager, sn } = this;
    if (manager.canLoad(sn)) manager.markDeviceDataDirty(sn, [section]);
    if (!failure || !this.isCurrent()) return;

    logger.warn('[DeviceManager] a section was not loaded', { sn, section, failure });
    // The load of a silent device ends here, because each further request would only hold a connection until its
    // time-out.
    if (isEssential || failure.isUnanswered || isTokenRefusal(failure)) this.failure ??= failure;
    else this.isIncomplete = true;
  }

  /**
   * Whether the section still has to be read. A device joins the project with every section dirty, so this includes
   * sections that were never read.
   */
  private isDue({ sections: [key] }: SectionLoader): boolean {
    return this.manager.isDeviceDataDirty(this.sn, key);
  }

  private inSlot<Result>(work: () => Promise<Result>): Promise<Result> {
    return loadSlots.use(work, this.mode === 'foreground');
  }

  /**
   * Shows how far the first load of a device has come. A device that is ready reads single sections again without
   * showing progress, and a device that has failed shows the reason until a load succeeds.
   */
  private showProgress(): void {
    if (!this.isCurrent() || this.failure || this.stage === 'ready' || this.stage === 'failed') return;
    const all = LOADING_STEPS.flat();
    const read = all.filter((loader) => !this.isDue(loader));
    setDeviceReadiness(this.sn, { stage: 'loading', percent: Math.round((read.length / all.length) * 100) });
  }

  private get stage() {
    return useProjectDeviceStore.getState().readiness[this.sn]?.stage;
  }

  private isCurrent(): boolean {
    return !this.isCancelled && this.isSameProject();
  }
}

import { isEqual } from '../../../common/isEqual';
import { rateLimit } from '../../../common/rateLimit';
import { OnOff } from '../../foundation/enums/screen';
import type { DataChangePayload } from '../../foundation/types/businessSnapshot';
import { isAccepted } from '../../worker/httpClient';
import { runLogged } from '../../worker/workerLog';
import type { DataChangeManager } from '../DataChangeManager';
import type { DataChangeOptions } from '../dataChangeCommands';
import { assignKeys } from '../keyBindings/assignKeys';
import { EMPTY_BUSINESS_SNAPSHOT } from '../payload/emptySnapshot';
import { markBackgroundPicture, sortPanelLayers } from '../payload/layerRecords';
import { isBlockedRoute } from './blockedRoutes';
import { buildSnapshot } from './buildSnapshot';

export const DATA_CHANGE_INTERVAL_MS = 300;

/** For so long a newer state waits for the answer to an older one. The lights of a running show cannot wait longer. */
export const ANSWER_PATIENCE_MS = 2000;

/** For so long after the desk has got a new state, keys may still arrive that were pressed before. */
const KEY_DELAY_MS = 300;

/** A browser has six connections to a host, and a key such as FREEZE has to find one free. */
const REQUEST_LIMIT = 2;

interface SentRequest {
  patienceEndsMs: number;
}

/**
 * Sends the snapshot at most once an interval, and only when the desk does not have it. A newer state waits for the
 * answer to an older one, but not for ever. No request is given up, since the service may carry it out all the same: if
 * the older one ends after the newer, the desk gets the newest state once more.
 */
export class SnapshotSender {
  private readonly throttled = rateLimit(() => this.run(), DATA_CHANGE_INTERVAL_MS, { leading: false });
  /** What the desk has, or will have when the request under way is through. */
  private sent: { body: DataChangePayload; habitKey: string } | undefined;
  /** The parts from which the last body was built. While they are the same, it need not be built again. */
  private madeOf: unknown;
  /** The requests without an answer, the oldest first. */
  private underWay: readonly SentRequest[] = [];
  private newest: SentRequest | undefined;
  private saveLitAtMs: number | undefined;
  private isOverdue = false;
  private isDarkening = false;
  private isMiniDue = false;
  private showsClosedProject = false;
  private isStopped = false;

  constructor(private readonly manager: DataChangeManager) {}

  request({ isMiniHandle = false, shownBy }: DataChangeOptions = {}): void {
    // The small console that made the change need not be told of it. Where more is due, it gets everything, with its
    // own change.
    if (shownBy && !this.isMiniDue) this.manager.orlanminiHandler.noteShown(shownBy, buildSnapshot(this.manager));
    this.isMiniDue ||= isMiniHandle;
    if (!this.isStopped) this.throttled();
  }

  /** Forgets what the desk was sent, so that the next snapshot goes out even if it equals the last one. */
  forget(): void {
    this.sent = undefined;
    this.madeOf = undefined;
  }

  /**
   * Whether the keys of the desk have been in save mode for so long that none of them was pressed before. Until then the
   * desk sends a preset key as one that loads, though the operator means the preset to save over.
   */
  hasShownSave(): boolean {
    return this.saveLitAtMs !== undefined && performance.now() - this.saveLitAtMs >= KEY_DELAY_MS;
  }

  /**
   * Sends the empty snapshot without waiting for the interval, and in place of the one that was due. The next request
   * lights the function keys again.
   */
  darkenDesk(): void {
    this.request();
    this.isDarkening = true;
    this.throttled.flush();
    this.isDarkening = false;
  }

  /** Replaces what the desk shows of a project that was closed, without waiting for the next one. */
  replaceClosedProject(): void {
    this.showsClosedProject = true;
    this.request();
  }

  stop(): void {
    this.isStopped = true;
    this.throttled.cancel();
  }

  private run(): void {
    runLogged(this.manager.appLogger, 'data-change', () => this.sendWhatIsDue());
  }

  private async sendWhatIsDue(): Promise<void> {
    const { model, state, orlanminiHandler } = this.manager;
    const isBlocked = isBlockedRoute(state.pathName);
    if (state.isLoading && !isBlocked && !this.showsClosedProject) return;
    if (this.isMiniDue && !isBlocked && orlanminiHandler.checkMiniHandleCondition()) this.tellSmallConsoles();
    this.isMiniDue = false;

    // Without a desk there is nobody to send to, and one that comes later knows nothing.
    if (!model.getIsControlRuntime() && !model.getIsVirtualConsoleReady()) return this.forget();
    if (this.mustWait()) {
      this.isOverdue = true;
      return;
    }

    const body = this.buildNewBody(isBlocked);
    const habit = model.getActiveHabitConfig();
    const next = body && { body, habitKey: `${habit?.id ?? ''}:${habit?.defaultHabit ?? ''}` };
    if (!next || isEqual(next, this.sent)) return;
    this.sent = next;
    this.showsClosedProject = false;
    await this.put(next.body);
  }

  private tellSmallConsoles(): void {
    const { state, appLogger, orlanminiHandler } = this.manager;
    const counts = [...state.layers].map(([sn, { length }]) => `${sn} ${length}`).join(', ');
    appLogger('info', `dataChange下发全量按键业务状态mini图层：${counts}, isMiniHandle true`);
    orlanminiHandler.dispatchOrlanMiniDataChange(buildSnapshot(this.manager));
  }

  /** Builds the next body. Gives nothing when all is as it was the last time. */
  private buildNewBody(isBlocked: boolean): DataChangePayload | undefined {
    const { model, state, appLogger } = this.manager;
    const snapshot = buildSnapshot(this.manager);
    const ingredients = () => [
      ...[snapshot, isBlocked, model.getActiveHabitConfig()],
      ...[state.temporaryBindingData, state.awaitedLayers, state.loadingSnList],
    ];
    if (isEqual(ingredients(), this.madeOf)) return undefined;

    appLogger('info', `dataChange下发全量按键业务状态：${summarize(snapshot)}`);
    const body = isBlocked
      ? { ...EMPTY_BUSINESS_SNAPSHOT, funcs: this.isDarkening ? [] : snapshot.funcs }
      : toBody(assignKeys(this.manager, snapshot));
    if (isBlocked) appLogger('info', `dataChange下发全量按键业务状态panelArray：${summarize(body)}`);
    this.madeOf = this.isDarkening ? undefined : ingredients();
    return body;
  }

  private mustWait(): boolean {
    const last = this.underWay.at(-1);
    return last !== undefined && (performance.now() < last.patienceEndsMs || this.underWay.length === REQUEST_LIMIT);
  }

  /** After a failure nobody knows what the desk has. There is no retry: the next occasion sends everything. */
  private async put(body: DataChangePayload): Promise<void> {
    this.manager.appLogger('info', `dataChange下发数据：${summarize(body)}`);
    const own: SentRequest = { patienceEndsMs: performance.now() + ANSWER_PATIENCE_MS };
    const isSaving = this.manager.state.saveEnable === OnOff.on;
    this.underWay = [...this.underWay, own];
    this.newest = own;
    this.isOverdue = false;
    const timer = setTimeout(() => this.sendOverdue(), ANSWER_PATIENCE_MS);
    const answer = this.manager.webFetch.fetch('PUT vexhub/video-station/data-change', { body });
    const isDelivered = await answer.then(isAccepted, () => false);
    clearTimeout(timer);
    this.underWay = this.underWay.filter((request) => request !== own);
    if (own === this.newest) {
      if (!isDelivered) this.forget();
      this.saveLitAtMs = isDelivered && isSaving ? (this.saveLitAtMs ?? performance.now()) : undefined;
    } else if (this.newest && !this.underWay.includes(this.newest)) {
      this.forget();
      this.isOverdue = true;
    }
    this.sendOverdue();
  }

  private sendOverdue(): void {
    if (this.isOverdue) this.request();
    this.isOverdue = false;
  }
}

const toBody = (snapshot: DataChangePayload): DataChangePayload => ({
  ...snapshot,
  screens: snapshot.screens.map(({ deviceSn: _, ...screen }) => screen),
  layers: sortPanelLayers(snapshot.layers).map(markBackgroundPicture),
  presets: snapshot.presets.map(({ deviceSn: _, ...preset }) => preset),
});

const summarize = ({ screens, layers, inputs, presets, funcs }: DataChangePayload) =>
  Object.entries({ screens, layers, inputs, presets, funcs })
    .map(([name, { length }]) => `${name} ${length}`)
    .join(', ');

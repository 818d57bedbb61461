import { isEqual } from '../../../common/isEqual';
import { rateLimit } from '../../../common/rateLimit';
import { isTaken } from '../../api/changes/confirmChange';
import { isOutsideShow } from '../../foundation/config/routes';
import { OnOff } from '../../foundation/enums/screen';
import type { DataChangePayload } from '../../foundation/types/businessSnapshot';
import type { DeviceStatus } from '../../worker/protocol';
import { runLogged } from '../../worker/workerLog';
import type { DataChangeManager } from '../DataChangeManager';
import { assignKeys } from '../keyBindings/assignKeys';
import { EMPTY_BUSINESS_SNAPSHOT } from '../payload/emptySnapshot';
import { markBackgroundPicture, sortPanelLayers } from '../payload/layerRecords';
import { buildSnapshot, listPresets, readScreens } from './buildSnapshot';
import { StateRequests } from './StateRequests';

/** Within this time, changes go to the desk together. Until then its keys still show and mean what was before. */
export const DATA_CHANGE_INTERVAL_MS = 100;

/** Sends the snapshot at most once an interval, and only when the desk does not have it. */
export class SnapshotSender {
  private readonly throttled = rateLimit(() => this.run(), DATA_CHANGE_INTERVAL_MS, { leading: false });
  /** What the desk has, or will have when the request under way is through. */
  private sent: { body: DataChangePayload; habitKey: string } | undefined;
  /** The parts from which the last body was built. While they are the same, it need not be built again. */
  private madeOf: unknown;
  readonly requests = new StateRequests({ forget: () => this.forget(), sendNewest: () => this.request() });
  private isDarkening = false;
  private isDue = false;
  private showsClosedProject = false;
  private isStopped = false;

  constructor(private readonly manager: DataChangeManager) {}

  /** Sends a change soon. A small console that has made the change itself shows it already. */
  request({ miniSn, keyAtMs }: Partial<DeviceStatus> = {}): void {
    // Where more is due, that console gets everything, with its own change.
    if (miniSn && this.isDue) this.manager.orlanminiHandler.forget(miniSn);
    else if (miniSn) this.manager.orlanminiHandler.noteShown(miniSn, keyAtMs);
    this.isDue = true;
    if (!this.isStopped) this.throttled();
  }

  /** Forgets what the desk was sent, so that the next snapshot goes out even if it equals the last one. */
  forget(): void {
    this.sent = undefined;
    this.madeOf = undefined;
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
    const { model, orlanminiHandler } = this.manager;
    const isBlocked = isOutsideShow(model.currentRoute);
    const isLoading = model.getPanelModel().isLoading && !this.showsClosedProject;
    if (isLoading && !isBlocked) return;
    this.isDue = false;
    // The keys of a small console act whatever page is open, so it has to show what they mean.
    if (!isLoading) orlanminiHandler.dispatchOrlanMiniDataChange();

    // Without a desk there is nobody to send to, and one that comes later knows nothing.
    if (!model.getIsControlRuntime() && !model.getIsVirtualConsoleReady()) {
      // Other keys than those of a desk may still be pressed.
      this.requests.noteSame(model.getOthersTimes());
      return this.forget();
    }
    if (this.requests.mustWait()) return;

    const body = this.buildNewBody(isBlocked);
    const habit = model.getActiveHabitConfig();
    const next = body && { body, habitKey: `${habit?.id ?? ''}:${habit?.defaultHabit ?? ''}` };
    if (!next || isEqual(next, this.sent)) {
      this.requests.noteSame(this.readMeaning());
      return;
    }
    this.sent = next;
    this.showsClosedProject = false;
    await this.put(next.body);
  }

  /** Builds the next body. Gives nothing when all is as it was the last time. */
  private buildNewBody(isBlocked: boolean): DataChangePayload | undefined {
    const { model, state, appLogger } = this.manager;
    const snapshot = buildSnapshot(this.manager);
    const ingredients = () => [
      ...[snapshot, isBlocked, model.getActiveHabitConfig()],
      ...[state.temporaryBindingData, state.awaitedLayers, model.getPanelModel().loadingSnList],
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

  /** Gives what the keys of the newest snapshot mean, which can change while they look the same. */
  private readMeaning() {
    const { model } = this.manager;
    const { layersNumber } = model.getPanelModel();
    const presets = listPresets(this.manager).flatMap(({ sceneInfoList }) => sceneInfoList);
    const listed = { presets, screens: readScreens(this.manager).map(({ guid }) => guid) };
    return { layersNumber, ...model.getOthersTimes(), ...listed };
  }

  private async put(body: DataChangePayload): Promise<void> {
    const { appLogger, state, webFetch } = this.manager;
    appLogger('info', `dataChange下发数据：${summarize(body)}`);
    const isSaving = state.saveEnable === OnOff.on;
    await this.requests.send({ ...this.readMeaning(), isSaving }, () =>
      isTaken(webFetch.send('PUT vexhub/video-station/data-change', { body })),
    );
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

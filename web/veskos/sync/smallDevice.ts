import { isTaken } from '../api/changes/confirmChange';
import { repeatChange } from '../api/changes/repeatChange';
import { AdditionInfoSign } from '../foundation/enums/businessSnapshot';
import { LayerCommandCode, ScreenCommandCode } from '../foundation/enums/commands';
import { DeviceOnlineState, DeviceWorkMode } from '../foundation/enums/device';
import { OnOff } from '../foundation/enums/screen';
import type { DataChangePayload } from '../foundation/types/businessSnapshot';
import type { WorkerRequestHeaders } from '../worker/httpClient';
import type { MiniBindingConfig, WorkerDevice } from '../worker/modelTypes';
import type { DataChangeManager } from './DataChangeManager';
import type { MiniPositions } from './dataChangeCommands';
import { buildMiniPayload, type MiniPayload } from './payload/miniPayload';
import { buildSnapshot, listScreenUids, readSwitchSettings } from './sending/buildSnapshot';
import { StateRequests } from './sending/StateRequests';

/**
 * For so long a key of a small console may be on its way here. What the console was told since has overwritten what the key
 * changed there.
 */
const KEY_TRAVEL_MS = 500;

/** A small console that works for this computer, on a switcher of the open project. */
interface BoundConsole {
  device: WorkerDevice & { sn: string };
  uuid: string;
  switcherSn: string;
}

/** What one small console was told. */
interface Told {
  /** What it shows, with the address under which it was told. */
  shown?: string;
  /** The number of the last request. */
  seq: number;
  readonly requests: StateRequests;
}

/**
 * Keeps the keys of the small consoles in step with the show. Each works one switcher, and gets that one's screens and
 * layers, numbered by requests of its own. What it shows already it is not told again.
 */
export class MiniDeviceHandler {
  private miniActivePositionList: MiniPositions = {};
  /** What each one was told, by serial number. */
  private readonly told = new Map<string, Told>();

  constructor(private readonly manager: DataChangeManager) {}

  /**
   * Follows a change of the small consoles' bindings. A console with another partner begins anew, because it may show what
   * somebody else has told it.
   */
  followBindings(before: ReadonlyMap<string, MiniBindingConfig>): void {
    const bindings = this.manager.model.getMiniBindingConfigMap();
    for (const [sn, told] of this.told) {
      const [old, now] = [before.get(sn), bindings.get(sn)];
      const hasMoved = old && old.switcherBinding?.deviceSn !== now?.switcherBinding?.deviceSn;
      if (!now?.pcBinding?.bindingStatus || (old && !old.pcBinding?.bindingStatus) || hasMoved) {
        Object.assign(told, { shown: undefined, seq: -1 });
      }
    }
    this.manager.startDataChange();
  }

  setMiniActivePositionList(positions: MiniPositions = {}): void {
    this.miniActivePositionList = positions;
  }

  /** Forgets what the small consoles were told, so that they are told everything the next time. */
  clearMiniDedupCache(): void {
    for (const sn of this.told.keys()) this.forget(sn);
  }

  /**
   * Tells a console everything again after its key was dropped here: it has carried out the key for itself, and shows
   * what is not so.
   */
  tellAgain(sn: string | undefined): void {
    if (!sn) return;
    this.forget(sn);
    this.manager.startDataChange();
  }

  /** Tells each small console the newest state, unless it shows that already. */
  dispatchOrlanMiniDataChange(): void {
    let snapshot: DataChangePayload | undefined;
    for (const sn of this.manager.model.getMiniBindingConfigMap().keys()) {
      const bound = this.findBound(sn);
      if (bound && bound.device.online !== DeviceOnlineState.offline) {
        snapshot ??= buildSnapshot(this.manager);
        this.sendOrlanMiniDataChange(bound, this.buildPayload(bound, snapshot));
      }
      // A console that comes back may have been restarted, and shows nothing.
      else this.forget(sn);
    }
  }

  /**
   * Notes a change that a small console has made itself, by a key that came at this moment. It is not told of it, because
   * its operator may have pressed the next key by then.
   */
  noteShown(sn: string, keyAtMs = 0): void {
    const bound = this.findBound(sn);
    const told = this.getTold(sn);
    if (!bound || !told.shown) return;
    const isUndisturbed = told.requests.hasRested(performance.now() - keyAtMs + KEY_TRAVEL_MS);
    told.shown = isUndisturbed ? toKey(bound, this.buildPayload(bound, buildSnapshot(this.manager))) : undefined;
  }

  /** Forgets what a small console shows. */
  forget(sn: string): void {
    this.getTold(sn).shown = undefined;
  }

  /** Gives the requests that tell a small console what it shows. */
  getRequests = (sn: string) => this.getTold(sn).requests;

  private getTold(sn: string): Told {
    const known = this.told.get(sn);
    if (known) return known;
    const host = { forget: () => this.forget(sn), sendNewest: () => this.manager.startDataChange() };
    const told = { seq: -1, requests: new StateRequests(host) };
    this.told.set(sn, told);
    return told;
  }

  private findBound(sn: string): BoundConsole | undefined {
    const { model } = this.manager;
    const { switcherBinding, pcBinding } = model.getMiniBindingConfigMap().get(sn) ?? {};
    const switcherSn = switcherBinding?.deviceSn;
    if (!switcherSn || !pcBinding?.bindingStatus || !model.panelModel || !model.getDeviceInfo(switcherSn))
      return undefined;
    const device = model.getOrlanminiDeviceList().find((one) => one.sn === sn);
    return device && { device: { ...device, sn }, uuid: pcBinding.uuid ?? '', switcherSn };
  }

  private buildPayload({ device, switcherSn }: BoundConsole, { screens }: DataChangePayload): MiniPayload {
    const { model, state, projectId } = this.manager;
    const canSave = model.getMiniFeatureData(device.sn)?.SaveSceneSync?.Support === OnOff.on;
    // A splicer has only its programme to load to.
    const isSplicer = model.getDeviceInfo(switcherSn)?.mode?.workMode === DeviceWorkMode.splicer;
    const { swapEnable, loadToPgm } = readSwitchSettings(this.manager);
    return buildMiniPayload(screens, {
      layers: model.getPanelModel().panelAllLayers.filter(({ deviceSn }) => deviceSn === switcherSn),
      switcherSn,
      projectId,
      keyPositions: this.miniActivePositionList[device.sn]?.activeHabitConfig.keyPositions ?? [],
      screenUids: listScreenUids(this.manager),
      swapEnable,
      loadToPgm: isSplicer ? OnOff.on : loadToPgm,
      saveEnable: canSave ? state.saveEnable : undefined,
    });
  }

  private sendOrlanMiniDataChange(bound: BoundConsole, payload: MiniPayload): void {
    const { appLogger, webFetch, model } = this.manager;
    const meaning = { layersNumber: model.getPanelModel().layersNumber, ...model.getOthersTimes() };
    const { sn, ip, port, protocol } = bound.device;
    const told = this.getTold(sn);
    const key = toKey(bound, payload);
    if (ip && told.shown === key) {
      told.requests.noteSame(meaning);
      return;
    }
    if (told.requests.mustWait()) return;
    told.shown = key;

    const headers = { ip: ip ?? '', port, protocol, Proxy: 1, seq: ++told.seq };
    const ownHeaders = { ...headers, authorization: bound.uuid };
    const text = `${JSON.stringify(payload)} ${JSON.stringify(headers)}`;
    appLogger('info', `miniDataChange下发全量按键业务状态：${text}`);
    const send = async () => {
      const options = { body: payload, headers: ownHeaders };
      const isDelivered = await isTaken(webFetch.send('PUT vexhub/video-station/data-change', options));
      if (isDelivered) await this.sendCommands(payload, headers, () => told.shown === key);
      return isDelivered;
    };
    // It saves and loads presets by itself, and deletes no screens.
    void told.requests.send({ ...meaning, isSaving: false, presets: [], screens: [] }, send);
  }

  /** Has a small console select and activate what the page has. One request at a time leaves connections for keys. */
  private async sendCommands(
    { screens = [], layers = [] }: MiniPayload,
    headers: WorkerRequestHeaders,
    isStillMeant: () => boolean,
  ): Promise<void> {
    const { appLogger, webFetch } = this.manager;
    const active = screens.find(({ activeRegion }) => activeRegion);
    const selectedUids = screens.filter(({ selected }) => selected).map(({ uid }) => uid);
    const additionInfos = [{ infoSign: AdditionInfoSign.screenSelected, content: JSON.stringify(selectedUids) }];
    const post = async (command: number, payload: Record<string, unknown>) => {
      const body = { index: 0, command, additionInfos, payload };
      const send = () => webFetch.send('POST vexhub/video-station/key/command', { body, headers });
      await repeatChange(send, { isStillMeant });
      return JSON.stringify(body);
    };
    await post(ScreenCommandCode.screenSelectActive, { uid: active?.uid, type: active?.activeRegion });
    appLogger('info', `minikeyCommand下发屏幕数据状态：${JSON.stringify(screens)} ${JSON.stringify(headers)}`);

    const layer = layers.find(({ selected }) => selected);
    if (!layer || !isStillMeant()) return;
    const text = await post(LayerCommandCode.layerselectAndActive, { id: layer.id, uid: active?.uid });
    appLogger('info', `minikeyCommand下发图层选中状态：${text} ${JSON.stringify(headers)}`);
  }
}

const toKey = ({ device, uuid }: BoundConsole, payload: MiniPayload) =>
  JSON.stringify([device.ip, device.port, uuid, payload]);

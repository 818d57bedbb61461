import { Retry } from '../device/core/Retry';
import { AdditionInfoSign } from '../foundation/enums/businessSnapshot';
import { LayerCommandCode, ScreenCommandCode } from '../foundation/enums/commands';
import { ConsoleType } from '../foundation/enums/deskConfig';
import { DeviceOnlineState, DeviceWorkMode } from '../foundation/enums/device';
import { OnOff } from '../foundation/enums/screen';
import type { DataChangePayload } from '../foundation/types/businessSnapshot';
import { isAccepted, type WorkerRequestHeaders } from '../worker/httpClient';
import type { MiniBindingConfig, WorkerDevice } from '../worker/modelTypes';
import type { DataChangeManager } from './DataChangeManager';
import type { MiniControlInfo, MiniPositions } from './dataChangeCommands';
import { buildMiniPayload, type MiniPayload } from './payload/miniPayload';
import { listScreenUids } from './sending/buildSnapshot';

/**
 * For so long a key of a small console may be on its way here. What the console was told within this time has
 * overwritten what the key changed there.
 */
const KEY_TRAVEL_MS = 500;

/** A small console that works for this computer, on a switcher of the open project. */
interface BoundConsole {
  device: WorkerDevice & { sn: string };
  uuid: string;
  switcherSn: string;
}

/**
 * Keeps the keys of the small consoles in step with the show. Each works one switcher, and gets that one's screens and
 * layers, numbered by requests of its own. What it shows already it is not told again.
 */
export class MiniDeviceHandler {
  private miniBindingConfigMap: ReadonlyMap<string, MiniBindingConfig> = new Map();
  private miniActivePositionList: MiniPositions = {};
  private orlanminiControlInfo: MiniControlInfo | undefined;
  /** The number of the last request, by serial number. */
  private readonly miniSeqBySn = new Map<string, number>();
  /** What each one shows, with the address under which it was told. */
  private readonly lastMiniDataBySn = new Map<string, string>();
  /** When the last request to each one was answered. It is infinite while one is under way. */
  private readonly answeredAtMs = new Map<string, number>();
  private readonly retry = new Retry();

  constructor(private readonly manager: DataChangeManager) {}

  /**
   * Takes the bindings of the small consoles. A console with another partner begins anew, because it may show what
   * somebody else has told it.
   */
  setMiniBindingConfigMap(bindings: Readonly<Record<string, MiniBindingConfig>> = {}): void {
    const before = this.miniBindingConfigMap;
    this.miniBindingConfigMap = new Map(Object.entries(bindings));
    for (const sn of new Set([...before.keys(), ...this.miniBindingConfigMap.keys()])) {
      const [old, now] = [before.get(sn), this.miniBindingConfigMap.get(sn)];
      const hasMoved = old && old.switcherBinding?.deviceSn !== now?.switcherBinding?.deviceSn;
      if (!now?.pcBinding?.bindingStatus || (old && !old.pcBinding?.bindingStatus) || hasMoved) this.forget(sn);
    }
    this.manager.startDataChange({ isMiniHandle: true });
  }

  setOrlanMiniControlInfo(info: MiniControlInfo): void {
    this.orlanminiControlInfo = info;
    this.manager.startDataChange({ isMiniHandle: true });
  }

  setMiniActivePositionList(positions: MiniPositions = {}): void {
    this.miniActivePositionList = positions;
  }

  /** Whether there is a small console in sight. Without one there is nothing to prepare. */
  checkMiniHandleCondition(): boolean {
    const isSetUp = this.orlanminiControlInfo?.consoleType === ConsoleType.orlanmini;
    return isSetUp || this.manager.model.getOrlanminiDeviceList().length > 0;
  }

  /** Forgets what the small consoles were told, so that they are told everything the next time. */
  clearMiniDedupCache(): void {
    this.lastMiniDataBySn.clear();
  }

  /**
   * Tells a console everything again after its key was dropped here: it has carried out the key for itself, and shows
   * what is not so.
   */
  tellAgain(sn: string | undefined): void {
    if (sn && this.lastMiniDataBySn.delete(sn)) this.manager.startDataChange({ isMiniHandle: true });
  }

  dispatchOrlanMiniDataChange(snapshot: DataChangePayload): void {
    for (const sn of this.miniBindingConfigMap.keys()) {
      const bound = this.findBound(sn);
      // A console that comes back may have been restarted, and shows nothing.
      if (bound?.device.online === DeviceOnlineState.offline) this.lastMiniDataBySn.delete(sn);
      else if (bound) this.sendOrlanMiniDataChange(bound, this.buildPayload(bound, snapshot));
    }
  }

  /**
   * Notes a change that a small console has made itself. It is not told of it, because its operator may have pressed
   * the next key by then.
   */
  noteShown(sn: string, snapshot: DataChangePayload): void {
    const bound = this.findBound(sn);
    if (!bound || !this.lastMiniDataBySn.has(sn)) return;
    const wasToldMeanwhile = performance.now() - (this.answeredAtMs.get(sn) ?? 0) < KEY_TRAVEL_MS;
    if (wasToldMeanwhile) this.lastMiniDataBySn.delete(sn);
    else this.lastMiniDataBySn.set(sn, toKey(bound, this.buildPayload(bound, snapshot)));
  }

  private forget(sn: string): void {
    this.miniSeqBySn.delete(sn);
    this.lastMiniDataBySn.delete(sn);
  }

  private findBound(sn: string): BoundConsole | undefined {
    const { model, state } = this.manager;
    const { switcherBinding, pcBinding } = this.miniBindingConfigMap.get(sn) ?? {};
    const switcherSn = switcherBinding?.deviceSn;
    if (!switcherSn || !pcBinding?.bindingStatus || !state.projectSnList.includes(switcherSn)) return undefined;
    const device = model.getOrlanminiDeviceList().find((one) => one.sn === sn);
    return device && { device: { ...device, sn }, uuid: pcBinding.uuid ?? '', switcherSn };
  }

  private buildPayload({ device, switcherSn }: BoundConsole, { screens }: DataChangePayload): MiniPayload {
    const { model, state, projectId } = this.manager;
    const canSave = model.getMiniFeatureData(device.sn)?.SaveSceneSync?.Support === OnOff.on;
    // A splicer has only its programme to load to.
    const isSplicer = model.getDeviceInfo(switcherSn)?.mode?.workMode === DeviceWorkMode.splicer;
    return buildMiniPayload(screens, {
      layers: state.layers.get(switcherSn) ?? [],
      switcherSn,
      projectId,
      keyPositions: this.miniActivePositionList[device.sn]?.activeHabitConfig.keyPositions ?? [],
      screenUids: listScreenUids(this.manager),
      swapEnable: state.swapEnable,
      loadToPgm: isSplicer ? OnOff.on : state.loadToPgm,
      saveEnable: canSave ? state.saveEnable : undefined,
    });
  }

  private sendOrlanMiniDataChange(bound: BoundConsole, payload: MiniPayload): void {
    const { appLogger, webFetch } = this.manager;
    const { sn, ip, port, protocol } = bound.device;
    const key = toKey(bound, payload);
    if (ip && this.lastMiniDataBySn.get(sn) === key) return;
    this.lastMiniDataBySn.set(sn, key);
    const seq = (this.miniSeqBySn.get(sn) ?? -1) + 1;
    this.miniSeqBySn.set(sn, seq);

    const headers = { ip: ip ?? '', port, protocol, Proxy: 1, seq };
    const ownHeaders = { ...headers, authorization: bound.uuid };
    this.answeredAtMs.set(sn, Number.POSITIVE_INFINITY);
    void webFetch
      .fetch('PUT vexhub/video-station/data-change', { body: payload, headers: ownHeaders })
      .then(isAccepted, () => false)
      .then((isDelivered) => {
        if (this.miniSeqBySn.get(sn) === seq) this.answeredAtMs.set(sn, performance.now());
        if (isDelivered) return this.retry.succeed();
        if (this.lastMiniDataBySn.get(sn) !== key) return;
        // After a failure nobody knows what the console shows, and the show may not change again for hours.
        this.lastMiniDataBySn.delete(sn);
        this.retry.later(() => this.manager.startDataChange({ isMiniHandle: true }));
      });
    const text = `${JSON.stringify(payload)} ${JSON.stringify(headers)}`;
    appLogger('info', `miniDataChange下发全量按键业务状态：${text}`);
    this.sendCommand(payload, headers);
  }

  /** Has a small console select and activate what the page has. */
  private sendCommand({ screens = [], layers = [] }: MiniPayload, headers: WorkerRequestHeaders): void {
    const { appLogger } = this.manager;
    const active = screens.find(({ activeRegion }) => activeRegion);
    const selectedUids = screens.filter(({ selected }) => selected).map(({ uid }) => uid);
    const additionInfos = [{ infoSign: AdditionInfoSign.screenSelected, content: JSON.stringify(selectedUids) }];
    const post = (command: number, payload: Record<string, unknown>) => {
      const body = { index: 0, command, additionInfos, payload };
      this.manager.webFetch.fetch('POST vexhub/video-station/key/command', { body, headers }).catch(() => {});
      return JSON.stringify(body);
    };
    post(ScreenCommandCode.screenSelectActive, { uid: active?.uid, type: active?.activeRegion });
    appLogger('info', `minikeyCommand下发屏幕数据状态：${JSON.stringify(screens)} ${JSON.stringify(headers)}`);

    const layer = layers.find(({ selected }) => selected);
    if (!layer) return;
    const text = post(LayerCommandCode.layerselectAndActive, { id: layer.id, uid: active?.uid });
    appLogger('info', `minikeyCommand下发图层选中状态：${text} ${JSON.stringify(headers)}`);
  }
}

const toKey = ({ device, uuid }: BoundConsole, payload: MiniPayload) =>
  JSON.stringify([device.ip, device.port, uuid, payload]);

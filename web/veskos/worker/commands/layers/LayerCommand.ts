import { type Failure, failedReply, isSuccess, type ServiceReply } from '../../../api/client/serviceReply';
import type { Body, Data, EndpointName } from '../../../api/contract/index';
import { isBlockingScreens } from '../../../api/stores/tasks/busyStates';
import { isLayerStillSupported } from '../../../device/capabilities/layerFeatures';
import { filterTasksByCommand } from '../../../device/layerRules/filterTasksByCommand';
import { isLayerCommandAllowed, isSelectedLayersCommandAllowed } from '../../../device/layerRules/programmeGuard';
import { FIRST_LAYER_CREATE_OFFSET, type LayerCreateOffset } from '../../../device/placement/layerCreateOffset';
import { OVER_RESOURCE_NOTICE_MS, type ResourceVerdict } from '../../../device/resources/resourceVerdict';
import { isOnAny } from '../../../device/screenRules/commonState';
import { findScreenByGuid } from '../../../device/screenRules/screenLookup';
import { LayerCommandCode as Code } from '../../../foundation/enums/commands';
import { LayerCopyType, LayerZOrderType } from '../../../foundation/enums/layer';
import { ScreenType } from '../../../foundation/enums/screen';
import { LayerResourceState } from '../../../foundation/enums/source';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { getLayerResourceMessageKey } from '../../../foundation/tables/resourceMessages';
import type { DeviceKey } from '../../../foundation/types/deviceKey';
import type { ScreenRecord } from '../../../foundation/types/screenRecord';
import type { BizDataModel } from '../../businessModel';
import { CommandBase, type Operation } from '../../commandBase';
import type { FetchOptions, WebWorkerFetch } from '../../httpClient';
import type { DeskLayer } from '../../modelTypes';
import {
  type CommandResult,
  type DeviceStatus,
  type KeyCommand,
  type LayerKeyOutcome,
  type LayerKeyTurn,
  PageMessageKind,
  type ResourceAssessResponse,
  ResultAction,
  type WaitingLayerKey,
  WorkerMessageType,
} from '../../protocol';
import { isOnSwitcher } from '../keyTargets';
import { layerCopy, layerFullOutput, layerFullscreen, layerZOrder } from './arrangeLayers';
import { layerCreate } from './createLayer';
import { layerDelete, layerDeleteMulti } from './deleteLayers';
import { layerEnable } from './enableLayer';
import { layerSelect } from './selectLayer';
import { findSourceTab, inputSwitch, withParentInput } from './switchSource';

const ASSESS_TIMEOUT_MS = 5000;

/** The keys that wait until there is a screen to work on, for example while the page starts. */
const REPLAYED = [Code.layerSelect, Code.layerDelete, Code.layerDeleteMulti, Code.layerMirror, Code.layerCopy];

const NAMES_ITS_LAYER: readonly number[] = [Code.layerSelect, Code.layerDelete, Code.layerEnable];
const WORKS_ON_REGION: readonly number[] = [Code.layerCreate, Code.layerDeleteMulti];

/** The log text for each kind of resource check that the page makes. */
const ASSESSMENTS = {
  layerCreate: '开图层评估失败',
  layerCopy: '图层复制评估失败',
  layerWindow: '图层布局评估失败',
  layerSource: '图层换源评估失败',
};

const ACTION_IDS: Partial<Record<number, MessageId>> = {
  [Code.layerCreate]: 'command-layer-create',
  [Code.layerSelect]: 'command-layer-select',
  [Code.layerDelete]: 'command-layer-delete',
  [Code.layerDeleteMulti]: 'desk-key-clear-layers',
  [Code.layerEnable]: 'desk-key-switch-layer',
  [Code.inputSwitch]: 'command-input-select',
  [Code.layerFullscreen]: 'command-layer-carpeting-screen',
  [Code.layerFullOutput]: 'command-layer-carpeting-interface',
  [Code.layerCopy]: 'desk-key-copy-layer',
  [Code.layerMirror]: 'desk-key-mirror-layer',
};

/** A notice for the page to show about a lack of resources. */
export interface OverResourceNotice {
  isShow: true;
  msg: MessageId;
  overResourceOutputs: readonly DeviceKey[];
  closeTime: number;
  sceneType: number;
  screenGuid: string;
}

/** The screen and the device for which a notice is shown. */
export type NoticePlace = Pick<DeskLayer, 'sn'> & {
  layerIdObj: Pick<DeskLayer['layerIdObj'], 'screenGuid' | 'sceneType'>;
};

interface PendingAssessment {
  resolve(verdict: ResourceVerdict): void;
  reject(reason: unknown): void;
  timer: ReturnType<typeof setTimeout>;
}

/**
 * Runs the layer and source keys of the desk. Each key takes one place in the page's queue of layer edits: the page
 * says when its turn has come, and waits with the next edit until the key has ended. So only one runs at a time.
 */
export class LayerCommand extends CommandBase {
  /** The offset of the last layer that a key has made, so that the next layer does not cover it. */
  createLayerOffsectByKey: LayerCreateOffset & { sn?: string } = FIRST_LAYER_CREATE_OFFSET;
  private readonly resourceAssessRequests = new Map<string, PendingAssessment>();
  /** The keys that wait for data and have not asked for their turn yet. */
  private readonly waitingForShow = new Map<string, Pick<WaitingLayerKey, 'key' | 'deviceStatus'>>();
  private turn: LayerKeyTurn | undefined;
  private outcome = createOutcome();
  private running: unknown;
  private hasRun = false;
  private putBack: ((layerId: number | undefined) => unknown) | undefined;

  constructor(model: BizDataModel, webFetch: WebWorkerFetch) {
    super('图层', model, webFetch, 'hasEditorModelData');
    const events: Partial<Record<Code, Operation<KeyCommand>>> = {
      [Code.layerZOrder]: ({ payload }) => layerZOrder(this, payload?.para as LayerZOrderType),
      [Code.layerCreate]: (key, status) => layerCreate(this, key, status),
      [Code.layerSelect]: (key, status) => layerSelect(this, key, status),
      [Code.layerDelete]: (key) => layerDelete(this, key),
      [Code.layerDeleteMulti]: (_key, status) => layerDeleteMulti(this, status?.switcherSn),
      [Code.layerEnable]: (key) => layerEnable(this, key),
      [Code.inputSwitch]: (key) => inputSwitch(this, key),
      [Code.layerFullscreen]: () => layerFullscreen(this),
      [Code.layerFullOutput]: () => layerFullOutput(this),
      [Code.layerCopy]: () => layerCopy(this, LayerCopyType.normal),
      [Code.layerMirror]: () => layerCopy(this, LayerCopyType.horizontal),
      [Code.layerTop]: () => layerZOrder(this, LayerZOrderType.Top),
      [Code.layerUp]: () => layerZOrder(this, LayerZOrderType.Forward),
      [Code.layerBottom]: () => layerZOrder(this, LayerZOrderType.Bottom),
      [Code.layerDown]: () => layerZOrder(this, LayerZOrderType.Backward),
    };
    this.commandEvents = Object.fromEntries(
      Object.entries(events).map(([code, operation]): [string, Operation<KeyCommand>] => [
        code,
        (key, status) => {
          this.hasRun = true;
          this.running = operation(key, status);
          return this.running;
        },
      ]),
    );
  }

  /** The lock of the aspect ratio that a new layer gets. */
  get aspectLock() {
    return this.turn?.aspectLock;
  }

  /** The tab from which a source key was pressed. */
  get sourceTab() {
    return this.turn?.sourceTab;
  }

  /** Asks for the turn of a new key. A key that was put off already has its turn, and runs at once. */
  override commandDispatcher(key: KeyCommand, deviceStatus?: DeviceStatus, skipPrecheck = false): boolean {
    if (skipPrecheck) return this.dispatchInTurn(key, deviceStatus, true);
    const sourceTab = findSourceTab(this, key, deviceStatus);
    const payload = { key: withParentInput(this, key), sourceTab, deviceStatus };
    this.model.postToPage({ type: WorkerMessageType.LayerKeyWaits, payload });
    return true;
  }

  async takeTurn(turn: LayerKeyTurn): Promise<void> {
    this.turn = turn;
    this.outcome = createOutcome();
    this.running = undefined;
    this.hasRun = false;
    this.model.takeTurnData(turn.data);
    try {
      if (turn.heldAs) this.replay(turn.heldAs);
      else this.dispatchInTurn(turn.key, turn.deviceStatus, false);
      await this.running;
    } catch {
      // The dispatcher has logged it.
      this.outcome.hasFailed = true;
    }
    if (!this.hasRun) this.model.getDataChangeMgt()?.orlanminiHandler.tellAgain(turn.deviceStatus?.miniSn);
    this.model.postToPage({ type: WorkerMessageType.LayerKeyEnded, payload: this.outcome });
  }

  private dispatchInTurn(key: KeyCommand, deviceStatus: DeviceStatus | undefined, skipPrecheck: boolean): boolean {
    const { selectedLayerData, screenListModel, activatedScreen, screenSenseLock } = this.model.getEditorModel();
    if (screenSenseLock) return true;
    if (this.isElsewhere(key, deviceStatus?.switcherSn)) {
      this.appLogger('info', `[worker] 跳过处理：${deviceStatus?.miniSn}的按键不作用于其他切换器`);
      return true;
    }
    const isAllowed =
      key.command === Code.layerMirror || key.command === Code.layerCopy
        ? isSelectedLayersCommandAllowed(selectedLayerData, screenListModel, key)
        : isLayerCommandAllowed(activatedScreen, key, findScreenByGuid(activatedScreen?.guid, screenListModel));
    if (!isAllowed) return false;
    if (!skipPrecheck && !this.precheck(key, deviceStatus)) return false;
    return this.isBarred() || super.commandDispatcher(key, deviceStatus, true);
  }

  /** Whether the key of a small console would change a selection on another switcher than its own. */
  private isElsewhere({ command }: KeyCommand, switcherSn: string | undefined): boolean {
    if (switcherSn === undefined || NAMES_ITS_LAYER.includes(command)) return false;
    const { selectedLayerData, activatedScreen } = this.model.getEditorModel();
    if (selectedLayerData.length > 0 && !WORKS_ON_REGION.includes(command)) {
      return selectedLayerData.some(({ sn }) => sn !== switcherSn);
    }
    const screen = this.findScreen(activatedScreen?.guid);
    return screen !== undefined && !isOnSwitcher(screen, switcherSn);
  }

  override precheck(key: KeyCommand, deviceStatus?: DeviceStatus): boolean {
    if (!this.model.hasEditorModelData) return this.hold(key, deviceStatus, `${JSON.stringify(key)}}`);
    const { activatedScreen } = this.model.getEditorModel();
    const { inputInterfaceList } = this.model.getSourcesModel();
    if (!this.isShowKnown()) {
      return this.hold(key, deviceStatus, JSON.stringify({ commandInfo: key, inputInterfaceList, activatedScreen }));
    }
    const blocks = (this.findScreen(activatedScreen?.guid)?.screenStatus ?? []).filter(({ deviceStatus }) =>
      isBlockingScreens({ status: deviceStatus }),
    );
    const [block] = blocks;
    if (!block) return true;
    this.appLogger('info', `屏幕阻塞${JSON.stringify(blocks)}`);
    if (!this.isBarred()) this.refuse(this.formatMessage()({ id: block.tips || 'device-is-busy' }));
    return false;
  }

  private hold(key: KeyCommand, deviceStatus: DeviceStatus | undefined, reason: string): false {
    this.appendCommand(key, deviceStatus);
    this.waitingForShow.set(`${key.command}-${key.index}`, { key, deviceStatus });
    this.appLogger('info', `业务数据不存在，缓存指令-${reason}`);
    return false;
  }

  private isShowKnown(): boolean {
    const [first] = this.model.getSourcesModel().inputInterfaceList;
    return first !== undefined && Boolean(this.model.getEditorModel().activatedScreen?.guid);
  }

  /** Whether something prevents this edit. The reasons are the same as for the mouse, and so is the operator's text. */
  private isBarred(): boolean {
    const obstacle = this.turn?.obstacle;
    if (obstacle) this.refuse(obstacle);
    return obstacle !== undefined;
  }

  /** Notes that the key has failed. A take that follows must then not bring an unwanted picture on air. */
  noteFailure(): void {
    this.outcome.hasFailed = true;
  }

  /** Refuses the key, and tells the operator the reason. */
  refuse(text: string): void {
    this.noteFailure();
    this.tell(text);
  }

  /** Asks for the turns of the waiting keys, once the page has sent the data that they need. */
  handleCommandTask(): void {
    if (this.waitingForShow.size === 0 || !this.model.hasEditorModelData || !this.isShowKnown()) return;
    const { activatedScreen, screenListModel } = this.model.getEditorModel();
    const screen = findScreenByGuid(activatedScreen?.guid, screenListModel);
    const isLive = screen && screen.type !== ScreenType.null && !isOnAny(screen, ({ freeze }) => freeze);
    const codes = isLive ? [...REPLAYED, Code.layerCreate] : [Code.layerCreate];
    const due = filterTasksByCommand(codes, this.waitingForShow);
    if (due.size === 0) return;
    this.appLogger('info', `业务数据获取到，处理缓存队列的指令-${[...due.keys()].join()}`);
    for (const [heldAs, held] of due) {
      this.waitingForShow.delete(heldAs);
      const sourceTab = this.model.getSignalType();
      this.model.postToPage({ type: WorkerMessageType.LayerKeyWaits, payload: { ...held, sourceTab, heldAs } });
    }
  }

  private replay(heldAs: string): void {
    const { inputInterfaceList } = this.model.getSourcesModel();
    const selectedScreenRef = this.model.getEditorModel().activatedScreen;
    this.pendingCommandTask.get(heldAs)?.task({ inputInterfaceList, selectedScreenRef });
  }

  findScreen(guid: string | undefined): ScreenRecord | undefined {
    return findScreenByGuid(guid, this.model.getScreenModel().allScreen);
  }

  getIsStillLayerSupportedInWorker(sn: string): boolean {
    const description = this.model.deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.xml);
    return isLayerStillSupported(description, this.model.getDeviceInfo(sn)?.modelId);
  }

  /**
   * Sends a request that changes layers of a device, and waits for the reply. The operator is told of a refusal or a
   * missing answer, and of the key's purpose, unless the caller has a text of its own for the code of the refusal.
   */
  async request<Name extends EndpointName>(
    name: Name,
    { sn, body, seq, ...rest }: { sn: string; body: Body<Name>; seq?: number; subject?: string; ownCodes?: number[] },
  ): Promise<ServiceReply<Data<Name>>> {
    const { outcome } = this;
    if (name !== 'PUT layers/select' && !outcome.changedSns.includes(sn)) outcome.changedSns.push(sn);
    const options = { sn, body, ...(seq !== undefined && { headers: { seq } }) } as FetchOptions<Name>;
    const reply = await this.webFetch.fetch(name, options).then(
      ({ status, data }) => (status === 200 || data.code ? data : failedReply()),
      () => {
        outcome.silentSns.push(sn);
        return failedReply();
      },
    );
    if (isSuccess(reply)) return reply;
    outcome.hasFailed = true;
    if (!rest.ownCodes?.includes(reply.code)) this.tellFailure(reply, rest.subject);
    return reply as ServiceReply<Data<Name>>;
  }

  /** Notes a layer whose replacement has failed. The page makes it again, and its keys stay free until then. */
  noteLost({ layerId: id, sn, layerIdObj, general }: DeskLayer, keys: readonly number[]): void {
    this.outcome.lost.push({ id, sn });
    const place = { attachScreenUid: layerIdObj.screenGuid, region: layerIdObj.sceneType, deviceSn: sn };
    const putOnKey = this.model.getDataChangeMgt()?.awaitLayerOnKey(place, keys);
    this.putBack = (layerId) => putOnKey?.(layerId === undefined ? undefined : { layerId, general });
  }

  /** Ends the wait for a lost layer, which has a new id if the page could make it again. */
  async giveKeysBack(layerId: number | undefined): Promise<void> {
    const { putBack } = this;
    this.putBack = undefined;
    await putBack?.(layerId);
  }

  private tellFailure(payload: Failure, name?: string): void {
    const actionId = ACTION_IDS[this.turn?.key.command ?? 0] ?? 'desk-key-order-layer';
    this.model.postToPage({ type: WorkerMessageType.KeyFailed, payload, subject: { actionId, name } });
  }

  post(tag: Code, data: CommandResult): void {
    this.model.postToPage({ type: PageMessageKind.layer, payload: { tag, data } });
  }

  /** Shows a text to the operator. */
  tell(extra: string): void {
    this.post(Code.inputSwitch, { extra, action: ResultAction.message });
  }

  /** Whether the device has the resources for a change. If not, the operator is told and nothing may be sent. */
  async isAffordable(action: keyof typeof ASSESSMENTS, payload: object, place: NoticePlace): Promise<boolean> {
    const { resourceStatus, output } = await this.requestResourceAssess(action, payload).catch(
      (failure): ResourceVerdict => {
        const reason = JSON.stringify(failure);
        this.appLogger('error', `[资源评估插件][WorkerBridge] ${ASSESSMENTS[action]}：${reason}`);
        return { resourceStatus: LayerResourceState.isResourceOver, output: [] };
      },
    );
    if (resourceStatus === LayerResourceState.notOver) return true;
    this.layerOverResource(resourceStatus, output, place);
    return false;
  }

  layerOverResource(state: LayerResourceState, outputIds: readonly number[], { sn, layerIdObj }: NoticePlace): void {
    this.outcome.hasFailed = true;
    const extra: OverResourceNotice = {
      isShow: true,
      msg: getLayerResourceMessageKey(state),
      overResourceOutputs: outputIds.map((id) => ({ sn, id })),
      closeTime: OVER_RESOURCE_NOTICE_MS,
      sceneType: layerIdObj.sceneType,
      screenGuid: layerIdObj.screenGuid,
    };
    this.post(Code.layerCopy, { extra });
  }

  requestResourceAssess(action: string, payload: object): Promise<ResourceVerdict> {
    const requestId = `${Date.now()}-${Math.random()}`;
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => {
        this.resourceAssessRequests.delete(requestId);
        reject({ message: 'resource assess timeout', requestId, action });
      }, ASSESS_TIMEOUT_MS);
      this.resourceAssessRequests.set(requestId, { resolve, reject, timer });
      this.model.postToPage({ type: WorkerMessageType.ResourceAssess, payload: { requestId, action, payload } });
    });
  }

  handleResourceAssessResponse({ requestId, result }: ResourceAssessResponse): void {
    const pending = this.resourceAssessRequests.get(requestId);
    if (!pending) return;
    this.resourceAssessRequests.delete(requestId);
    clearTimeout(pending.timer);
    if (result) pending.resolve(result as ResourceVerdict);
    else pending.reject({ message: 'resource assess failed', requestId });
  }
}

const createOutcome = (): LayerKeyOutcome => ({
  changedSns: [],
  lost: [],
  hasFailed: false,
  silentSns: [],
});

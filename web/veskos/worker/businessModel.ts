import { createStore } from 'zustand/vanilla';
import { isEqual } from '../../common/isEqual';
import { listUnfinishedReleases } from '../device/screenRules/commonState';
import type { HoldChange } from '../device/screenRules/othersHolds';
import { DeviceXmlConsumeReader } from '../device/utils/xml/readers';
import { VIRTUAL_DEVICE_HOST } from '../foundation/config/requestConstants';
import { CONSOLE_RUNTIMES, isRuntimeIn } from '../foundation/config/runtimeGroups';
import { RegionFlag } from '../foundation/enums/deviceData';
import { EditorAttrKind } from '../foundation/enums/editor';
import { BizDataTag, ConsoleStatusTag } from '../foundation/enums/messages';
import { SwitchEffectType } from '../foundation/enums/presets';
import { OnOff } from '../foundation/enums/screen';
import { LayerSourceTabLabel } from '../foundation/enums/source';
import type { DeviceRequestHeaders } from '../foundation/instances/currentDevice';
import type { SwitchEffect } from '../foundation/types/preset';
import { toOnOff } from '../foundation/utils/toOnOff';
import type { DataChangeManager } from '../sync/DataChangeManager';
import type { ShownState } from '../sync/sending/StateRequests';
import { BlockStates } from './BlockStates';
import type {
  ActiveConfigMidiInfo,
  ActiveHabitConfig,
  BizData,
  DeviceBlockState,
  DeviceDescriptions,
  EngineCommonData,
  LayerUseData,
  MiniBindingConfig,
  MiniFeature,
  PanelModel,
  WorkerDevice,
  WorkerEditorModel,
  WorkerPreset,
  WorkerScreenModel,
} from './modelTypes';
import { type BizDataMessage, type PostToPage, WorkerMessageType } from './protocol';
import { SettingsAhead } from './SettingsAhead';
import { type ScreenChoice, UnansweredScreenKeys } from './UnansweredScreenKeys';
import { type AppLogger, createAppLogger } from './workerLog';

export const DEFAULT_SWITCH_EFFECT: SwitchEffect = { time: 500, type: SwitchEffectType.FADE };

const EMPTY_EDITOR_MODEL: WorkerEditorModel = {
  screenListModel: [],
  switchEffect: DEFAULT_SWITCH_EFFECT,
  isTBarStart: false,
  screenEditSelectEdit: { selectScreenslist: [] },
  viewScreenList: [],
  enableSwap: OnOff.on,
  curEditorAttr: EditorAttrKind.LayerAttr,
  loadToState: RegionFlag.PVW,
};

const EMPTY_PANEL_MODEL: PanelModel = {
  isLoading: false,
  loadingSnList: [],
  orderData: undefined,
  activatedScreen: undefined,
  panelAllLayers: [],
  layersNumber: 0,
  selectDevice: undefined,
  signalType: LayerSourceTabLabel.InputSource,
  sourceList: [],
  isSelected13Select8MvrInterface: false,
};

/** The part of the knob module that the model uses. */
export interface KnobBinder {
  setBindPC(): unknown;
}

/**
 * The command worker's copy of the page's data, as far as commands need it. Commands ask the page only which screens
 * are chosen.
 */
export class BizDataModel {
  private readonly descriptions = new Map<string, DeviceXmlConsumeReader>();
  readonly editorModel = createStore<WorkerEditorModel>(() => EMPTY_EDITOR_MODEL);
  readonly screenModel = createStore<WorkerScreenModel>(() => ({
    screenList: [],
  }));
  readonly settingsAhead = new SettingsAhead();
  readonly screenKeys = new UnansweredScreenKeys(
    () => this.postToPage({ type: WorkerMessageType.ChoiceAsked }),
    () => this.getScreenChoice(),
  );
  /** All that the desk of the newest key may have shown at its press. */
  shownAtKey: readonly ShownState[] = [];
  /** The id that marks the requests of this console, and their reports. */
  sourceId = '';
  /** What others have frozen, blacked or released since the last key for the same screens. */
  othersHolds: readonly HoldChange[] = [];
  /** The path of the page on display, which decides which keys may act. */
  currentRoute = '';

  deviceInfo: WorkerDevice | undefined;
  deviceList: readonly WorkerDevice[] = [];
  orlanminiDeviceList: readonly WorkerDevice[] = [];
  miniBindingConfigMap: ReadonlyMap<string, MiniBindingConfig> = new Map();
  miniFeatureBySn: Record<string, MiniFeature | undefined> = {};
  presetList: readonly WorkerPreset[] = [];
  layerUseData: LayerUseData = {};
  engineCommonData: EngineCommonData | undefined;

  runtime = '';
  isSupportBind = false;
  isControlRuntime = false;
  isVirtualConsoleReady = false;
  preIsVirtualConsoleReady = false;
  activeConfigMidiInfo: ActiveConfigMidiInfo | undefined;
  activeHabitConfig: ActiveHabitConfig | undefined;

  /** Nothing before the page has given the keys what they show of the open project. */
  panelModel: PanelModel | undefined;

  private readonly blockStates = new BlockStates();
  private readonly appLogger: AppLogger;
  private midiCommand: KnobBinder | undefined;
  private dataChangeMgt: DataChangeManager | undefined;

  private readonly setters: { [Tag in keyof BizData]: (data: BizData[Tag]) => void } = {
    [BizDataTag.deviceTag]: ({ deviceList, currentSn }) => {
      this.setDeviceList(deviceList);
      this.setDevice(this.getDeviceInfo(currentSn));
    },
    [BizDataTag.deviceDescriptions]: (data) => this.setDescriptions(data),
    [BizDataTag.editorModel]: (data) => this.setEditorModel(data),
    [BizDataTag.screenModel]: (data) => this.setScreenModel(data),
    [BizDataTag.panelModel]: (data) => this.setPanelModel(data),
    [BizDataTag.layerTag]: (data) => this.setLayerData(data),
    [BizDataTag.orlanminiDeviceListTag]: (data) => this.setOrlanminiDeviceList(data),
    [BizDataTag.miniBindingConfigMapTag]: (data) => this.setMiniBindingConfigMap(data),
    [BizDataTag.miniFeatureXmlMapTag]: (data) => this.setMiniFeatureXmlMap(data),
    [BizDataTag.presetTag]: (data) => this.setPreset(data),
    [BizDataTag.engineData]: (data) => this.setEngineCommonData(data),
    [ConsoleStatusTag.isVirtualConsoleReady]: (data) => this.setIsVirtualConsoleReady(data),
    [ConsoleStatusTag.consoleType]: (data) => this.setConsoleType(data),
    [ConsoleStatusTag.activeConfigMidiInfo]: (data) => this.setActiveConfigMidiInfo(data),
    [ConsoleStatusTag.activeHabitConfig]: (data) => this.setActiveHabitConfig(data),
  };

  /** Makes the model. Every module sends its messages to the page through `postToPage`. */
  constructor(readonly postToPage: PostToPage) {
    this.appLogger = createAppLogger(postToPage, 'ConsoleWorker');
    this.editorModel.subscribe(({ screenListModel }) => {
      const { releases = [] } = this.layerUseData;
      const unfinished = listUnfinishedReleases(releases, screenListModel);
      if (unfinished.length < releases.length) this.layerUseData.releases = unfinished;
    });
  }

  commandDispatcher({ tag, data }: BizDataMessage['payload']): true {
    if (Object.hasOwn(this.setters, tag)) (this.setters[tag] as (data: unknown) => void)(data);
    else this.appLogger('error', '场景=>场景指令执行失败，未找到函数');
    return true;
  }

  getDescription = (sn: string) => this.descriptions.get(sn);
  getDataChangeMgt = () => this.dataChangeMgt;
  getDevice = () => this.deviceInfo;
  getDeviceInfo = (sn: string | undefined) => (sn ? this.deviceList.find((device) => device.sn === sn) : undefined);
  getOrlanminiDeviceList = () => this.orlanminiDeviceList;
  getMiniBindingConfigMap = () => this.miniBindingConfigMap;
  getMiniFeatureData = (sn: string | undefined) => (sn ? this.miniFeatureBySn[sn] : undefined);
  getPreset = () => this.presetList;
  getLayerData = () => this.layerUseData;
  getEngineCommonData = () => this.engineCommonData;
  getRuntime = () => this.runtime;
  getIsSupportBind = () => this.isSupportBind;
  getIsControlRuntime = () => this.isControlRuntime;
  getIsVirtualConsoleReady = () => this.isVirtualConsoleReady;
  getPreIsVirtualConsoleReady = () => this.preIsVirtualConsoleReady;
  getActiveConfigMidiInfo = () => this.activeConfigMidiInfo;
  getActiveHabitConfig = () => this.activeHabitConfig;
  getPanelModel = () => this.panelModel ?? EMPTY_PANEL_MODEL;
  getCurrentPanelDevice = () => this.getPanelModel().selectDevice;
  getSignalType = () => this.getPanelModel().signalType;
  getEditorModel = () => this.editorModel.getState();
  getScreenChoice(): ScreenChoice {
    const { screenEditSelectEdit, viewScreenList } = this.getEditorModel();
    return { screenEditSelectEdit, viewScreenList };
  }

  /** When the last of `othersHolds` was that the desk has certainly shown at the press of the newest key. */
  get holdsSeenUntilMs(): number {
    return Math.min(...this.shownAtKey.map(({ othersHoldAtMs }) => othersHoldAtMs));
  }

  /**
   * Gives each list of presets or screens that the desk may have shown at the press of the newest key. A key for all of them
   * means what is in every list. A small console is told of none, and so has no list.
   */
  getListsAtKey<Kind extends 'presets' | 'screens'>(kind: Kind): ShownState[Kind][] {
    return this.shownAtKey.map((shown) => shown[kind]).filter(({ length }) => length > 0);
  }

  /** Tells when others have last done what the meaning of a key depends on. */
  getOthersTimes = () => ({ othersHoldAtMs: this.othersHolds.at(-1)?.atMs ?? 0 });
  getSwitchSettings = () => this.settingsAhead.layOver(this.getEditorModel());
  getScreenModel = () => this.screenModel.getState();

  setDevice = this.setter('deviceInfo');
  setLayerData = this.setter('layerUseData');

  setOrlanminiDeviceList(list: readonly WorkerDevice[] | undefined): void {
    this.orlanminiDeviceList = list ?? [];
    this.dataChangeMgt?.startDataChange();
  }

  setMiniFeatureXmlMap(features: BizData[BizDataTag.miniFeatureXmlMapTag]): void {
    this.miniFeatureBySn = features ?? {};
    this.dataChangeMgt?.startDataChange();
  }

  setDataChangeMgt(manager: DataChangeManager): void {
    this.dataChangeMgt = manager;
  }

  setMidiCommand(module: KnobBinder | undefined): void {
    this.midiCommand = module;
  }

  setDeviceList(list: readonly WorkerDevice[] | undefined): void {
    this.deviceList = list ?? [];
    for (const device of this.deviceList) this.blockStates.takeMirror(device);
  }

  /** Gives the address of the device that the page has entered. */
  getCurrentAddress(): DeviceRequestHeaders {
    const { ip, port, authorization: token, protocol, isVirtual } = this.getDeviceInfo(this.getDevice()?.sn) ?? {};
    return { ip: isVirtual ? VIRTUAL_DEVICE_HOST : ip, port, token, protocol };
  }

  setDescriptions(descriptions: DeviceDescriptions): void {
    for (const [sn, description] of Object.entries(descriptions)) {
      if (description) this.descriptions.set(sn, new DeviceXmlConsumeReader(description, sn));
      else this.descriptions.delete(sn);
    }
  }

  /** Stores the states that the devices report. */
  setBlockDevices(states: readonly DeviceBlockState[]): void {
    for (const state of states) this.blockStates.takeReport(state);
    this.appLogger('info', `[BizDataModel][setBlockDevices] devices:${JSON.stringify(states)}`);
  }

  getBlockState(sn: string): Required<DeviceBlockState> {
    return this.blockStates.get(sn);
  }

  setMiniBindingConfigMap(bindings: BizData[BizDataTag.miniBindingConfigMapTag] | undefined): void {
    const before = this.miniBindingConfigMap;
    this.miniBindingConfigMap = new Map(bindings instanceof Map ? bindings : Object.entries(bindings ?? {}));
    this.dataChangeMgt?.orlanminiHandler.followBindings(before);
  }

  setRuntime(runtime = ''): void {
    this.runtime = runtime;
    this.isControlRuntime = isRuntimeIn(CONSOLE_RUNTIMES, runtime);
    this.isSupportBind = this.isControlRuntime;
  }

  /** Sets the model of the desk. On a computer, the model of the virtual desk decides whether there are knobs. */
  setConsoleType(consoleType: string | undefined): void {
    if (this.runtime === 'pc' && consoleType) this.isSupportBind = isRuntimeIn(CONSOLE_RUNTIMES, consoleType);
  }

  setIsVirtualConsoleReady(isReady: boolean): void {
    this.preIsVirtualConsoleReady = this.isVirtualConsoleReady;
    this.isVirtualConsoleReady = isReady;
    this.bindKnobs();
  }

  setActiveConfigMidiInfo(info: ActiveConfigMidiInfo | undefined): void {
    this.activeConfigMidiInfo = info;
    this.bindKnobs();
  }

  setActiveHabitConfig(habit: ActiveHabitConfig | undefined, isSilent = false): void {
    this.activeHabitConfig = habit;
    const manager = this.dataChangeMgt;
    if (!manager) return;
    const emptyUid = manager.getEmptyScreenUid();
    if (emptyUid && habit?.keyPositions?.some(({ businessId }) => businessId === emptyUid)) {
      manager.clearEmptyScreenInfo();
    }
    manager.clearTemporaryBindingData();
    if (!isSilent) manager.startDataChange();
  }

  setEngineCommonData(project: EngineCommonData | undefined): void {
    this.engineCommonData = project;
    if (!project) this.dataChangeMgt?.clearPanelBusinessData();
  }

  setPreset(list: readonly WorkerPreset[] | undefined): void {
    this.presetList = list ?? [];
    this.dataChangeMgt?.startDataChange();
  }

  setEditorModel(fields: Partial<WorkerEditorModel>): void {
    this.editorModel.setState(fields);
    if (fields.loadToState) {
      const loadToPgm = { enable: toOnOff(fields.loadToState === RegionFlag.PGM) };
      this.appLogger('info', `编辑区-，加载至PGM：${JSON.stringify(loadToPgm)}`);
    }
    this.dataChangeMgt?.startDataChange();
  }

  /** Notes that the page has applied the setting of one key, or has not. The keys show what is so then. */
  takeSettingAnswer(): void {
    const shown = this.getSwitchSettings();
    this.settingsAhead.takeAnswer();
    if (!isEqual(shown, this.getSwitchSettings())) this.dataChangeMgt?.startDataChange();
  }

  setPanelModel(fields: Partial<PanelModel>): void {
    this.panelModel = { ...this.getPanelModel(), ...fields };
    this.dataChangeMgt?.startDataChange();
  }

  setScreenModel(fields: Partial<WorkerScreenModel>): void {
    this.screenModel.setState(fields);
  }

  private bindKnobs(): void {
    if (this.isSupportBind) this.midiCommand?.setBindPC();
  }

  private setter<Key extends keyof BizDataModel>(key: Key) {
    return (value: BizDataModel[Key]): void => void Object.assign(this, { [key]: value });
  }
}

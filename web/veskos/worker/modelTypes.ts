import type { Release } from '../device/screenRules/commonState';
import type { ConfigMap } from '../device/utils/xml/readers';
import type { DeviceBusinessState, DeviceOnlineState } from '../foundation/enums/device';
import type { RegionUsage } from '../foundation/enums/keyArea';
import type { BizDataTag, ConsoleStatusTag } from '../foundation/enums/messages';
import type { LayerSourceTabLabel } from '../foundation/enums/source';
import type { PanelDeviceRecord, PanelInputRecord, PanelLayerRecord } from '../foundation/types/businessSnapshot';
import type { CustomConfig, Habit, KeyPositionBinding } from '../foundation/types/deskConfig';
import type { DeviceRecord } from '../foundation/types/device';
import type { PresetRecord, PresetScreen } from '../foundation/types/preset';
import type { DeviceScreenInfo } from '../foundation/types/screen';
import type { ActivatedScreen, ScreenDevice, ScreenRecord } from '../foundation/types/screenRecord';
import type { EditorModel } from '../layers/layerEditorStore';
import type { ScreenOrder } from '../sync/payload/sortPanelScreens';
import type { DeletableScreen } from './commands/screenDelete';

export interface WorkerDevice
  extends Pick<DeviceRecord, 'sn' | 'ip' | 'port' | 'protocol' | 'deviceName' | 'modelId' | 'mode' | 'projectInfo'> {
  online?: DeviceOnlineState;
  status?: DeviceBusinessState;
  subStatus?: readonly DeviceBusinessState[];
  /** The token of the device. */
  authorization?: string;
  /** Whether the device runs on this computer, whatever address it shows. */
  isVirtual?: boolean;
}

export type DeviceBlockState = Pick<WorkerDevice, 'sn' | 'status' | 'subStatus'>;

/** One device's share of a screen, with the data that keys need. */
export interface DeskShare extends Pick<ScreenDevice, 'sn' | 'workMode' | 'deviceStatus' | 'isOffline'> {
  screenInfo: Pick<DeviceScreenInfo, 'guid' | 'screenId' | 'freeze' | 'ftb' | 'pgmEdit'>;
}

/** The data of a screen that keys need. A group has the type of groups, and no id or devices of its own. */
export interface DeskScreen
  extends Pick<ScreenRecord, 'guid' | 'name' | 'type' | 'isSuperScreen' | 'enable' | 'createTime'> {
  /** The id of the screen where a device has none of its own for it. A group has -1. */
  screenId: number;
  snList: readonly string[];
  /** How long the screen fades to black. */
  fadeTimeMs: number;
  /** What each device has of the screen. A group has the parts of its members. */
  deviceList: readonly DeskShare[];
  /** The guids of the screens in a group. The list is empty for any other screen. */
  memberGuids: readonly string[];
  hasOutputs: boolean;
}

/** The page's data that decides about the keys which the worker carries out. */
export interface WorkerEditorModel
  extends Pick<
    EditorModel,
    | ('screenEditSelectEdit' | 'viewScreenList' | 'isTBarStart' | 'curEditorAttr')
    | ('switchEffect' | 'enableSwap' | 'loadToState')
  > {
  /** All screens of the project, with the groups, the multiviewers and the disabled ones. */
  screenListModel: readonly DeskScreen[];
}

export type SwitchSettings = Pick<EditorModel, 'switchEffect' | 'enableSwap' | 'loadToState'>;

export interface WorkerScreenModel {
  screenList: readonly DeletableScreen[];
}

/** What only the keys show, and no command asks for. The page sends it while there is a desk. */
export interface PanelModel {
  /** The page is still reading what the keys show. Meanwhile the desk keeps its lights, and shows no half of the show. */
  isLoading: boolean;
  /**
   * The devices whose layers and presets are on their way. What lies beside them gets no free key before, or the first
   * device to answer would win.
   */
  loadingSnList: readonly string[];
  orderData: ScreenOrder | undefined;
  activatedScreen: ActivatedScreen | undefined;
  panelAllLayers: readonly PanelLayerRecord[];
  /** Names the list of layers. The keys tell the page with it which list the desk showed. */
  layersNumber: number;
  /** The device whose sources the keys show. */
  selectDevice: PanelDeviceRecord | undefined;
  signalType: LayerSourceTabLabel;
  /** The sources of the tab. It is empty for the tab of the screens, whose programmes the worker lists itself. */
  sourceList: readonly PanelInputRecord[];
  /** Whether the device has the connector without which two models offer no multiviewers as sources. */
  isSelected13Select8MvrInterface: boolean;
}

/** The open project. */
export interface EngineCommonData {
  identify: string;
  name?: string;
}

/** The part of a preset that one device has, with the data that keys need. */
export interface WorkerPresetShare extends Pick<PresetRecord, 'guid' | 'serial' | 'name' | 'presetId'> {
  sn: string;
  /** The region that shows the preset. Missing when none of its screens exists any more. */
  currentRegion: RegionUsage | undefined;
  screens: readonly Pick<PresetScreen, 'guid' | 'exist'>[];
}

/** A preset with the parts of all its devices. */
export interface WorkerPreset extends Pick<PresetRecord, 'serial' | 'guid' | 'name'> {
  sceneInfoList: readonly WorkerPresetShare[];
}

/** What the last presses were to end on screens. */
export interface LayerUseData {
  releases?: readonly Release[];
}

export interface MiniBindingConfig {
  switcherBinding?: { videoStationSn?: string; deviceSn?: string };
  /** The computer to which the small console is bound. `bindingStatus` is true if it is this one. */
  pcBinding?: { sn?: string; uuid?: string; bindingStatus?: boolean };
}

export interface MiniFeature {
  PageSave?: { Support: number };
  SaveSceneSync?: { Support: number };
  SupportModules?: { Enum: { Value: unknown }[] };
}

export interface ActiveHabitConfig extends Pick<Habit, 'id' | 'configId' | 'defaultHabit'> {
  keyPositions: KeyPositionBinding[];
}

export type ActiveConfigMidiInfo = Pick<CustomConfig, 'isDefault' | 'customBinds'>;

/** The feature descriptions of devices as plain maps, by serial number. */
export type DeviceDescriptions = Readonly<Record<string, ConfigMap | undefined>>;

/** The data that is sent under each tag. */
export interface BizData {
  [BizDataTag.deviceTag]: { deviceList: readonly WorkerDevice[]; currentSn: string | undefined };
  [BizDataTag.deviceDescriptions]: DeviceDescriptions;
  [BizDataTag.editorModel]: Partial<WorkerEditorModel>;
  [BizDataTag.screenModel]: Partial<WorkerScreenModel>;
  /** What has changed of the panel. The first time in a project, that is all of it. */
  [BizDataTag.panelModel]: Partial<PanelModel>;
  [BizDataTag.layerTag]: LayerUseData;
  [BizDataTag.orlanminiDeviceListTag]: readonly WorkerDevice[] | undefined;
  [BizDataTag.miniBindingConfigMapTag]: Record<string, MiniBindingConfig> | ReadonlyMap<string, MiniBindingConfig>;
  [BizDataTag.miniFeatureXmlMapTag]: Record<string, MiniFeature | undefined> | undefined;
  [BizDataTag.presetTag]: readonly WorkerPreset[] | undefined;
  [BizDataTag.engineData]: EngineCommonData | undefined;
  [ConsoleStatusTag.isVirtualConsoleReady]: boolean;
  [ConsoleStatusTag.consoleType]: string | undefined;
  [ConsoleStatusTag.activeConfigMidiInfo]: ActiveConfigMidiInfo | undefined;
  [ConsoleStatusTag.activeHabitConfig]: ActiveHabitConfig | undefined;
}

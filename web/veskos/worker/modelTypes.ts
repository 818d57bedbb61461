// What the command worker knows of the page's data.
import type { Size } from '../../common/geometry/shapes';
import type { ConfigMap } from '../device/utils/xml/readers';
import type { DeviceBusinessState, DeviceOnlineState } from '../foundation/enums/device';
import type { RegionFlag } from '../foundation/enums/deviceData';
import type { RegionUsage } from '../foundation/enums/keyArea';
import type { BizDataTag, ConsoleStatusTag } from '../foundation/enums/messages';
import type { OnOff } from '../foundation/enums/screen';
import type { DeviceSections } from '../foundation/stores/deviceSections';
import type { DeviceStoreKey } from '../foundation/stores/deviceStoreKey';
import type { CustomConfig, Habit, KeyPositionBinding } from '../foundation/types/deskConfig';
import type { DeviceRecord } from '../foundation/types/device';
import type { InterfaceRecord } from '../foundation/types/interface';
import type { PresetRecord, PresetScreen } from '../foundation/types/preset';
import type { NormalScreenGroup, SuperScreenGroup } from '../foundation/types/screen';
import type { ScreenDevice, ScreenRecord } from '../foundation/types/screenRecord';
import type { EditorLayer, ScreenBlock } from '../layers/editorTypes';
import type { EditorModel } from '../layers/layerEditorStore';
import type { DeletableScreen } from './commands/screenDelete';

export interface WorkerDevice
  extends Pick<
    DeviceRecord,
    'sn' | 'ip' | 'port' | 'protocol' | 'mac' | 'deviceName' | 'modelId' | 'mode' | 'projectInfo'
  > {
  online?: DeviceOnlineState;
  status?: DeviceBusinessState;
  subStatus?: readonly DeviceBusinessState[];
  /** Its token. */
  authorization?: string;
  /** It runs on this computer, whatever address it shows. */
  isVirtual?: boolean;
}

/** The values are absent for a device that is not listed, and no request leaves with such headers. */
export interface DeviceHeader {
  ip: string | undefined;
  port: number | undefined;
  authorization: string | undefined;
  protocol: string | undefined;
}

export type DeviceBlockState = Pick<WorkerDevice, 'sn' | 'status' | 'subStatus'>;

/** A screen, as far as keys ask about it. */
export interface DeskScreen
  extends Pick<ScreenRecord, 'guid' | 'sn' | 'screenId' | 'screenIdObj' | 'isSuperScreen' | 'freeze' | 'pgmEdit'> {
  general: { name: string };
  ftb: { enable: OnOff; time?: number };
  deviceList: Pick<ScreenDevice, 'sn' | 'workMode'>[];
}

/** A layer, as far as keys ask about it. */
export type DeskLayer = Pick<
  EditorLayer,
  | ('layerId' | 'sn' | 'layerIdObj' | 'serial' | 'zorder' | 'enable' | 'isLock' | 'window' | 'aspectRatio')
  | ('source' | 'general' | 'cutId' | 'fillId' | 'cutFill' | 'keyFrame' | 'keyPosition')
>;

/** The layers and their resources change with every report, so they come only with the turn of a layer key. */
type LayerFields = Pick<EditorModel, 'screenResourceModel'> & {
  layerList: readonly DeskLayer[];
  selectedLayerData: readonly DeskLayer[];
};

export interface WorkerEditorModel extends Omit<EditorModel, 'screenListModel' | keyof LayerFields>, LayerFields {
  screenListModel: readonly DeskScreen[];
}

/** What the page sends whenever it has changed. */
export type MirroredEditorModel = Omit<WorkerEditorModel, keyof LayerFields>;

/** What a layer key works with: the layers of the screens that it can be about, and these screens with their outputs. */
export interface KeyTurnData {
  editor: LayerFields & Pick<EditorModel, 'activatedScreen' | 'rectBounding' | 'screenSenseLock'>;
  screens: readonly ScreenRecord[];
}

export type SwitchSettings = Pick<EditorModel, 'switchEffect' | 'enableSwap' | 'loadToState'>;

export interface WorkerScreenModel {
  screenList: readonly DeletableScreen[];
  normalScreenList: readonly NormalScreenGroup[];
  superScreenList: readonly SuperScreenGroup[];
  allScreen: readonly ScreenRecord[];
}

/** An input, as far as a new layer asks about it. */
export interface DeskInput extends Pick<InterfaceRecord, 'interfaceId' | 'sn'> {
  general: { name: string };
  presetThumbTiming: Size;
}

export interface WorkerSourcesModel {
  inputInterfaceList: readonly { sn: string; signalGroups: readonly { list: readonly DeskInput[] }[] }[];
}

/** The open project. */
export interface EngineCommonData {
  identify: string;
  name?: string;
}

/** One device's share of a preset, as far as keys ask about it. */
export interface WorkerPresetShare extends Pick<PresetRecord, 'guid' | 'serial' | 'name' | 'presetId'> {
  sn: string;
  /** Missing when the share has no screen left. */
  currentRegion: RegionUsage | undefined;
  screens: readonly Pick<PresetScreen, 'guid' | 'exist'>[];
}

/** A preset with the shares of all its devices. */
export interface WorkerPreset extends Pick<PresetRecord, 'serial' | 'guid' | 'name'> {
  sceneInfoList: readonly WorkerPresetShare[];
}

/** What the toolbar has switched off. */
export interface LayerUseData {
  matchPGMDisabled?: boolean;
  bottomToolbarDisabled?: boolean;
  frzDisabledValue?: boolean;
  loadToState?: RegionFlag;
}

export interface MiniBindingConfig {
  switcherBinding?: { videoStationSn?: string; deviceSn?: string };
  /** `bindingStatus` is set when it works for this computer. */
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

/** Some sections of some devices. A description travels as its plain map. */
export type DeviceSectionsMessage = {
  [Key in DeviceStoreKey]?: {
    sn: string;
    data: (Key extends DeviceStoreKey.xml ? { data: ConfigMap | undefined } : DeviceSections[Key]) | undefined;
  }[];
};

/** What travels under each tag. */
export interface BizData {
  [BizDataTag.deviceTag]: { deviceList: readonly WorkerDevice[]; currentSn: string | undefined };
  [BizDataTag.deviceManager]: DeviceSectionsMessage;
  [BizDataTag.editorModel]: Partial<WorkerEditorModel>;
  [BizDataTag.screenModel]: Partial<WorkerScreenModel>;
  [BizDataTag.sourcesModel]: WorkerSourcesModel;
  [BizDataTag.layerTag]: LayerUseData;
  [BizDataTag.orlanminiDeviceListTag]: readonly WorkerDevice[] | undefined;
  [BizDataTag.miniBindingConfigMapTag]: Record<string, MiniBindingConfig> | ReadonlyMap<string, MiniBindingConfig>;
  [BizDataTag.miniFeatureXmlMapTag]: Record<string, MiniFeature | undefined> | undefined;
  [BizDataTag.localeTag]: string;
  [BizDataTag.presetTag]: readonly WorkerPreset[] | undefined;
  [BizDataTag.engineData]: EngineCommonData | undefined;
  [ConsoleStatusTag.screenBlockListTag]: readonly ScreenBlock[];
  [ConsoleStatusTag.workModeStatusTag]: object | undefined;
  [ConsoleStatusTag.isVirtualConsoleReady]: boolean;
  [ConsoleStatusTag.consoleType]: string | undefined;
  [ConsoleStatusTag.activeConfigMidiInfo]: ActiveConfigMidiInfo | undefined;
  [ConsoleStatusTag.activeHabitConfig]: ActiveHabitConfig | undefined;
}

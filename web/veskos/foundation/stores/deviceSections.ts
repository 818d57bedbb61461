import type { DeviceXmlConsumeReader } from '../../device/utils/xml/readers';
import type { DeviceOccupant } from '../enums/device';
import { OnOff } from '../enums/screen';
import type { GalleryState } from '../enums/source';
import type { CabinetLibraryEntry, CabinetRecord } from '../types/cabinet';
import type { BlockStateInfo, DeviceRecord, SubcardRecord, SubcardSettingState } from '../types/device';
import type { LayerModeProgress, NodeStatus, SelfCheckInfo } from '../types/deviceMaintenance';
import type {
  CentralCommand,
  DanteInfo,
  DeviceLinkStatus,
  GenlockInfo,
  NodeSettings,
  OneCtrlMultiEntry,
  ScreenBackup,
  SerialPortSettings,
  VpuBorrowRelation,
} from '../types/deviceSettings';
import type { EchoEntry } from '../types/echo';
import type {
  InterfaceDriverDetail,
  InterfaceRecord,
  PhysicalGroup,
  PlayerEntry,
  StreamStatus,
} from '../types/interface';
import type { AudioMatrix } from '../types/interfaceAudio';
import type { LayerRecord, ScreenResources } from '../types/layer';
import type { LayerPresetRecord } from '../types/layerPreset';
import type { LayerTemplate } from '../types/layerTemplate';
import type { OsdFont, OsdTemplate } from '../types/osd';
import type { PictureCapacity, PictureProgress, PictureRecord } from '../types/picture';
import type { PresetDetail, PresetRecord, SwitchEffect } from '../types/preset';
import type { LightSensor, MultiCard, PlanAttributes, SchedulePlan } from '../types/schedule';
import type { DeviceScreenInfo } from '../types/screen';
import type { LiveBkgItem, SourceGroup } from '../types/source';
import type { SourceBackupSetting } from '../types/sourceBackup';
import type { CanvasInfo, NetPortRecord, SubScreenRecord } from '../types/topology';
import type { DeviceStoreKey } from './deviceStoreKey';

type List<Entry = unknown> = readonly Entry[];

/** The sections that a new store already has. */
interface InitialSections {
  /** The sections whose data has been loaded, in the order in which they were marked. */
  dataLoadList: List<DeviceStoreKey>;
  subcardList: List<SubcardRecord>;
  interfaceList: List<InterfaceRecord>;
  netPortList: List<NetPortRecord>;
  /** Two empty lists until the cabinets are loaded, then the list of cabinets. */
  cabinetList: List<CabinetRecord> | { bcpList: List; rcfgxList: List };
  layerList: List<LayerRecord>;
  screenList: List<DeviceScreenInfo>;
  presetList: List<PresetRecord>;
  layerPresetList: List<LayerPresetRecord>;
  layerInPreset: List<PresetDetail>;
  fiberList: List;
  canvasList: List<CanvasInfo>;
  tbarData: List;
  pictureList: List<PictureRecord>;
  osdTemplateList: List<OsdTemplate>;
  osdFontList: List<OsdFont>;
  cabinetLibraryList: List<CabinetLibraryEntry>;
  mvrTemplateList: List<LayerTemplate>;
  subScreenList: List<SubScreenRecord>;
  sourceEchoSwitch: OnOff;
}

/** The types of the further sections. For any section that is not listed, readers get `unknown`. */
interface TypedSections extends InitialSections {
  baseInfo: DeviceRecord;
  /** The feature description. A worker gets its `data` and makes its own reader. */
  xml: DeviceXmlConsumeReader;
  /** The difference between the device's clock and the page's, in milliseconds. */
  clockDiff: number;
  blockStateInfo: BlockStateInfo;
  clockInfo: { time: { timestamp: number; zone: string } };
  deviceOccupyStatus: { status: DeviceOccupant };
  selfCheckInfo: SelfCheckInfo;
  sourceBackup: { sourceBackup: SourceBackupSetting };
  switchEffectInfo: SwitchEffect;
  vpu: { relations: List<VpuBorrowRelation> };
  danteInfo: DanteInfo;
  audioMatrixData: AudioMatrix;
  /** The common settings of plans, by screen id. */
  commonPlanAttr: Readonly<Record<number, PlanAttributes>>;
  planList: List<SchedulePlan>;
  lightSensorList: List<LightSensor>;
  multiCardList: List<MultiCard>;
  /** By the id of the interface. */
  interfaceDriverDetails: Readonly<Record<number, InterfaceDriverDetail>>;
  deviceMonitorInfo: Pick<NodeStatus, 'devicestateInfo' | 'monitorStatus'>;
  galleryState: GalleryState;
  pictureCapacity: PictureCapacity;
  osdPictureCapacity: PictureCapacity;
  interfaceGroupList: List<PhysicalGroup>;
  nomalInterfaceGroupList: List<PhysicalGroup>;
  inputSourceGroupList: List<SourceGroup>;
  oneCtrlMultiStatus: List<OneCtrlMultiEntry>;
  linkStatus: DeviceLinkStatus;
  backupDeviceScreen: List<ScreenBackup>;
  echoStatusData: { status: number; list: List<EchoEntry> };
  liveBkgSourceList: List<LiveBkgItem>;
  screenResources: List<ScreenResources>;
  genlockInfo: GenlockInfo;
  /** The genlock status, which is 1 while the device is locked to its reference. */
  genlockStatusInfo: { genlockStatus: number };
  /** The settings of the serial port, and the commands that the device can send through it. */
  comInData: SerialPortSettings;
  comCmdData: List<CentralCommand>;
  uDiskPlayerData: { list: List<PlayerEntry> };
  /** The states of the streams. They are read when the stream of an input is shown. */
  interfaceStreamStatusList: List<StreamStatus>;
  /** Further settings of the device. They are read when its settings page is opened. */
  nodeSettings: NodeSettings;
  /** The states of settings on sub-cards. This section and those below it are missing until their first report. */
  subCardStatusList: List<SubcardSettingState>;
  sceneEffectInfo: SwitchEffect;
  /** The progress of the newest import or capture of a picture. */
  pictureProgress: PictureProgress;
  layerModeProgress: LayerModeProgress;
}

export type DeviceSections = {
  [Key in DeviceStoreKey]: Key extends keyof TypedSections ? TypedSections[Key] : unknown;
};

/** The value of a section. It may be missing only for those that a new store lacks. */
export type SectionValue<Key extends DeviceStoreKey> = Key extends keyof InitialSections
  ? DeviceSections[Key]
  : DeviceSections[Key] | undefined;

/** The contents of a device's store. Every section may be missing: before it is loaded, and after a reset. */
export type DeviceState = Readonly<Partial<DeviceSections>>;

export const DEVICE_STORE_DEFAULTS: Readonly<InitialSections> = {
  dataLoadList: [],
  subcardList: [],
  interfaceList: [],
  netPortList: [],
  cabinetList: { bcpList: [], rcfgxList: [] },
  layerList: [],
  screenList: [],
  presetList: [],
  layerPresetList: [],
  layerInPreset: [],
  fiberList: [],
  canvasList: [],
  tbarData: [],
  pictureList: [],
  osdTemplateList: [],
  osdFontList: [],
  cabinetLibraryList: [],
  mvrTemplateList: [],
  subScreenList: [],
  sourceEchoSwitch: OnOff.on,
};

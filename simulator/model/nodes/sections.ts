import type { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import type { PluginState } from '../../../web/veskos/foundation/enums/plugins';
import type { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { PtpStatus } from '../../../web/veskos/foundation/enums/synchronisation';
import type { FactoryResetStatus } from '../../../web/veskos/foundation/enums/tasks';
import type {
  DeviceRecord,
  ProjectRecord,
  SubcardRecord,
  SubcardSettingState,
} from '../../../web/veskos/foundation/types/device';
import type {
  DeviceAccount,
  PowerSupply,
  UpgradeProgressItem,
} from '../../../web/veskos/foundation/types/deviceMaintenance';
import type {
  CentralCommand,
  DanteInfo,
  GenlockInfo,
  NeutralEntry,
  ScreenBackup,
  SerialPortSettings,
  UniformControl,
  VpuBorrowRelation,
} from '../../../web/veskos/foundation/types/deviceSettings';
import type { AssessPluginFault } from './assessPlugin';
import type { DescriptionChanges } from './description';
import type { PortSettings } from './devicePort';

/** A card. Its connectors are the entries of the interface list that lie in its slot. */
export type Subcard = Omit<SubcardRecord, 'connectors'>;

export interface DeviceWork {
  id: number;
  status: DeviceBusinessState;
  subStatus: DeviceBusinessState[];
  /** The screens that change. Without any, the work is on the device as a whole. */
  screenIds: number[];
}

export interface NodeSections {
  /** The record of the device, without what follows from other fields. `toDeviceRecord` adds that. */
  baseInfo: Omit<DeviceRecord, 'general' | 'subcards' | 'connectUrl' | 'ethernet'>;
  subcardList: Subcard[];
  networkPort: PortSettings;
  neutral: NeutralEntry;
  /** Whether a process of its own plays the device. The device is there only as long as that runs. */
  isVirtual?: boolean;
  /**
   * Whether the device refuses changes while it does anything else, and a request for several devices when one of them
   * cannot carry it out. Nobody knows how strict the real ones are.
   */
  isStrict?: boolean;
  /** What the device does now, the oldest first. Its record tells of that. */
  works?: DeviceWork[];
  descriptionChanges?: DescriptionChanges;
  assessPluginFault?: AssessPluginFault;
  /** The path of the preview stream, once it has moved. */
  echoPath?: string;
  /** Who controls the device. All pages count as one console, so that a reload does not lock it out. */
  occupant: 'nobody' | 'console' | 'otherController';
  /** How far the device's clock is ahead of the computer's. */
  clockInfo: { offsetMs: number; zone: string };
  /** The genlock settings. They are changed through `genlock.ts`, which also works out the lock. */
  genlockInfo: GenlockInfo;
  /** The device that gives this one its timing, over a cable that has nothing to do with Link groups. */
  cascade?: { previousSn: string; ptpStatus: PtpStatus };
  /** What fails in a self-check, by slot and kind. */
  checkFaults?: { slotId: number; type: number }[];
  /** Whether the next change of the layer specification fails. */
  failsLayerMode?: boolean;
  /** The states of the cards that have been set since the device started. */
  cardStates?: SubcardSettingState[];
  vpu: { relations: VpuBorrowRelation[] };
  backupDeviceScreen: ScreenBackup[];
  danteInfo: DanteInfo;
  powers: PowerSupply[];
  serialPort: SerialPortSettings;
  centralCommands: CentralCommand[];
  /** The newest commands that went out through the port, the last one at the end. */
  sentCommands: string[];
  /** The progress of the running upgrade, or the outcome of the last one. */
  upgradeProgress: UpgradeProgressItem[];
  /** Whether the running upgrade has stopped, and says nothing more. */
  isUpgradeStalled?: boolean;
  /** The people who may log in beside the user "admin". */
  accounts: (DeviceAccount & { password: string })[];
  /** Whether a login is needed to work with the device. */
  loginControl: OnOff;
  /** The companion plug-in. During an upgrade `status` is the old one. After a start it runs from `runsFromMs` on. */
  plugin: { status: PluginState; upgradeStartedAtMs?: number; runsFromMs?: number };
  /** How the next start or upgrade of the plug-in ends. */
  pluginFault?: PluginState;
}

export interface Project extends Omit<ProjectRecord, 'snList'> {
  uniformControl?: { updateTime: number; advanceCtrl: UniformControl[] };
}

export interface NodeServiceSections {
  /** All projects. Which one a device belongs to, it says itself. */
  projects: Project[];
  /** How far the service's clock is from that of this machine. */
  clockShiftMs?: number;
  /** How the last factory reset ended. */
  factoryReset?: FactoryResetStatus;
}

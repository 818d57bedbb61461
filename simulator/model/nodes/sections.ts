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

/** Its connectors are the entries of the interface list that lie in its slot. */
export type Subcard = Omit<SubcardRecord, 'connectors'>;

export interface NodeSections {
  /** What can be worked out from other fields is not kept here; `toDeviceRecord` adds it. */
  baseInfo: Omit<DeviceRecord, 'general' | 'subcards' | 'connectUrl' | 'ethernet'>;
  subcardList: Subcard[];
  networkPort: PortSettings;
  neutral: NeutralEntry;
  /** A process of its own plays the device. It is there only as long as that process runs. */
  isVirtual?: boolean;
  descriptionChanges?: DescriptionChanges;
  assessPluginFault?: AssessPluginFault;
  /** Of the preview stream, once it has moved. */
  echoPath?: string;
  /** All pages of this service are one console, so that a reload does not lock it out of its own devices. */
  occupant: 'nobody' | 'console' | 'otherController';
  /** How far the device's clock is ahead of the computer's. */
  clockInfo: { offsetMs: number; zone: string };
  /** Changed through `genlock.ts`, which also works out the lock. */
  genlockInfo: GenlockInfo;
  /** The device from which it takes its timing, by a cable that has nothing to do with Link groups. */
  cascade?: { previousSn: string; ptpStatus: PtpStatus };
  /** What fails in a self-check, by slot and kind. */
  checkFaults?: { slotId: number; type: number }[];
  /** The next change of the layer specification fails. */
  failsLayerMode?: boolean;
  /** Of the cards that have been set since the device started. */
  cardStates?: SubcardSettingState[];
  vpu: { relations: VpuBorrowRelation[] };
  backupDeviceScreen: ScreenBackup[];
  danteInfo: DanteInfo;
  powers: PowerSupply[];
  serialPort: SerialPortSettings;
  centralCommands: CentralCommand[];
  /** The newest commands that went out through the port, the last one at the end. */
  sentCommands: string[];
  /** Of the running upgrade, or the outcome of the last one. */
  upgradeProgress: UpgradeProgressItem[];
  /** The running upgrade has stopped, and says nothing more. */
  isUpgradeStalled?: boolean;
  /** The people who may log in beside the user "admin". */
  accounts: (DeviceAccount & { password: string })[];
  /** Whether a login is needed to work with the device. */
  loginControl: OnOff;
  /** During an upgrade `status` is still the one from before it. A plug-in that was started runs from `runsFromMs` on. */
  plugin: { status: PluginState; upgradeStartedAtMs?: number; runsFromMs?: number };
  /** How the next start or upgrade of the plug-in ends. */
  pluginFault?: PluginState;
}

export interface Project extends Omit<ProjectRecord, 'snList'> {
  uniformControl?: { updateTime: number; advanceCtrl: UniformControl[] };
}

export interface NodeServiceSections {
  /** A device names its project itself. */
  projects: Project[];
  /** How far the service's clock is from that of this machine. */
  clockShiftMs?: number;
  /** How the last one ended. */
  factoryReset?: FactoryResetStatus;
}

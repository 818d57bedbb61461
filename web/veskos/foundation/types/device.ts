import type {
  DEVICE,
  FIBER,
  LINK_INFO,
  NETWORK_PORT_LINK,
  PROJECT,
  PTP,
  SUBCARD,
} from '../../api/contract/records/deviceShapes';
import type { Of } from '../../api/contract/records/shape';
import type { SubcardSettingStatus, SubcardSettingType } from '../enums/cards';
import type { DeviceBusinessState } from '../enums/device';
import type { ConnectorBackupRole } from '../enums/deviceData';
import type { MachineTestState, UsbLinkState, UsbPosition } from '../enums/diagnostics';
import type { InterfaceType } from '../enums/interface';
import type { InterfaceRecord } from './interface';

/** An interface in the list of its card. */
export interface SubcardConnector
  extends Pick<InterfaceRecord, 'interfaceId' | 'interfaceIdObj' | 'general' | 'auxiliaryInfo' | 'state'> {
  slotId: number;
  /** The `connectorId` of the interface. */
  index: number;
  type: InterfaceType;
  workMode: ConnectorBackupRole;
}

export type PtpGroup = Of<typeof PTP>;
export type SubcardRecord = Of<typeof SUBCARD>;

/** Whether a card is still applying a setting. */
export interface SubcardSettingState {
  slotId: number;
  modelId: number;
  status: SubcardSettingStatus;
  type?: SubcardSettingType;
}

export type NetworkPortLink = Of<typeof NETWORK_PORT_LINK>;

export interface UsbLink {
  usbIdObj: { slotId: number; connectorId: number; type: InterfaceType };
  linkState: UsbLinkState;
  /** The place of the port. Older devices report neither this field nor the next. */
  position?: UsbPosition;
  /** The state of the test in the factory. */
  machineTestState?: MachineTestState;
}

export type FiberPort = Of<typeof FIBER>;
export type DeviceLinkInfo = Of<typeof LINK_INFO>;
export type DeviceRecord = Of<typeof DEVICE>;

export interface BlockStateInfo {
  deviceStatus: DeviceBusinessState;
  deviceSubStatus: DeviceBusinessState[];
  /** The progress of an upgrade, in per cent. */
  progress?: number;
  /** The result code of the running operation. */
  status?: number;
}

export type ProjectRecord = Of<typeof PROJECT>;

import { DEFAULT_NODE_ID } from '../../../foundation/config/defaultNodeId';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import type {
  DeviceLinkInfo,
  DeviceRecord,
  FiberPort,
  NetworkPortLink,
  ProjectRecord,
  PtpGroup,
  SubcardConnector,
  SubcardRecord,
} from '../../../foundation/types/device';
import type { FirmwarePart, NodeStatus, PowerSupply, SelfCheckInfo } from '../../../foundation/types/deviceMaintenance';
import type {
  CentralCommand,
  DanteInfo,
  DeviceLinkStatus,
  GenlockInfo,
  OneCtrlMultiEntry,
  SerialPortSettings,
  VpuBorrowRelation,
} from '../../../foundation/types/deviceSettings';
import type { CameraCell, EchoEntry } from '../../../foundation/types/echo';
import { CONNECTOR_PLACE, RECTANGLE } from './commonShapes';
import { ANYTHING, ID, KEY_TEXT, oneOrManyOf, optional, repeating, type Shape, shapeOf } from './shape';

const WHOLE_CONNECTOR = shapeOf<SubcardConnector>({
  interfaceId: ID,
  interfaceIdObj: CONNECTOR_PLACE,
  general: { name: '' },
  auxiliaryInfo: {
    alias: '',
    connectorInfo: { type: 0, interfaceType: 0, capacity: 0, workMode: 0, copyInfo: ANYTHING, subCardModelId: 0 },
    group: { id: 0, physicalGroupId: 0 },
    screenInfo: ANYTHING,
  },
  state: 0,
  slotId: 0,
  index: 0,
  type: 0,
  workMode: 0,
});

const CONNECTOR = repeating(WHOLE_CONNECTOR, {
  slotId: ['interfaceIdObj', 'slotId'],
  index: ['interfaceIdObj', 'connectorId'],
  type: ['auxiliaryInfo', 'connectorInfo', 'type'],
  workMode: ['auxiliaryInfo', 'connectorInfo', 'workMode'],
});

const PTP = shapeOf<PtpGroup>({
  groupId: 0,
  syncEnable: 0,
  region: 0,
  masterSlaveSetup: ANYTHING,
  notifyMessageInterval: 0,
  syncMessageInterval: 0,
  delayMessageInterval: 0,
  syncStatus: 0,
  masterClockId: '',
  timeDiff: 0,
});

export const SUBCARD = shapeOf<SubcardRecord>({
  // Slots are counted from 0.
  slotId: 0,
  modelId: 0,
  name: '',
  cardType: 0,
  online: 0,
  boardId: optional<number>(0),
  version: ANYTHING,
  mode: optional<number>(0),
  connectors: optional([CONNECTOR]),
  // The clocks of the card. Input cards have one, and send it without a list.
  ptpInfo: { ...oneOrManyOf<PtpGroup>(PTP), absent: undefined } as Shape<PtpGroup[] | undefined>,
  nmos: ANYTHING,
  fecEnable: optional<number>(0),
  igmpVersion: optional<number>(0),
});

/** The clocks of a card, as it reports them. */
export const CARD_CLOCKS = shapeOf<{ slotId: number; ptpInfo: PtpGroup | PtpGroup[] }>({
  ...{ slotId: 0, ptpInfo: oneOrManyOf<PtpGroup>(PTP) },
});

/** The fields of a card's state. They are no shape yet, since they are also a part of larger records. */
export const SUBCARD_STATE = { slotId: 0, modelId: 0, status: 0, type: optional<number>(0) };

const FIBER = shapeOf<FiberPort>({
  fiberPortId: ID,
  fiberPortIdObj: CONNECTOR_PLACE,
  state: 0,
  loopSwitch: 0,
  workMode: 0,
});

const LINK_INFO = shapeOf<DeviceLinkInfo>({
  linkId: '',
  mode: 0,
  groupInfo: {
    linkName: '',
    groupDevices: [{ sn: KEY_TEXT, modelId: 0, version: '', deviceName: '', ip: '' }],
    linkCardBoardId: 0,
  },
});

export const NETWORK_PORT_LINK = shapeOf<NetworkPortLink>({ networkportIdObj: CONNECTOR_PLACE, linkState: 0 });

/** A device as the service lists it. */
export const DEVICE = shapeOf<DeviceRecord>({
  // The serial number is not required, because a device that reports its own record names itself in the header.
  sn: '',
  ip: '',
  port: 0,
  protocol: '',
  connectUrl: '',
  deviceName: '',
  general: { name: '' },
  modelId: 0,
  nodeId: DEFAULT_NODE_ID,
  seriesType: 0,
  type: optional<number>(0),
  sort: optional<number>(0),
  mode: optional<{ workMode: number }>({ workMode: 0 }),
  layerMode: 0,
  version: '',
  dataVersion: ANYTHING,
  versionMatching: { serverVersion: '', minMatchingVersion: '' },
  status: DeviceBusinessState.businessFree,
  subStatus: [0],
  online: 0,
  projectInfo: { identify: '' },
  mac: '',
  ethernet: { ethernet: { infos: [{ mac: '' }] } },
  network: [NETWORK_PORT_LINK],
  usb: ANYTHING,
  neutral: ANYTHING,
  subcards: [SUBCARD],
  location: 0,
  deviceBeacon: 0,
  mapping: optional<number>(0),
  freeze: optional<number>(0),
  blackScreen: optional<number>(0),
  dynamicRangConversion: optional<{ enable: number }>({ enable: 0 }),
  senderCapacityInfo: optional<NonNullable<DeviceRecord['senderCapacityInfo']>>({
    capacity: optional<number>(0),
    topologyRouteMode: 0,
  }),
  bitRate: optional<number>(0),
  yuvCompatibility: optional<number>(0),
  fibers: optional([FIBER]),
  linkInfo: optional(LINK_INFO),
  linkIOStatus: optional<number[]>([0]),
  deviceBackup: optional<NonNullable<DeviceRecord['deviceBackup']>>({ master: { sn: '' }, slave: [{ sn: KEY_TEXT }] }),
  fadeLever: optional<number>(0),
  authorInfo: ANYTHING,
});

export const PROJECT = shapeOf<ProjectRecord>({ identify: KEY_TEXT, name: '', snList: [''] });

export const POWER_SUPPLY = shapeOf<PowerSupply>({ customId: '', index: 0, iSignal: 0, voltage: 0 });

export const NODE_STATUS = shapeOf<NodeStatus>({
  status: DeviceBusinessState.businessFree,
  subStatus: [0],
  devicestateInfo: [{ slotId: 0, status: [{ type: 0, index: 0, value: 0, state: 0 }] }],
  monitorStatus: { powers: [POWER_SUPPLY] },
  netports: [{ netPortId: 0, fiberPortId: 0, linkState: 0, backupState: 0 }],
});

export const FIRMWARE_PART = shapeOf<FirmwarePart>({ slotId: 0, modelId: 0, version: '', section: [{ version: '' }] });

/** The parts of a self-check. They are no shape yet, since they are also a part of larger records. */
export const SELF_CHECK_PARTS = [{ slotId: 0, section: [{ type: 0, index: 0, name: '', state: 0 }] }] as const;

export const SELF_CHECK = shapeOf<SelfCheckInfo>({ checkType: 0, modelId: 0, parts: SELF_CHECK_PARTS });

const GENLOCK_SETTING = {
  genlock: { type: 0, frame: 0, phase: ANYTHING, interfaceId: optional<number>(0) },
  extGenlock: { frame: 0 },
  genlockOut: optional<number>(0),
};

export const GENLOCK_INFO = shapeOf<GenlockInfo>(GENLOCK_SETTING);

export const GENLOCK = shapeOf<GenlockInfo & { genlockStatus: number }>({ ...GENLOCK_SETTING, genlockStatus: 0 });

/** Whether the devices of one model switch in step. */
export const UNIFORM_CONTROL = shapeOf<OneCtrlMultiEntry>({
  modelId: ID,
  nodeId: 0,
  updateTime: 0,
  advanceCtrl: [{ enable: 0, master: '' }],
  isSupportSelectMaster: optional<number>(0),
});

/** How a device is cascaded. What follows from the records of all devices together, the page works out itself. */
export const LINK_STATUS = shapeOf<DeviceLinkStatus>({ sn: KEY_TEXT, ptpStatus: 0, previousDeviceIps: [''] });

/** A loan between cards, as a device tells it. One that does not say that it is valid is broken. */
export const VPU_RELATION = shapeOf<VpuBorrowRelation>({
  slotId: 0,
  mode: 0,
  relatedSlotId: 0,
  valid: shapeOf<number>(0),
});

export const DANTE = shapeOf<DanteInfo>({
  danteStatus: 0,
  danteId: '',
  danteVersion: '',
  softwareVersion: '',
  bootVersion: '',
  danteMode: 0,
  netCapability: 0,
});

/** The settings of a serial port. No port works with a speed or bits of zero, so these are never left out. */
export const SERIAL_PORT = shapeOf<SerialPortSettings>({
  baudRate: 9600,
  dataBits: 8,
  parity: 0,
  stopBits: 1,
  waitTime: 0,
});

export const CENTRAL_COMMAND = shapeOf<CentralCommand>({
  id: ID,
  name: '',
  type: 0,
  cmd: '',
  comOutInfo: ANYTHING,
});

/** One preview stream. Without its address it cannot be played. */
export const ECHO_ENTRY = shapeOf<EchoEntry>({
  index: 0,
  id: 0,
  url: KEY_TEXT,
  width: 0,
  height: 0,
  echoLayout: [
    {
      source: { sourceType: 0, sourceId: 0, ipcLayout: optional<CameraCell[]>([{ channelId: 0, decodeId: 0 }]) },
      window: RECTANGLE,
    },
  ],
});

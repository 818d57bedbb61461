import { DEFAULT_NODE_ID } from '../../../foundation/config/defaultNodeId';
import type { DanteMode, DanteNetCapability, DanteStatus } from '../../../foundation/enums/audio';
import type {
  IgmpVersion,
  SubcardOnlineState,
  SubcardType,
  VpuBorrowMode,
  VpuValidity,
} from '../../../foundation/enums/cards';
import type { FadeLever } from '../../../foundation/enums/deskConfig';
import type {
  DeviceOnlineState,
  DeviceSeriesType,
  DeviceSort,
  DeviceType,
  DeviceWorkMode,
  LayerMode,
  LinkMode,
  ModelId,
} from '../../../foundation/enums/device';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import type { SelfCheckType, SelfTestState } from '../../../foundation/enums/diagnostics';
import type { InterfaceType, LinkState } from '../../../foundation/enums/interface';
import type { CommandContentType, FiberState, PortWorkMode } from '../../../foundation/enums/ports';
import type { OnOff } from '../../../foundation/enums/screen';
import type { LayerSourceType } from '../../../foundation/enums/source';
import type { GenlockSourceKind, PtpStatus, PtpSyncStatus } from '../../../foundation/enums/synchronisation';
import type { PtpGroup, SubcardConnector, UsbLink } from '../../../foundation/types/device';
import type { NeutralEntry } from '../../../foundation/types/deviceSettings';
import { CONNECTOR_PLACE, RECTANGLE } from './commonShapes';
import { ANYTHING, anything, ID, KEY_TEXT, oneOrManyOf, optional, repeating, type Shape, shapeOf } from './shape';

const WHOLE_CONNECTOR: Shape<SubcardConnector> = shapeOf({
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

export const PTP = shapeOf({
  groupId: 0,
  syncEnable: 0 as OnOff,
  /** The PTP domain. */
  region: 0,
  masterSlaveSetup: anything<string | number>(),
  notifyMessageInterval: 0,
  syncMessageInterval: 0,
  delayMessageInterval: 0,
  /** The state of the synchronisation. This field and the next two are measured, and cannot be set. */
  syncStatus: 0 as PtpSyncStatus,
  masterClockId: '',
  /** The time difference in nanoseconds. */
  timeDiff: 0,
});

export const SUBCARD = shapeOf({
  // Slots are counted from 0.
  slotId: 0,
  /** The model of the card, which may be missing in `BoardModelId`. */
  modelId: 0,
  name: '',
  cardType: 0 as SubcardType,
  online: 0 as SubcardOnlineState,
  boardId: optional(0),
  /** The version of the card's software. Missing while it is that of the device. */
  version: anything<string | undefined>(),
  mode: optional(0),
  connectors: optional([CONNECTOR]),
  /**
   * The PTP settings, one for each clock of the card. Input cards have one clock, and send it without a list. Only cards
   * that carry IP streams have this field and the next three.
   */
  ptpInfo: { ...oneOrManyOf(PTP), absent: undefined } as Shape<PtpGroup[] | undefined>,
  nmos: anything<{ controlInterface: string | number; registerMode: string | number } | undefined>(),
  fecEnable: optional(0 as OnOff),
  igmpVersion: optional(0 as IgmpVersion),
});

/** The clocks of a card, as it reports them. */
export const CARD_CLOCKS = shapeOf({ slotId: 0, ptpInfo: oneOrManyOf(PTP) });

/** The fields of a card's state. They are no shape yet, since they are also a part of larger records. */
export const SUBCARD_STATE = { slotId: 0, modelId: 0, status: 0, type: optional(0) };

export const FIBER = shapeOf({
  fiberPortId: ID,
  fiberPortIdObj: CONNECTOR_PLACE,
  state: 0 as FiberState,
  loopSwitch: 0 as OnOff,
  workMode: 0 as PortWorkMode,
});

/** A group of devices that share their inputs. Every member has the whole record. */
export const LINK_INFO = shapeOf({
  linkId: '',
  mode: 0 as LinkMode,
  groupInfo: {
    linkName: '',
    groupDevices: [{ sn: KEY_TEXT, modelId: 0 as ModelId, version: '', deviceName: '', ip: '' }],
    linkCardBoardId: 0,
  },
});

export const NETWORK_PORT_LINK = shapeOf({ networkportIdObj: CONNECTOR_PLACE, linkState: 0 as LinkState });

/** A device as the service lists it. */
export const DEVICE = shapeOf({
  // The serial number is not required, because a device that reports its own record names itself in the header.
  sn: '',
  ip: '',
  port: 0,
  protocol: '',
  /** The base address of the device's own service. */
  connectUrl: '',
  deviceName: '',
  general: { name: '' },
  modelId: 0 as ModelId,
  nodeId: DEFAULT_NODE_ID,
  seriesType: 0 as DeviceSeriesType,
  /** The type of the device. The small device has no type, sort or work mode. */
  type: optional(0 as DeviceType),
  sort: optional(0 as DeviceSort),
  mode: optional({ workMode: 0 as DeviceWorkMode }),
  layerMode: 0 as LayerMode,
  version: '',
  /** The version of the device's database. */
  dataVersion: anything<string | undefined>(),
  versionMatching: { serverVersion: '', minMatchingVersion: '' },
  status: DeviceBusinessState.businessFree,
  subStatus: [0 as DeviceBusinessState],
  online: 0 as DeviceOnlineState,
  /** The project to which the device belongs. The id is empty without one. */
  projectInfo: { identify: '' },
  mac: '',
  ethernet: { ethernet: { infos: [{ mac: '' }] } },
  network: [NETWORK_PORT_LINK],
  /** The USB ports. They are read separately, because the device's own record lacks them. */
  usb: anything<UsbLink[] | undefined>(),
  /** The name under which the device is sold. It is read separately, too. */
  neutral: anything<NeutralEntry | undefined>(),
  subcards: [SUBCARD],
  /** Whether the outputs show their own names. */
  location: 0 as OnOff,
  deviceBeacon: 0 as OnOff,
  /** Whether the cabinets show their numbers. Not every device reports this field and the next two. */
  mapping: optional(0 as OnOff),
  freeze: optional(0 as OnOff),
  blackScreen: optional(0 as OnOff),
  /** The conversion between HDR formats. */
  dynamicRangConversion: optional({ enable: 0 as OnOff }),
  /** The settings for sending to LED cabinets. Only devices that do so have this field and the next three. */
  senderCapacityInfo: optional({
    capacity: optional(0),
    topologyRouteMode: 0 as OnOff,
  }),
  bitRate: optional(0),
  yuvCompatibility: optional(0 as OnOff),
  fibers: optional([FIBER]),
  linkInfo: optional(LINK_INFO),
  /** The state of each LINK port: 1 with a cable, 0 without one, and any other number for a fault. */
  linkIOStatus: optional([0]),
  deviceBackup: optional({ master: { sn: '' }, slave: [{ sn: KEY_TEXT }] }),
  /** The lever that a small console uses. */
  fadeLever: optional(0 as FadeLever),
  /** The device's licence, kept as it was reported. */
  authorInfo: anything<Record<string, unknown> | undefined>(),
});

export const PROJECT = shapeOf({ identify: KEY_TEXT, name: '', snList: [''] });

export const POWER_SUPPLY = shapeOf({
  customId: '',
  index: 0,
  /** Whether the power supply has mains power: 1 if so. */
  iSignal: 0,
  voltage: 0 as SelfTestState,
});

export const NODE_STATUS = shapeOf({
  status: DeviceBusinessState.businessFree,
  subStatus: [0 as DeviceBusinessState],
  devicestateInfo: [
    { slotId: 0, status: [{ type: 0 as InterfaceType, index: 0, value: 0, state: 0 as SelfTestState }] },
  ],
  monitorStatus: { powers: [POWER_SUPPLY] },
  netports: [{ netPortId: 0, fiberPortId: 0, linkState: 0, backupState: 0 }],
});

export const FIRMWARE_PART = shapeOf({
  slotId: 0,
  modelId: 0,
  version: '',
  section: [{ version: '' }],
});

/** The parts of a self-check. They are no shape yet, since they are also a part of larger records. */
export const SELF_CHECK_PARTS = [
  {
    slotId: 0,
    /** The items that the device checks on the card. */
    section: [
      {
        type: 0,
        index: 0,
        name: '',
        state: 0 as SelfTestState,
        /** The measured value, if there is a number. */
        value: anything<string | undefined>(),
      },
    ],
  },
];

export const SELF_CHECK = shapeOf({ checkType: 0 as SelfCheckType, modelId: 0 as ModelId, parts: SELF_CHECK_PARTS });

const GENLOCK_SETTING = {
  genlock: {
    type: 0 as GenlockSourceKind,
    /** The internal rate in hundredths of a hertz. */
    frame: 0,
    /** The phase, in the form in which the settings page sends it. */
    phase: anything<unknown>(),
    /** The input that gives the reference signal, if the type is `interface`. */
    interfaceId: optional(0),
  },
  /** The rate at the genlock input. 0 means no signal. */
  extGenlock: { frame: 0 },
  /** Whether the device passes its reference signal on at the genlock output. Not every device reports this. */
  genlockOut: optional(0 as OnOff),
};

export const GENLOCK_INFO = shapeOf(GENLOCK_SETTING);

export const GENLOCK = shapeOf({ ...GENLOCK_SETTING, genlockStatus: 0 });

/** Whether the devices of one model switch in step, as one of them reports it. */
export const UNIFORM_CONTROL = shapeOf({
  modelId: ID as Shape<ModelId>,
  nodeId: 0,
  updateTime: 0,
  advanceCtrl: [{ enable: 0, master: '' }],
  /** Whether the leading device can be chosen. If this is missing, the description of the model decides. */
  isSupportSelectMaster: optional(0 as OnOff),
});

/**
 * The connections of a device with others in a cascade, as it reports them. What follows from the records of all devices
 * together, the page works out itself.
 */
export const LINK_STATUS = shapeOf({
  sn: KEY_TEXT,
  ptpStatus: 0 as PtpStatus,
  /** The addresses of the devices from which this one takes its timing. */
  previousDeviceIps: [''],
});

/** A loan between cards, as a device tells it. One that does not say that it is valid is broken. */
export const VPU_RELATION = shapeOf({
  slotId: 0,
  mode: 0 as VpuBorrowMode,
  relatedSlotId: 0,
  /** Whether the loan is valid. Only the device reports this, so requests leave it out. */
  valid: shapeOf(0) as Shape<VpuValidity | undefined>,
});

export const DANTE = shapeOf({
  danteStatus: 0 as DanteStatus,
  danteId: '',
  danteVersion: '',
  softwareVersion: '',
  bootVersion: '',
  danteMode: 0 as DanteMode,
  netCapability: 0 as DanteNetCapability,
});

/** The settings of a serial port. No port works with a speed or bits of zero, so these are never left out. */
export const SERIAL_PORT = shapeOf({
  baudRate: 9600,
  dataBits: 8,
  parity: 0,
  stopBits: 1,
  waitTime: 0,
});

/** The commands that the device can send to other equipment through its serial port. */
export const CENTRAL_COMMAND = shapeOf({
  id: ID,
  name: '',
  type: 0 as CommandContentType,
  cmd: '',
  comOutInfo: anything<unknown>(),
});

/** A preview stream: a picture that shows many sources, each in its window. Without its address it cannot be played. */
export const ECHO_ENTRY = shapeOf({
  index: 0,
  /** The number of the stream, equal to `index`. */
  id: 0,
  /** The address of the stream: a WebSocket address, or a path on the device's own address. */
  url: KEY_TEXT,
  width: 0,
  height: 0,
  echoLayout: [
    {
      source: {
        sourceType: 0 as LayerSourceType,
        sourceId: 0,
        /** The cells of a picture that is split between IP cameras. */
        ipcLayout: optional([
          {
            channelId: 0,
            /** The decoder that shows the channel. */
            decodeId: 0,
          },
        ]),
      },
      /** The window in pixels of the stream's picture. */
      window: RECTANGLE,
    },
  ],
});

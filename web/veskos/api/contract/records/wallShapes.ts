import type { LinkState } from '../../../foundation/enums/interface';
import type { AlarmKind, AlarmLevel } from '../../../foundation/enums/monitoring';
import type { NetPortMode } from '../../../foundation/enums/ports';
import type { OnOff } from '../../../foundation/enums/screen';
import { RECTANGLE } from './commonShapes';
import { ID, KEY_TEXT, optional, shapeOf } from './shape';

/** A cabinet on a canvas. */
export const PLACED_CABINET = shapeOf({
  cabinetID: ID,
  /** The cabinet's position relative to the canvas. */
  cabinetPosition: { x: 0, y: 0 },
  /** The size of the cabinet as it hangs. After a quarter turn, width and height are exchanged. */
  cabinetSize: { width: 0, height: 0 },
  /** The angle in degrees. */
  angle: 0,
});

/** The picture area of a sending card, with the cabinets on it. */
export const CANVAS = shapeOf({
  /** The canvas's id, which is unique only within its device. */
  canvasID: ID,
  slotID: 0,
  canvasIndex: 0,
  canvasSize: { canvasWidth: 0, canvasHeight: 0, maxFrameRate: 0, isCustomResolution: 0 as OnOff },
  canvasPosition: { x: 0, y: 0 },
  /** How far the cabinets reach from the origin: 0 without cabinets, negative if one lies before the origin. */
  realCabinetRect: { width: 0, height: 0 },
  /** The bounding box of the cabinets. */
  correctCabinetRect: RECTANGLE,
  topologyList: [PLACED_CABINET],
  isOnline: false,
});

/** The part of an LED screen that one device shows. With an empty guid it holds the canvases that are free. */
export const LED_SHARE = shapeOf({
  guid: '',
  sn: KEY_TEXT,
  screenId: 0,
  canvasInfoList: [CANVAS],
  subScreenList: [
    {
      id: ID,
      screenGuid: '',
      general: { name: '' },
      /** The window, measured from the corner of the screen. */
      window: RECTANGLE,
      /** The cabinets that the window touches. */
      cabinetInfo: [{ cabinetID: ID }],
    },
  ],
  /** All network ports of the device. */
  netPortList: [
    {
      netportID: ID,
      /** The number of the port, counted from 0. */
      netportIndex: 0,
      netPortMode: 0 as NetPortMode,
      /** The fibre port to which the network port belongs, or 0 for a port of the device itself. */
      fiberPortId: 0,
      linkState: 0 as LinkState,
      /** Whether the port is the backup of another one. */
      backupState: 0 as OnOff,
      /** The load of the port in per cent. */
      useRatio: 0,
    },
  ],
});

export const CABINET_GROUP = shapeOf({
  deviceSn: KEY_TEXT,
  /** The guid of the screen. */
  guid: '',
  groupId: ID,
  name: '',
  color: '',
  cabinetIDs: [ID],
});

const COUNTS = { error: 0, warning: 0 };

/** The alarms of one device. A report contains only the new records, and the cabinets whose counts have changed. */
export const MONITOR_ALARM = shapeOf({
  sn: KEY_TEXT,
  monitorAlarmInfo: {
    records: [
      {
        /** The record's id, which is unique within its device. */
        id: 0,
        /** The time in milliseconds since 1970. */
        time: 0,
        kind: '' as AlarmKind,
        level: '' as AlarmLevel,
        /** The measured value, in degrees Celsius, volts or bit errors. */
        value: 0,
        /** The cabinet with the fault. Without this field and the next, the fault is in the device itself. */
        cabinetID: optional(0),
        netportID: optional(0),
      },
    ],
    /** The faults of the cabinets. A cabinet without an entry has none. */
    cabinetStates: [
      {
        /** The id of the cabinet. */
        id: ID,
        abnormalStatus: { temperature: COUNTS, voltage: COUNTS, errorBit: COUNTS },
      },
    ],
  },
  /** The values that the device monitors. Reports leave them out. */
  settings: optional({ isErrorBitOn: false, isFanOn: false }),
});

import type { MonitorAlarm } from '../../../foundation/types/monitoring';
import type { CabinetGroupRecord, CanvasInfo, LedScreenShare, PlacedCabinet } from '../../../foundation/types/topology';
import { RECTANGLE } from './commonShapes';
import { ID, KEY_TEXT, optional, shapeOf } from './shape';

export const PLACED_CABINET = shapeOf<PlacedCabinet>({
  cabinetID: ID,
  cabinetPosition: { x: 0, y: 0 },
  cabinetSize: { width: 0, height: 0 },
  angle: 0,
});

export const CANVAS = shapeOf<CanvasInfo>({
  canvasID: ID,
  slotID: 0,
  canvasIndex: 0,
  canvasSize: { canvasWidth: 0, canvasHeight: 0, maxFrameRate: 0, isCustomResolution: 0 },
  canvasPosition: { x: 0, y: 0 },
  realCabinetRect: { width: 0, height: 0 },
  correctCabinetRect: RECTANGLE,
  topologyList: [PLACED_CABINET],
  isOnline: false,
});

/** One device's share of an LED screen. With an empty guid it holds the canvases that are free. */
export const LED_SHARE = shapeOf<LedScreenShare>({
  guid: '',
  sn: KEY_TEXT,
  screenId: 0,
  canvasInfoList: [CANVAS],
  subScreenList: [
    { id: ID, screenGuid: '', general: { name: '' }, window: RECTANGLE, cabinetInfo: [{ cabinetID: ID }] },
  ],
  netPortList: [
    { netportID: ID, netportIndex: 0, netPortMode: 0, fiberPortId: 0, linkState: 0, backupState: 0, useRatio: 0 },
  ],
});

export const CABINET_GROUP = shapeOf<CabinetGroupRecord>({
  deviceSn: KEY_TEXT,
  guid: '',
  groupId: ID,
  name: '',
  color: '',
  cabinetIDs: [ID],
});

const COUNTS = { error: 0, warning: 0 };

export const MONITOR_ALARM = shapeOf<MonitorAlarm>({
  sn: KEY_TEXT,
  monitorAlarmInfo: {
    records: [
      {
        ...{ id: 0, time: 0, kind: '', level: '', value: 0 },
        ...{ cabinetID: optional<number>(0), netportID: optional<number>(0) },
      },
    ],
    cabinetStates: [{ id: ID, abnormalStatus: { temperature: COUNTS, voltage: COUNTS, errorBit: COUNTS } }],
  },
  settings: optional<NonNullable<MonitorAlarm['settings']>>({ isErrorBitOn: false, isFanOn: false }),
});

import type { Rectangle } from '../../../common/geometry/shapes';
import type { LinkState } from '../enums/interface';
import type { NetPortMode } from '../enums/ports';
import type { OnOff } from '../enums/screen';

/** A cabinet on a canvas. */
export interface PlacedCabinet {
  cabinetID: number;
  /** The cabinet's position relative to the canvas. */
  cabinetPosition: { x: number; y: number };
  /** The size of the cabinet as it hangs. After a quarter turn, width and height are exchanged. */
  cabinetSize: { width: number; height: number };
  /** The angle in degrees. */
  angle: number;
}

/** The picture area of a sending card, with the cabinets on it. */
export interface CanvasInfo {
  /** The canvas's id, which is unique only within its device. */
  canvasID: number;
  slotID: number;
  canvasIndex: number;
  canvasSize: { canvasWidth: number; canvasHeight: number; maxFrameRate: number; isCustomResolution: OnOff };
  canvasPosition: { x: number; y: number };
  /** How far the cabinets reach from the origin: 0 without cabinets, negative if one lies before the origin. */
  realCabinetRect: { width: number; height: number };
  /** The bounding box of the cabinets. */
  correctCabinetRect: Rectangle;
  topologyList: PlacedCabinet[];
  isOnline: boolean;
}

export interface NetPortRecord {
  netportID: number;
  /** The number of the port, counted from 0. */
  netportIndex: number;
  netPortMode: NetPortMode;
  /** The fibre port to which the network port belongs, or 0 for a port of the device itself. */
  fiberPortId: number;
  linkState: LinkState;
  /** Whether the port is the backup of another one. */
  backupState: OnOff;
  /** The load of the port in per cent. */
  useRatio: number;
}

export interface SubScreenRecord {
  id: number;
  screenGuid: string;
  general: { name: string };
  /** The window, measured from the corner of the screen. */
  window: Rectangle;
  /** The cabinets that the window touches. */
  cabinetInfo: { cabinetID: number }[];
}

export interface CabinetGroupRecord {
  deviceSn: string;
  /** The guid of the screen. */
  guid: string;
  groupId: number;
  name: string;
  color: string;
  cabinetIDs: number[];
}

/** The part of an LED screen that one device shows. */
export interface LedScreenShare {
  guid: string;
  sn: string;
  screenId: number;
  canvasInfoList: CanvasInfo[];
  subScreenList: SubScreenRecord[];
  /** All network ports of the device. */
  netPortList: NetPortRecord[];
}

import type { Rectangle } from '../../../common/geometry/shapes';
import type { LinkState } from '../enums/interface';
import type { NetPortMode } from '../enums/ports';
import type { OnOff } from '../enums/screen';

/** A cabinet on a canvas. */
export interface PlacedCabinet {
  cabinetID: number;
  /** Relative to the canvas. */
  cabinetPosition: { x: number; y: number };
  /** As it hangs: after a quarter turn, width and height are exchanged. */
  cabinetSize: { width: number; height: number };
  /** In degrees. */
  angle: number;
}

/** The area that a sending card puts out, with the cabinets on it. */
export interface CanvasInfo {
  /** Unique per device only. */
  canvasID: number;
  slotID: number;
  canvasIndex: number;
  canvasSize: { canvasWidth: number; canvasHeight: number; maxFrameRate: number; isCustomResolution: OnOff };
  canvasPosition: { x: number; y: number };
  /** How far the cabinets reach from the origin. 0 without cabinets, negative when one lies before the origin. */
  realCabinetRect: { width: number; height: number };
  /** The bounding box of the cabinets. */
  correctCabinetRect: Rectangle;
  topologyList: PlacedCabinet[];
  isOnline: boolean;
}

export interface NetPortRecord {
  netportID: number;
  /** Counted from 0. */
  netportIndex: number;
  netPortMode: NetPortMode;
  /** 0 for a port of the device itself. */
  fiberPortId: number;
  linkState: LinkState;
  /** On while it stands by for another port. */
  backupState: OnOff;
  /** Its load in per cent. */
  useRatio: number;
}

export interface SubScreenRecord {
  id: number;
  screenGuid: string;
  general: { name: string };
  /** Measured from the corner of the screen. */
  window: Rectangle;
  /** The cabinets that the window touches. */
  cabinetInfo: { cabinetID: number }[];
}

export interface CabinetGroupRecord {
  deviceSn: string;
  /** Of its screen. */
  guid: string;
  groupId: number;
  name: string;
  color: string;
  cabinetIDs: number[];
}

/** One device's share of an LED screen. */
export interface LedScreenShare {
  guid: string;
  sn: string;
  screenId: number;
  canvasInfoList: CanvasInfo[];
  subScreenList: SubScreenRecord[];
  /** All the ports of the device. */
  netPortList: NetPortRecord[];
}

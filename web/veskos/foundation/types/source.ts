import type { OnOff } from '../enums/screen';
import type { LayerSourceType, LiveBkgType } from '../enums/source';

/** In parts of 100000 of the source's width and height. */
export interface CropRatios {
  xRatio: number;
  yRatio: number;
  widthRatio: number;
  heightRatio: number;
}

/** A named rectangle of an input, which is a source by itself. */
export interface CropSourceRecord {
  /** Above 0. */
  cropId: number;
  /** Names the input. */
  cropIdObj: { sourceId: number };
  name: string;
  crop: CropRatios;
}

/** A group of sources that the operator has put together. */
export interface SourceGroup {
  groupId: number;
  groupName: string;
  /** -1 at the top level. */
  parentId: number;
  order: number;
  /** A source without a type is an input. */
  sourceList: { sourceId: number; sourceType?: LayerSourceType; zorder?: number }[];
  /** Nothing can be taken from it now. */
  disabled?: boolean;
  /** Live pictures of other devices are wanted too. */
  showMutiDeviceEcho?: boolean;
}

export interface LiveBkgSource {
  id: number;
  type: LayerSourceType;
  /** The output that the source covers. */
  outputId: number;
  primary: { sourceId: number; sourceType: LayerSourceType };
}

/** A background of live sources, in one of the slots of a screen. */
export interface LiveBkgItem {
  /** Above 0 once the device has stored it. */
  id: number;
  /** The slot, from 1. */
  serial: number;
  screenGuid: string;
  type: LiveBkgType;
  name: string;
  isUsed: OnOff;
  sourceList: LiveBkgSource[];
}

/** A network camera that the device decodes. */
export interface IpCameraInput {
  sourceId: number;
  name: string;
  url: string;
  /** The decoder's error code. 0 is a picture. */
  state: number;
  firm: number;
  width: number;
  height: number;
  frame: number;
}

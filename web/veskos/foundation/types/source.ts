import type { OnOff } from '../enums/screen';
import type { LayerSourceType, LiveBkgType } from '../enums/source';

/** The margins of a crop, in parts of 100000 of the source's width and height. */
export interface CropRatios {
  xRatio: number;
  yRatio: number;
  widthRatio: number;
  heightRatio: number;
}

/** A crop: a named rectangle of an input that can be used as a source. */
export interface CropSourceRecord {
  /** The id of the crop, which is above 0. */
  cropId: number;
  /** The input from which the crop is cut. */
  cropIdObj: { sourceId: number };
  name: string;
  crop: CropRatios;
}

/** A group of sources that the operator has made. */
export interface SourceGroup {
  groupId: number;
  groupName: string;
  /** The group that contains this one, or -1 at the top level. */
  parentId: number;
  order: number;
  /** The sources of the group. A source without a type is an input. */
  sourceList: { sourceId: number; sourceType?: LayerSourceType; zorder?: number }[];
  /** Whether the sources of the group cannot be used now. */
  disabled?: boolean;
  /** Whether live pictures of other devices are wanted, too. */
  showMutiDeviceEcho?: boolean;
}

export interface LiveBkgSource {
  id: number;
  type: LayerSourceType;
  /** The output on which the source is shown. */
  outputId: number;
  primary: { sourceId: number; sourceType: LayerSourceType };
}

/** A background of live sources, which fills one of the slots of a screen. */
export interface LiveBkgItem {
  /** The id of the background. It is above 0 once the device has stored it. */
  id: number;
  /** The number of the slot, from 1. */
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
  /** The decoder's error code. 0 means that there is a picture. */
  state: number;
  firm: number;
  width: number;
  height: number;
  frame: number;
}

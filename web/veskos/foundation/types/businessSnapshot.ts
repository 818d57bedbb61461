import type { ActiveRegion, AdditionInfoSign } from '../enums/businessSnapshot';
import type { ConsoleKeyCode } from '../enums/desk';
import type { LayerTypeBit, RegionFlag } from '../enums/deviceData';
import type { RegionUsage } from '../enums/keyArea';
import type { OnOff, ScreenType } from '../enums/screen';
import type { LayerSourceType } from '../enums/source';
import type { InterfaceLink } from './interface';

interface OnKeys {
  name: string;
  /** The positions of the keys that show the object. */
  index: number[];
}

export interface PanelScreenRecord extends OnKeys {
  /** The screen's guid. */
  uid: string;
  selected: OnOff;
  type: ScreenType;
  activeRegion: ActiveRegion;
  lockedPgm: OnOff;
  originId: string;
  /** The serial numbers of the devices. They are removed before the record is sent. */
  deviceSn?: string[];
}

export interface PanelLayerRecord extends OnKeys {
  id: number;
  attachScreenId: number;
  attachScreenUid: string;
  type: LayerTypeBit;
  region: RegionFlag;
  sourceType: LayerSourceType;
  sourceId: number;
  selected: OnOff;
  serial: number;
  enable: OnOff;
  deviceSn: string;
  originId: string;
}

/** A source on the desk: an interface, a crop, a screen's programme or a picture. */
export interface PanelInputRecord extends OnKeys {
  id: number;
  type: LayerSourceType;
  signal: OnOff;
  overload: OnOff;
  deviceSn: string;
  originId?: string;
  hasBackup?: OnOff;
  isBackup?: OnOff;
  slotId?: number;
  sortNum?: number;
  linkInfo?: InterfaceLink;
  /** The interface from which a crop is cut. */
  parentId?: number;
  pictureType?: number;
  keyPosition?: number[];
}

export interface PanelPresetRecord extends OnKeys {
  /** The preset's serial. */
  id: number;
  load: RegionUsage;
  originId: string;
  /** The serial numbers of the devices. They are removed before the record is sent. */
  deviceSn?: string[];
}

/** The device whose sources the keys show. */
export interface PanelDeviceRecord extends OnKeys {
  sn: string;
  ip: string;
  selected: OnOff;
}

export interface PanelFuncRecord {
  funcId: ConsoleKeyCode;
  funcName: string;
  state: number;
}

export interface AdditionInfo {
  infoSign: AdditionInfoSign;
  content: string;
}

/** Everything that the keys of a desk show. */
export interface DataChangePayload {
  screens: PanelScreenRecord[];
  layers: PanelLayerRecord[];
  inputs: PanelInputRecord[];
  presets: PanelPresetRecord[];
  medias: unknown[];
  cues: unknown[];
  funcs: PanelFuncRecord[];
  additionInfos: AdditionInfo[];
  newProtocol: number;
}

import type { KvmSource, MediaServerType, PtzProtocolType, PtzSignalStatus } from '../enums/peripherals';
import type { OnOff } from '../enums/screen';

export interface PtzSignalRecord {
  signalId: number;
  name: string;
  protocolType: PtzProtocolType;
  ip: string;
  port: number;
  account: string;
  password: string;
  /** The maker of the camera. This field and the next two are only for the VISCA protocol. */
  manufacturer?: number;
  portStream?: number;
  addrStream?: string;
  speed: number;
  status: PtzSignalStatus;
}

export interface MediaServerRecord {
  serverId: number;
  name: string;
  ip: string;
  /** Whether the server is online. */
  state: OnOff;
  type: MediaServerType;
  version: string;
}

export interface MediaProgramRecord {
  programId: number;
  programName: string;
  programIndex: number;
  /** Whether the programme has contents. In spite of its name, true means that it does. */
  isEmpty: boolean;
}

export interface MediaServerDetail extends MediaServerRecord {
  programs: MediaProgramRecord[];
}

export interface KvmScreenRecord {
  presetID?: number;
  /** The screen's number, from 1. */
  screenIndex: number;
  screenWidth: number;
  screenHeight: number;
}

export interface KvmPresetRecord {
  id: number;
  name: string;
  active: OnOff;
  source: KvmSource;
  mainScreenIndex: number;
  mediaScreens: KvmScreenRecord[];
}

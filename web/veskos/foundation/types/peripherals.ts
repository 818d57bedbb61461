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
  /** This and the next two only for VISCA. */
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
  /** On while it is online. */
  state: OnOff;
  type: MediaServerType;
  version: string;
}

export interface MediaProgramRecord {
  programId: number;
  programName: string;
  programIndex: number;
  /** Against its name, it is set for a programme with content. */
  isEmpty: boolean;
}

export interface MediaServerDetail extends MediaServerRecord {
  programs: MediaProgramRecord[];
}

export interface KvmScreenRecord {
  presetID?: number;
  /** From 1. */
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

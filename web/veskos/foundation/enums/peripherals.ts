export enum PtzProtocolType {
  ONVIF = 0,
  Visca = 1,
}

export enum PtzSignalStatus {
  offline = 0,
  online = 1,
}

export enum MediaServerType {
  media = 1,
  audio = 2,
}

/** The input that shows the picture of the remote computer. */
export enum KvmSource {
  MVR1 = 1,
  MVR2 = 2,
  HIMIIN = 3,
}

export enum KvmRoamingState {
  /** Roaming is not available. */
  DEFAULT = 0,
  OPEN = 1,
  CLOSE = 2,
}

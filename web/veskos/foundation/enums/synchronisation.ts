/** The state of a device's lock to a PTP clock. */
export enum PtpStatus {
  closed = 0,
  locking = 1,
  locked = 2,
}

/** The state of a sub-card's lock to a PTP clock. */
export enum PtpSyncStatus {
  closed = 0,
  Unlocked = 1,
  locked = 2,
}

/** The way in which devices are cascaded. */
export enum DeviceLinkType {
  noLink = 0,
  nextLink = 1,
  circleLink = 2,
}

export enum LinkNodeRole {
  noNode = 0,
  majorNode = 1,
  slaveNode = 2,
}

export enum GenlockSourceKind {
  off = 0,
  internalFrame = 1,
  internalSync = 2,
  genlock = 3,
  interface = 4,
}

export enum SyncSourceKind {
  genlockIn = 1,
  inputSource = 2,
  internarlFrame = 3,
  output = 4,
}

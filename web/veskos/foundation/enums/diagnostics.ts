/** The `checkType` of a self-check report. */
export enum SelfCheckType {
  selfCheck = 0,
  deviceCheck = 1,
}

export enum SelfTestState {
  normal = 0,
  abnormal = 1,
}

export enum MachineTestState {
  none = 0,
  testing = 1,
  pass = 2,
  fail = 3,
}

/** Where a USB port of a device is. */
export enum UsbPosition {
  front = 0,
  back = 1,
}

/** A missing value counts as `noLink`. */
export enum UsbLinkState {
  noLink = 0,
  link = 1,
}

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

/** The place of a USB port on a device. */
export enum UsbPosition {
  front = 0,
  back = 1,
}

/** Whether anything is plugged into a USB port. A missing value counts as `noLink`. */
export enum UsbLinkState {
  noLink = 0,
  link = 1,
}

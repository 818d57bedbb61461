export enum CabinetDisplayMode {
  Normal = 0,
  Black = 1,
  Frozen = 2,
}

/** The picture that a cabinet shows without its cable. */
export enum PrestoreImageType {
  black = 0,
  lastFrame = 1,
  picture = 2,
}

export enum CorrectionFlashArea {
  FlashUserArea = 0,
  FlashFactoryArea = 1,
  FlashLightBorder = 2,
}

export enum CorrectionExportScope {
  Full = 0,
  CoefficientCabinet = 1,
  modules = 2,
}

export enum CorrectionObjectType {
  Cabinet = 0,
  Modules = 1,
}

export enum CorrectionOpType {
  reset = 1,
}

/** The picture that the screen shows during a correction. */
export enum DisplayModeKind {
  normal = 0,
  color = 1,
}

/** The work of a device on its cabinet library. When the device refuses a request as busy, it names this number. */
export enum FileOperationState {
  free = 0,
  import = 1,
  export = 2,
  delete = 3,
}

export enum CorrectionCoefficientType {
  LightCoefficient = 0,
  FullGrayCoefficient = 1,
  LowGrayCoefficient = 2,
  allType = 3,
  seamsCoefficient = 4,
  dynamicCoefficient = 5,
  adaptiveCoefficient = 6,
}

/** The corner in which the cable starts, and whether it winds along rows or along columns. */
export enum QuickTopologyType {
  topLeftByRows = 0,
  topRightByRows = 1,
  bottomLeftByRows = 2,
  bottomRightByRows = 3,
  topLeftByColumns = 4,
  topRightByColumns = 5,
  bottomLeftByColumns = 6,
  bottomRightByColumns = 7,
}

/** The state of the last operation on a cabinet. */
export enum UpgradeState {
  normal = -1,
  waiting = 0,
  progressing = 1,
  fail = 2,
  finish = 3,
  formatProgressing = 9,
  formatFinish = 10,
  restart = 11,
  default = 12,
  formatUpgradeFinish = 13,
  /** Nobody knows whether the operation was carried out, since no answer came. */
  unknown = 14,
}

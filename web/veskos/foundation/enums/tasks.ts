export enum DeviceOperateType {
  UPGRADE = 1,
  LOGEXPORT = 2,
  RESET = 3,
  RESTORE = 4,
}

export enum DeviceOperateResult {
  none = 0,
  UPGRADING = 1,
  SUCCESS = 2,
  ERROR = 3,
}

/** The state of a log export. Equal numbers must mean the same in `DeviceOperateResult`, which shares its field. */
export enum LogExportStatus {
  NOT_LOGEXPORT = 0,
  exporting = 1,
  finished = 2,
  COMPRESS_FAIL = 4,
}

export enum WholeLogExportStatus {
  failed = -1,
  finished = 1,
}

/** The data that a factory reset keeps. */
export enum RestoreRetainMode {
  SAVE_DATA = 1,
  SAVE_IP = 2,
  CLEAR_ALL = 3,
}

/** An option of a factory reset, which is on or off. */
export enum ResetOptionType {
  /** The device restarts afterwards. */
  reboot = 1,
  /** The device keeps its address. The next options keep the EDIDs of its inputs, its pictures and its language. */
  ipExclude = 2,
  edidExclude = 3,
  picExclude = 4,
  languageExclude = 5,
}

export enum FactoryResetStatus {
  running = 0,
  success = 1,
  failed = 2,
}

export enum LayerModeSwitchResult {
  switchSuccess = 1,
  switchFailed = 2,
}

/** The state of an import or export of project files or pictures. */
export enum TransferStatus {
  ongoing = 1,
  success = 2,
  failure = 3,
  cancelled = 4,
}

export enum TransferType {
  import = 1,
  export = 2,
  capture = 3,
}

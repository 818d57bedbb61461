/** The two parts of a device in a project file. An import may leave one out. */
export enum ProjectFileContent {
  /** The pictures and fonts. */
  resourceFile = 1,
  /** Everything else: the screens, layers, presets and settings. */
  deviceParam = 2,
}

/** The reason for which the device service refuses to import or export a project file. */
export enum ProjectFileRefusal {
  /** The file is damaged, or it is not a project file. */
  unreadable = 8401,
  /** The import would leave out some of the devices of a screen. */
  brokenScreen = 8402,
  /** The device is of another model, or has other cards. */
  otherDevice = 8403,
  /** The description of so many devices and screens is too large for the file. */
  tooManyDevices = 8404,
  /** The disk is full, write-protected or removed. */
  notWritten = 8405,
}

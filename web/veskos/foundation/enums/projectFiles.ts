/** The two parts of a device in a project file. An import may leave one out. */
export enum ProjectFileContent {
  /** Pictures and fonts. */
  resourceFile = 1,
  /** Everything else: screens, layers, presets and settings. */
  deviceParam = 2,
}

/** Why the device service refuses to import or export a project file. */
export enum ProjectFileRefusal {
  /** The file is damaged, or no project file. */
  unreadable = 8401,
  /** A screen would reach the console without some of its devices. */
  brokenScreen = 8402,
  /** The device is of another model, or has other cards. */
  otherDevice = 8403,
  /** The description of so many devices and screens does not fit into the file. */
  tooManyDevices = 8404,
  /** The disk is full, write-protected or gone. */
  notWritten = 8405,
}

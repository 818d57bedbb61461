export enum PluginKind {
  companion = 1,
}

/** The state of a plug-in as its device reports it. */
export enum PluginState {
  start = 1,
  exit = 2,
  upgrade = 3,
  success = 4,
  cancel = 5,
  unSupport = 6,
  damage = 7,
  /** The package of the plug-in is missing. */
  absent = 8,
  insufficientSpace = 9,
  decompressionFailed = 10,
  closeFailed = 11,
  startFailed = 12,
  other = 13,
  noPlugin = 14,
}

export enum PluginPowerOption {
  start = 1,
  exit = 2,
}

/** The state of a plug-in in the plug-in manager. It equals the reported one, except for `starting`. */
export enum PluginRunState {
  start = 1,
  end = 2,
  /** The device has accepted the start, but does not yet report that the plug-in is running. */
  starting = 100,
}

/** The progress of a plug-in's upgrade. The numbers are those of `PluginState`. */
export enum PluginUpgradeState {
  running = 1,
  unopened = 2,
  upgrade = 3,
  finish = 4,
  cancel = 5,
}

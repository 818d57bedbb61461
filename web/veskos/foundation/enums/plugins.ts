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
  /** The package is missing. */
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

/** What a plug-in is doing, as the plug-in manager shows it. It equals what the device reports, but for `starting`. */
export enum PluginRunState {
  start = 1,
  end = 2,
  /** The device has accepted the start and does not report the plug-in as running yet. */
  starting = 100,
}

/** How far an upgrade is. The numbers are those of `PluginState`. */
export enum PluginUpgradeState {
  running = 1,
  unopened = 2,
  upgrade = 3,
  finish = 4,
  cancel = 5,
}

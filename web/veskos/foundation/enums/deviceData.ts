/** The `workMode` of a connector. */
export enum ConnectorBackupRole {
  main = 0,
  copy = 1,
  none = 2,
  backup = 3,
  /** The connector carries half of a picture: its horizontal timing values differ by a factor of two. */
  Split = 4,
}

/** The capacity of a connector: single link, dual link or 4K. */
export enum ConnectorCapacity {
  SL = 0,
  DL = 1,
  _4k = 2,
  invalid = 255,
}

/** The region that a layer or scene belongs to: programme or preview. */
export enum RegionFlag {
  null = 1,
  PGM = 2,
  PVW = 4,
}

export enum RoamMode {
  roam = 0,
  noRoam = 1,
}

/** What a layer shows about its resources after an assessment. */
export enum LayerResourceDisplayState {
  null = 0,
  haveResource = 1,
  noResource = 2,
  noLayerNumber = 3,
}

/** The kind of a layout that is being edited, and the `moduleType` of a layout template. */
export enum EditTargetKind {
  MVR = 0,
  LAYER = 1,
}

/** The type of a layer; each layer has exactly one of these bits. */
export enum LayerTypeBit {
  normal = 2,
  aux = 4,
  mvr = 8,
  bkg = 16,
  logo = 32,
  echo = 64,
  cut = 128,
  fill = 256,
  osd = 512,
}

/** The kind of device data handed to the resource assessment. */
export enum AssessCacheType {
  layerCache = 1,
  screenCache = 2,
  interfaceCache = 3,
  cropSourceCache = 4,
  picCache = 5,
  canvasCache = 6,
  liveBKGCache = 7,
  vpuCache = 8,
}

export enum CanvasEditorKind {
  liveBKGEditor = 'liveBKGEditor',
  layerEditor = 'layerEditor',
  mvrEditor = 'mvrEditor',
}

/** The ways of moving content between preview and programme. */
export enum PvwPgmTransferKind {
  swap = 'swap',
  copy = 'copy',
  matchPGM = 'matchPGM',
}

/** Whether an assessment could be carried out. Its verdict is an `AssessCheckResult`. */
export enum AssessResultCode {
  success = 0,
  invalidParam = 1001,
  pluginNotReady = 1002,
  pluginRuntimeError = 1003,
}

/** The operation that occupies a device. With `isBusy`, the record's `subStatus` lists the operations that do so. */
export enum DeviceBusinessState {
  invalidState = -1,
  loading = 0,
  businessFree = 1,
  underUpgrade = 2,
  theProjectFileIsBeingCreated = 3,
  inTheProjectFileApplication = 4,
  theDeviceModeIsSwitched = 5,
  theDeviceIsBeingRestoredToFactoryDefaults = 6,
  inTheCaptureOrSaveImage = 7,
  isInTheCompressedLog = 8,
  backupDataSyn = 9,
  deviceSelfChecking = 10,
  hdrDoing = 11,
  cabinetFormatting = 12,
  cabinetUpgrading = 13,
  isCaptureImage = 14,
  isTake = 15,
  isRecvCardUpgrading = 16,
  isRecvCardRefresh = 17,
  isRecvCardConfig = 18,
  isInternalSourceConvert = 19,
  isCabinetRotate = 20,
  isFix = 21,
  isCabinetParamsFixed = 22,
  isScenePresets = 23,
  isUploadImageQuality = 24,
  isOnlineCalibration = 25,
  isCorrectionCoefficient = 26,
  isCabinetConnection = 27,
  isBCPFileImport = 28,
  isBCPDelete = 29,
  isBCPExport = 30,
  isFormatBrush = 31,
  isReceiveCardRestart = 32,
  isBusy = 33,
  layerModeSwitch = 34,
  isStandby = 35,
  isCabinetSizeSetting = 38,
  isTimeConsuming = 39,
  backupVerifySetting = 41,
  isDehumidification = 42,
  isCPSelfCheckException = 43,
  isApplyRestore = 44,
  isCreateRestore = 45,
  isCapacitySwitch = 46,
  isPreviewKeyFraming = 47,
  isSceneKeyFraming = 48,
}

/** The states in which a device takes no command at all: it restarts, is upgraded, or gets another project or mode. */
export const RENEWING_STATES: readonly DeviceBusinessState[] = [
  DeviceBusinessState.loading,
  DeviceBusinessState.underUpgrade,
  DeviceBusinessState.inTheProjectFileApplication,
  DeviceBusinessState.theDeviceModeIsSwitched,
  DeviceBusinessState.theDeviceIsBeingRestoredToFactoryDefaults,
  DeviceBusinessState.deviceSelfChecking,
  DeviceBusinessState.layerModeSwitch,
  DeviceBusinessState.isApplyRestore,
  DeviceBusinessState.isCapacitySwitch,
];

/** The states in which no data is loaded from a device. One that is still loading can be read. */
export const DEVICE_BLOCKING_STATES: readonly DeviceBusinessState[] = [
  DeviceBusinessState.invalidState,
  ...RENEWING_STATES.filter((state) => state !== DeviceBusinessState.loading),
  DeviceBusinessState.backupDataSyn,
  DeviceBusinessState.isStandby,
  DeviceBusinessState.isDehumidification,
  DeviceBusinessState.isCreateRestore,
];

/** The work that replaces all of a device's project. Afterwards an id may belong to something else. */
export const PROJECT_REPLACING_STATES: readonly DeviceBusinessState[] = [
  DeviceBusinessState.inTheProjectFileApplication,
  DeviceBusinessState.theDeviceIsBeingRestoredToFactoryDefaults,
  DeviceBusinessState.isApplyRestore,
];

/** The sub-states of a busy device that is marked like one that switches. */
export const SWITCHING_SUBSTATES: readonly DeviceBusinessState[] = [
  DeviceBusinessState.isTake,
  DeviceBusinessState.isPreviewKeyFraming,
  DeviceBusinessState.isSceneKeyFraming,
];

/** The states that show a loading mark. */
export const DEVICE_LOADING_STATES: readonly DeviceBusinessState[] = [
  DeviceBusinessState.loading,
  DeviceBusinessState.theProjectFileIsBeingCreated,
  DeviceBusinessState.isTake,
  DeviceBusinessState.isCabinetRotate,
  DeviceBusinessState.isTimeConsuming,
];

export enum DeviceOnlineState {
  offline = 0,
  online = 1,
}

/** The model ids of devices. The member names matter, because the console compares them with lists of model names. */
export enum ModelId {
  KetlaPro = 5141,
  Yorv1 = 25115,
  Yorv2 = 25116,
  Yorv3 = 25117,
  Zarn1 = 25119,
  Zarn2 = 25120,
  Zarn3 = 25121,
  Zarn4 = 25122,
  Zarn5 = 25123,
  Zarn7 = 25124,
  Zarn8 = 25125,
  Zarn9 = 25126,
  Treml1Pro = 25127,
  Treml2Pro = 25128,
  Pemra1Pro = 25129,
  Pemra2Pro = 25130,
  Pemra3Pro = 25131,
  Pemra4Pro = 25132,
  LorskPro = 25142,
  Treml4Pro = 25162,
  Treml3Pro = 25163,
  Zarn6 = 25168,
  Selm1 = 28942,
  Selm2 = 28943,
  Fyrn2 = 28944,
  Fyrn1 = 28945,
  Gusk = 29226,
  OrlanMini = 29711,
  Zoze2 = 29963,
  Zoze1 = 29965,
  Zoze4 = 29966,
  Zoze4Pro = 29968,
  Tavik = 29974,
  Morv = 29975,
  Zoze5 = 29982,
  Fyrn3 = 30006,
  Zoze3Pro = 15728931,
  Zoze3 = 15728932,
}

export const ModelDisplayName: Readonly<Partial<Record<keyof typeof ModelId, string>>> = {
  KetlaPro: 'Ketla Pro',
  Yorv1: 'Yorv1',
  Yorv2: 'Yorv2',
  Yorv3: 'Yorv3',
  Zarn1: 'Zarn1',
  Zarn2: 'Zarn2',
  Zarn3: 'Zarn3',
  Zarn4: 'Zarn4',
  Zarn5: 'Zarn5',
  Zarn7: 'Zarn7',
  Zarn8: 'Zarn8',
  Zarn9: 'Zarn9',
  Treml1Pro: 'Treml1 Pro',
  Treml2Pro: 'Treml2 Pro',
  Pemra1Pro: 'Pemra1 Pro',
  Pemra2Pro: 'Pemra2 Pro',
  Pemra3Pro: 'Pemra3 Pro',
  Pemra4Pro: 'Pemra4 Pro',
  LorskPro: 'Lorsk Pro',
  Treml4Pro: 'Treml4 Pro',
  Treml3Pro: 'Treml3 Pro',
  Zarn6: 'Zarn6',
  Selm1: 'Selm1',
  Selm2: 'Selm2',
  Fyrn2: 'Fyrn2',
  Fyrn1: 'Fyrn1',
  OrlanMini: 'Orlan MINI',
  Zoze2: 'Zoze2',
  Zoze1: 'Zoze1',
  Zoze4: 'Zoze4',
  Zoze4Pro: 'Zoze4 Pro',
  Tavik: 'Tavik',
  Morv: 'Morv',
  Zoze5: 'Zoze5',
  Fyrn3: 'Fyrn3',
  Zoze3Pro: 'Zoze3 Pro',
  Zoze3: 'Zoze3',
};

/** The model ids of cards and boards. */
export enum BoardModelId {
  /** An empty slot. */
  _100000 = -1,
  _5141 = 5141,
  _30977 = 30977,
  _30978 = 30978,
  _30979 = 30979,
  _30980 = 30980,
  _30981 = 30981,
  _30982 = 30982,
  /** An input card whose labels are the connector id minus 6, where others add 1. */
  _30983 = 30983,
  _30984 = 30984,
  /** The input card that the console adds to a Fyrn3 that does not list it. */
  _30985 = 30985,
  _31041 = 31041,
  _31042 = 31042,
  /** A card with 12G-SDI backup positions and 100G fibre connectors. */
  _31045 = 31045,
  _31106 = 31106,
  _31488 = 31488,
  _31489 = 31489,
  _31490 = 31490,
  _31491 = 31491,
  _31492 = 31492,
  _31494 = 31494,
  _31495 = 31495,
  _31502 = 31502,
  _31552 = 31552,
  _31553 = 31553,
  _31558 = 31558,
  _31559 = 31559,
  _31560 = 31560,
  _31561 = 31561,
  _31562 = 31562,
  _31566 = 31566,
  _31617 = 31617,
  _41475 = 41475,
  _41477 = 41477,
  _41537 = 41537,
  _41601 = 41601,
  _41604 = 41604,
  _1572892 = 1572892,
  _15728901 = 15728901,
  _15728902 = 15728902,
  _15728903 = 15728903,
  _15728904 = 15728904,
  _15728905 = 15728905,
  _15728906 = 15728906,
  _15728907 = 15728907,
  _15728908 = 15728908,
  _15728909 = 15728909,
  _15728910 = 15728910,
  _15728911 = 15728911,
  _15728912 = 15728912,
  _15728913 = 15728913,
  _15728914 = 15728914,
  _15728915 = 15728915,
  _15728916 = 15728916,
  _15728917 = 15728917,
  _15728918 = 15728918,
  _15728919 = 15728919,
  _15728920 = 15728920,
  _15728921 = 15728921,
  _15728923 = 15728923,
  _15728924 = 15728924,
  _15728925 = 15728925,
  _15728926 = 15728926,
  _15728927 = 15728927,
  /** This card and the next. Their connectors never appear in the source lists. */
  _15728928 = 15728928,
  _15728929 = 15728929,
  _15728932 = 15728932,
  _15728933 = 15728933,
}

/** The way in which an LED screen is driven. */
export enum ScreenControlMode {
  VIDEO_CTRL = 0,
  /** Control without video input: the screen's resolution and its layers' windows cannot be edited. */
  INDEPENDENT_CTRL = 1,
}

/** The position of each mode in the list of modes, which is the reverse of the modes' own numbers. */
export const SCREEN_CONTROL_MODE_INDEX: Readonly<Record<ScreenControlMode, number>> = {
  [ScreenControlMode.INDEPENDENT_CTRL]: 0,
  [ScreenControlMode.VIDEO_CTRL]: 1,
};

export enum AutoSwitchState {
  close = 0,
  open = 1,
  auto = 2,
}

/** The state of two devices of which one backs the other up. */
export enum DeviceBackupState {
  unknown = 0,
  MasterWorkSlaveStandby = 9,
  MasterWorkSlaveWork = 10,
  MasterWorkSlaveInvalid = 11,
  MasterInvalidSlaveWork = 12,
  MasterInvalidSlaveInvalid = 13,
  NoDeviceBackup = 26,
}

/** The `seriesType` of a device. */
export enum DeviceSeriesType {
  Zoze = 1,
  Yorv = 2,
  Zarn = 3,
  Pemra = 4,
  /** The series of the models Treml and Lorsk. */
  Treml = 5,
  Ketla = 6,
  Selm = 7,
  /** The series of the models Fyrn1 and Fyrn2. */
  Fyrn = 8,
  Fyrn3 = 9,
  /** The series of the models Tavik and Morv. */
  Tavik = 10,
  OrlanMini = 11,
  Gusk = 12,
}

/** The `sort` of a device record. */
export enum DeviceSort {
  videoSwitch = 1,
  controlDev = 2,
  videoSplicer = 3,
  controlVideoMerge = 4,
}

/** The `deviceType` of a device and the `type` of its base information. */
export enum DeviceType {
  switch = 1,
  control = 2,
  splicer = 3,
  controlMerge = 4,
}

/** The work mode of a device. A reported 0 means that it has none. */
export enum DeviceWorkMode {
  switch = 1,
  splicer = 2,
  splicerAndCtrl = 3,
  controller2in1 = 4,
  ByPass = 5,
  controller = 6,
  singleScreenSplicer = 7,
  /** The device only converts between copper and fibre, and shows nothing. */
  photoelectricConversion = 8,
}

/** The rights of an account on its device. */
export enum AccountAccess {
  administrator = 1,
  operator = 2,
  guest = 3,
}

export enum LayerMode {
  normal = 0,
  fourMainAndFourPip = 1,
}

/** The program that has reserved a device for itself. */
export enum DeviceOccupant {
  free = 0,
  XServer = 1,
}

export enum CabinetLibraryKind {
  BCP = 1,
  RCFGX = 2,
  VIRTUAL = 3,
}

export enum LinkMode {
  nonLink = 0,
  dualMode = 1,
  multiMode = 2,
}

/** The name under which a device is sold: its maker's, none, or one that its owner has set. */
export enum NeutralConfigMode {
  factory = 1,
  neutral = 2,
  custom = 3,
}

/** The ways to restart or shut down a device or the console. */
export enum PowerMode {
  restart = 1,
  hardShutdown = 2,
  /** Programs may close before the power goes off. */
  softShowdown = 3,
}

export enum FanMode {
  silent = 1,
  power = 2,
}

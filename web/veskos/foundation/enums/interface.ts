/** The kind of connector. Devices may report numbers that are not listed. */
export enum InterfaceType {
  INVALID = 0,
  EXP = 1,
  DVI_SL = 2,
  DVI_DL = 3,
  HDMI_1_3 = 4,
  HDMI_1_4 = 5,
  HDMI_2_0 = 6,
  DP_1_1_SL = 7,
  DP_1_2 = 8,
  SDI_3G = 9,
  VGA = 10,
  CVBS = 11,
  YpbPr = 12,
  SDI_12G = 13,
  SDI_6G = 14,
  USB = 15,
  HDBaseT = 16,
  DP_1_1_DL = 17,
  OPT = 18,
  DVI_1_4 = 19,
  DVI_1_4_DL = 20,
  HDMI_1_4_DL = 21,
  DVI_AUX_1_3 = 22,
  HDMI_AUX_1_3 = 23,
  Fiber_40G = 24,
  ETH = 25,
  USB3 = 26,
  USB2 = 27,
  AUX_CTL = 30,
  Eth_1G = 31,
  Eth_5G = 32,
  Fiber_10G = 33,
  InterSource = 34,
  HDMI_2_1 = 35,
  DP_1_4 = 36,
  SDPIF_OUT = 37,
  RS232 = 38,
  RS485 = 39,
  console = 40,
  DMX = 41,
  power = 42,
  web = 43,
  fastEthernet = 44,
  fan = 45,
  audio = 46,
  Fiber_25G = 51,
  audio_in = 52,
  audio_out = 53,
  USB4 = 54,
  MosaicSource = 55,
  TYPE_C = 56,
  LINK = 63,
  Fiber_100G = 65,
  OPT_Fiber = 1001,
  PORT = 1002,
}

/** The logical group of an interface. Some values look like bits, but they are never combined. */
export enum InterfaceCategory {
  /** The interface belongs to a mixed group. This is a real category, not a missing one. */
  Mix = 0,
  Input = 2,
  Output = 4,
  AUX = 8,
  SDI = 13,
  MVR = 16,
  Internal = 34,
  Communication = 128,
  Audio = 256,
  Genlock = 512,
  GenlockLoop = 513,
  ETHSEND = 514,
  FIBERSEND = 515,
  Main = 1024,
  OPT = 1026,
  power = 1027,
  audio = 1028,
  dante = 1029,
  SixTeenNetPort = 31558,
  TwentyNetPort = 31560,
}

/** The reported link state of an interface. It shares member names with `SignalState`, but not their numbers. */
export enum LinkState {
  noLink = 0,
  normalLink = 1,
  superLoadLink = 2,
  astableSignal = 3,
  nonstandardLink = 4,
  nonstandardNoLink = 5,
  superLoadNoLink = 6,
  haveSignalBackup = 7,
  noSignalBackup = 8,
}

/** The signal state that the console shows for an interface. The icons are named after the members. */
export enum SignalState {
  noSignal = 0,
  haveSignal = 1,
  haveSignalCopy = 2,
  noSignalCopy = 3,
  disabled = 4,
  superLoad = 5,
  superLoadCopy = 6,
  haveSignalBackup = 7,
  noSignalBackup = 8,
  astableSignal = 9,
  astableSignalCopy = 10,
  astableSignalBackup = 11,
  superLoadBackup = 12,
}

/** The part of the tree of devices and interfaces that the operator clicked. */
export enum DeviceTreeClickEvent {
  clickInterface = 0,
  clickSubcard = 1,
  clickDevice = 2,
  clickRefresh = 3,
  clickEdit = 4,
  clickSplitSignal = 5,
  clickInternalSignal = 6,
  clickMvrSetting = 7,
  clickComSetting = 8,
  clickIPCSetting = 9,
  clickFiberSetting = 10,
  clickMonitorSetting = 11,
  clickDanteSetting = 12,
  clickAudioSetting = 13,
  clickNetPort = 14,
  clickSDIMatrixSetting = 15,
}

/** The tabs of an interface's attribute panel. Each text but "EDID" is the message id of the title. */
export enum DeviceAttributeTab {
  base = 'device-attribute-base',
  EDID = 'EDID',
  sequential = 'device-attribute-edid',
  effect = 'device-attribute-effect',
  cutout = 'device-attribute-cutout',
  advanced = 'device-attribute-advanced',
  output = 'device-attribute-output',
  video = 'device-attribute-video',
  fiber = 'device-attribute-fiber',
  RX = 'dante-rx',
  TX = 'dante-tx',
}

/** The signal states that only outputs have. They continue the numbers of `SignalState`. */
export enum OutputSignalState {
  noOutputSignal = 13,
  noOutputSignalCopy = 14,
}

/** The `respondsType` of an EDID request. */
export enum EdidOwner {
  input = 0,
  output = 1,
}

export enum TransferDirection {
  INPUT = 'INPUT',
  OUTPUT = 'OUTPUT',
}

export enum SourceBackupSwitchMode {
  auto = 0,
  manual = 1,
}

export enum PullStreamState {
  noSignal = 0,
  pulling = 1,
  success = 2,
  fail = 3,
}

export enum SdiMatrixSourceType {
  Nothing = 0,
  Input = 1,
  Pvw = 2,
  Pgm = 3,
  Cleanfeed = 4,
  Picture = 5,
  MVR = 6,
  Output = 7,
  AuxOutput = 8,
  USB = 9,
}

/** The names of the states in which the backup of an input has taken over. */
export const BACKUP_SIGNAL_STATES: readonly string[] = [
  'noSignalBackup',
  'haveSignalBackup',
  'superloadBackup',
  'astableSignalBackup',
];

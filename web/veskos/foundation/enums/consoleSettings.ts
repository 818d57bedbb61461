export enum LightType {
  gooseneck = 0,
  atmosphere = 1,
  logo = 2,
  /** The three screens of a console: the main screen, the displays in the keys and the smart screen. */
  screen = 3,
  midiknob = 4,
  midibar = 5,
  power = 6,
}

export enum EthernetPort {
  ethernetPortOne = 0,
  ethernetPortTwo = 1,
}

export enum NetworkPortMode {
  /** The second port takes over the addresses of the first. */
  backup = 0,
  independent = 1,
}

export enum SystemServiceIndex {
  /** The service for maintenance. */
  ECT = 0,
  UPGRADE = 1,
}

export enum SystemServiceAction {
  OFF = 0,
  ON = 1,
}

export enum ProductionTestCommand {
  start = 0,
  stop = 1,
  reset = 2,
}

export enum TimecodeSourceKind {
  LTC = 0,
  MTC = 1,
  USB = 2,
  /** The time code of the console's own generator. */
  GEN = 3,
}

export enum TimecodePlayState {
  PAUSE = 0,
  PLAY = 1,
}

export enum TimecodeSourceStatus {
  normal = 0,
  noSignal = 255,
}

export enum TimecodeRate {
  fps24 = 0,
  fps25 = 1,
  fps2997 = 2,
  fps30 = 3,
}

/** The transition from one picture of the smart screen to the next. */
export enum SlideEffect {
  cut = 0,
  fade = 1,
  /** The next picture pushes the old one out to the left. */
  pushFromRight = 2,
}

export enum FileListOperation {
  add = 0,
  delete = 1,
  update = 2,
}

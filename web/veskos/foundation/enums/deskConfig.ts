/** The desk that a page shows or belongs to. The values are the names of the runtimes. */
export enum ConsoleType {
  /** The small console, which belongs to a device. */
  orlanmini = 'orlanmini',
  orlan = 'orlan',
  orlanpro = 'orlanpro',
  skelda = 'skelda',
  skeldapro = 'skeldapro',
  /** A desktop computer. It shows a virtual desk of another model. */
  pc = 'pc',
}

/** The model under which the service files a console's key configurations. It fits into 16 bits. */
export enum ConsoleDeviceModel {
  orlanmini = 29711,
  orlan = 29712,
  orlanpro = 29713,
  skelda = 29714,
  skeldapro = 29715,
  pc = 29716,
}

/** Whether a key configuration or a habit is in use. Without a state it is not. */
export enum ConfigUseState {
  unuse = 0,
  used = 1,
}

export enum ConfigAddType {
  create = 1,
  saveAs = 2,
}

/** Whether the keys of a desk act on the show or are being set up. */
export enum ConfigType {
  /** The keys act on the show. */
  defalut = 0,
  /** The operator is choosing and arranging key configurations. */
  useConfig = 1,
  customConfig = 2,
}

/** The purpose for which a page shows the desk's keys, knobs and faders. */
export enum DeskUseType {
  /** The operator works with them. */
  useModel = 0,
  /** The operator arranges their functions. */
  configModel = 1,
}

/** Whether an area is combined. A combined area also covers the area with the next number. */
export enum AreaCombination {
  non_combination = 0,
  combination = 1,
}

export enum KeyOperationKind {
  keyDown = 0,
  keyUp = 1,
  shortPress = 2,
  longPress = 3,
  doubleClick = 4,
}

export enum KeyActionState {
  down = 0,
  up = 1,
}

export enum BindingWay {
  selfBinding = 0,
  /** The operator pressed a key to place the object on it. */
  keyBinding = 1,
}

/** Whether an object lies on a key. */
export enum KeyBindState {
  unbind = 0,
  bind = 1,
}

export enum CompanionConsoleState {
  close = 0,
  open = 1,
  active = 2,
}

/** The `statue` of a report about shared configurations. */
export enum ConfigShareState {
  success = 1,
}

export enum CalibrationSignal {
  start = 'start',
  top = 'top',
  bottom = 'bottom',
  tolerance = 'tolerance',
}

export enum CalibrationSensitivity {
  low = 1,
  lower = 2,
  midding = 3,
  higher = 4,
  high = 5,
}

/** Whether the levers act on the show. They do not during a calibration. */
export enum BarSendState {
  need = 'need',
  not = 'not',
}

/** The lever of a small console. */
export enum FadeLever {
  tbar = 0,
  fader = 1,
}

export enum LeverDirection {
  down = 0,
  up = 1,
}

/** The behaviour of a control as a MIDI controller. The first two are for keys, the others for faders. */
export enum MidiButtonType {
  switch = 0,
  latch = 1,
  vPot = 2,
  scrubWheel = 3,
}

/** The direction of a z-order change: the `para` of its request. */
export enum LayerZOrderType {
  Forward = 1,
  Backward = 2,
  Top = 3,
  Bottom = 4,
}

/** The mirroring of a layer or of its copy. Two mirrorings are combined by exclusive or. */
export enum LayerCopyType {
  normal = 0,
  horizontal = 1,
  vertical = 2,
}

export enum LayerPavingType {
  horizontal = 0,
  vertical = 1,
  fullscreen = 2,
}

export enum LayerAlignType {
  alignLeft = 1,
  alignRight = 2,
  alignTop = 3,
  alignBottom = 4,
  alignHorCenter = 5,
  alignVerticalCenter = 6,
  alignCenter = 7,
}

export enum LayerScaleMode {
  custom = 0,
  followCanvas = 1,
  fullScreen = 2,
  /** The source is shown pixel to pixel. */
  ptp = 3,
}

export enum LayerAspectRatio {
  OneToOne = 1,
  FourToThree = 2,
  ThreeToTwo = 3,
  SixteenToTen = 4,
  SixteenToNine = 5,
  FiveToFour = 7,
  OriginalRatio = 8,
  Custom = 9,
}

export enum AspectLock {
  unlock = 0,
  lock = 1,
}

/** The kind of keying of a layer or an input. */
export enum CutoutType {
  color = 1,
  intelligent = 2,
  brightness = 3,
}

export enum LayerTemplateType {
  DEFAULT = 0,
  CUSTOMER = 1,
  ALL = 2,
}

export enum AttachScreenType {
  LCD = 0,
  LED = 1,
}

export enum LayerBorderType {
  HARD_INNER = 0,
  HARD_OUT = 1,
  HARD_INNER_OUT = 2,
  SOFT = 3,
  HALO = 4,
  HALO_IN = 5,
  HALO_OUT = 6,
}

/** The time of a key frame that means the whole effect time, unless the device's description has another number. */
export const WHOLE_EFFECT = 1000;

/** The way in which the speed of a layer changes between key frames. */
export enum LayerKeyFrameSpeed {
  linear = 0,
  eased = 3,
}

/** The `eventType` of a freeze report. */
export enum LayerFreezeEvent {
  unfreeze = 0,
  freeze = 1,
}

export enum OsdType {
  TEXT = 0,
  PICTURE = 1,
}

export enum OsdComponentType {
  text = 0,
  dynamicText = 1,
  time = 2,
  weather = 3,
}

/** The parts of an OSD that cannot be used, as bits. */
export enum OsdDisabledFlag {
  NONE = 0,
  STATIC_TXT_DISABLED = 1,
  DYNAMIC_TXT_DISABLED = 2,
  TIME_COM_DISABLED = 4,
  WEATHER_COM_DISABLED = 8,
  ALL_COMP_DISABLED = 15,
  PRESET_STATE_DIABLED = 16,
  /** All parts, including one bit without a name. */
  ALL_DISABLED = 63,
}

/** The `isMultiLine` of a clock or a weather box. */
export enum TextLineMode {
  singleLine = 0,
  multipleLine = 1,
}

/** The clock whose time the screen shows: that of its device, or that of the device service. */
export enum OsdTimeSource {
  local = 0,
  online = 1,
}

/** The language of an OSD and of a search for cities. */
export enum OsdLanguage {
  chinese = 0,
  english = 1,
}

export enum OsdHorizontalAlign {
  left = 0,
  centre = 1,
  right = 2,
}

export enum OsdVerticalAlign {
  top = 0,
  middle = 1,
  bottom = 2,
}

export enum OsdTextDirection {
  horizontal = 0,
  /** The letters stand one below the other. */
  vertical = 1,
}

export enum OsdMoveDirection {
  toLeft = 0,
  toRight = 1,
  up = 2,
  down = 3,
}

/** The items of a layer preset. Each member is named after its section in the preset. */
export enum LayerPresetKind {
  sourcePreset = 0,
  cutFillPreset = 1,
  flipPreset = 2,
  borderPreset = 3,
  maskPreset = 4,
  sizePreset = 5,
  posPreset = 6,
  effectPreset = 7,
  cropPreset = 8,
  shadowPreset = 9,
  freezePreset = 10,
}

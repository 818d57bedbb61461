/** The state of every switch that is sent as a number. */
export enum OnOff {
  off = 0,
  on = 1,
}

export enum ScreenType {
  /** An empty placeholder screen. */
  null = 0,
  normal = 2,
  AUX = 4,
  MVR = 8,
  reflect = 16,
  LED = 32,
  /** A screen over several devices. The number is not a bit, so types must be compared whole. */
  superScreen = 33,
}

/** The operation that keeps a screen busy. The member names are read back from the numbers. */
export enum ScreenLoadingType {
  none = 0,
  tbar = 1,
  cut = 2,
  take = 3,
  load = 4,
  save = 5,
}

export enum ScreenListOperationType {
  add = 1,
  remove = 2,
}

export enum ScreenCombinationType {
  default = 0,
  MultipleDevices = 1,
}

/** The `currentSpliceMode` of a screen. */
export enum SpliceMode {
  topology = 0,
  advancedSplicing = 1,
}

export enum CurtainLayout {
  layout_1x1 = 1,
}

export enum EdgeFusionMode {
  basic = 0,
  advanced = 1,
}

/** The `type` of a feather or of a side of a border. */
export enum EdgeSide {
  none = -1,
  top = 0,
  bottom = 1,
  left = 2,
  right = 3,
}

/** The reason for which an output's timing was refused. */
export enum AssessFailType {
  screenFreeze = 1,
}

/** Whether the video echo has been laid out. */
export enum EchoStatus {
  idle = 0,
  completed = 1,
}

export enum TestPatternType {
  none = 0,
  white = 1,
  red = 2,
  green = 3,
  blue = 4,
  black = 5,
  horizontalGradient = 6,
  verticalGradient = 7,
  grid = 8,
  movingVerticalLine = 9,
  movingHorizontalLine = 10,
  colorBars = 11,
  greySteps = 12,
  /** A grid with names. This pattern and the next cover the whole screen instead of each output. */
  gridWithName = 101,
  circles = 102,
}

export enum TestPatternGridKind {
  gridGear = 0,
  gridPx = 1,
}

/** The order in which a device lists its screens. */
export enum ScreenSortWay {
  default = 0,
  createTime = 1,
}

/** The two groups of the screen list. Their order is stored by the member names. */
export enum ScreenGroupKind {
  normal = 0,
  super = 1,
}

/** The tabs of a screen's attributes, in their order on the page. */
export enum ScreenAttrTab {
  base = 0,
  color = 1,
  output = 2,
  advanced = 3,
}

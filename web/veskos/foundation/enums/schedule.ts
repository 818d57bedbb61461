export enum PlanStrategyKind {
  brightness = 0,
  /** The relay strategy. The odd spelling comes from the protocol. */
  replay = 1,
}

export enum BrightnessAdjustMode {
  lightProbe = 0,
  specifiedLight = 1,
}

export enum RelayStrategyKind {
  temperature = 0,
  time = 1,
  humidity = 2,
}

/** Whether the average or the highest temperature of a wall's cabinets decides. */
export enum TemperatureKind {
  average = 0,
  max = 1,
}

/** Whether the relays of a wall follow their plans. After an emergency stop all are off until they are restored. */
export enum RelayMode {
  planned = 0,
  stopped = 1,
}

/** The change of brightness from one row of the strategy table to the next. */
export enum PlanChartStyle {
  line = 0,
  steps = 1,
}

export enum PlanFailureReason {
  success = 0,
  hdr10EnableFailed = 1,
  boxOffline = 2,
  correcting = 3,
  subScreenNotExist = 4,
  relayInvalid = 5,
  lightProbeInvalid = 6,
}

export enum RelayChannelAction {
  off = 0,
  on = 1,
  keep = 2,
}

export enum PlanChangeOrigin {
  device = 0,
  userOperate = 1,
}

export enum PlanOperation {
  add = 0,
  delete = 1,
  edit = 2,
}

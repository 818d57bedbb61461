/** The `cardType` of a sub-card. `Main` and `power` occur only as slot types of card-slot layouts. */
export enum SubcardType {
  Mix = 0,
  Input = 2,
  Output = 4,
  AUX = 8,
  MVR = 16,
  Sender = 32,
  Main = 64,
  power = 128,
  Unkonw = 255,
}

/** The `cardType` in a panel layout, where the numbers differ from those of `SubcardType`. */
export enum PanelCardType {
  input = 2,
  output = 3,
  AUX = 6,
  main = 7,
}

export enum SubcardOnlineState {
  pullOut = 0,
  online = 1,
  warning = 2,
  notSupported = 3,
  wrong = 4,
  versionMismatch = 5,
  abnormal = 6,
}

/** The states in which a sub-card counts as present. */
export const SUBCARD_ONLINE_VALUES: readonly SubcardOnlineState[] = [
  SubcardOnlineState.online,
  SubcardOnlineState.versionMismatch,
];

export enum SubcardPresence {
  noSubcard = 0,
  haveSubcard = 1,
  noOutputSubcard = 2,
  noInputSubcard = 3,
}

/** Whether a card is plugged into a slot or onto another card. */
export enum CardMode {
  MotherCard = 0,
  DaughterCard = 1,
}

export enum ConnectorPluginMode {
  fixed = 0,
  plugin_type = 1,
}

export enum SubcardSettingStatus {
  idle = 0,
  setting = 1,
}

export enum SubcardSettingType {
  ip = 1,
}

export enum IgmpVersion {
  v1 = 1,
  v2 = 2,
  V3 = 3,
}

export enum VpuValidity {
  invalid = 0,
  valid = 1,
}

/** Whether a slot borrows or lends the layer resources of an output card. */
export enum VpuBorrowMode {
  borrowIn = 1,
  borrowOut = 2,
}

/** The kind of a device's LINK ports: the `boardId` of its link card. */
export enum SfpModuleKind {
  fallback = -1,
  solderedCXP = 0,
  pluggableCXP = 1,
  pluggableQSFP = 2,
}

/** The reported state of a desk key. After `none` and `unchanged` the key keeps the state that was known before. */
export enum KeyStateCode {
  none = 0,
  unchanged = 1,
  bound = 2,
  /** The object of the key is selected or switched on. */
  active = 3,
  disabled = 4,
  /** The key no longer has an object. */
  empty = 5,
  inPreview = 6,
  onAir = 7,
  /** The key acts on several things that differ, or its source has no signal. */
  mixed = 8,
  page = 10,
  cueIdle = 501,
  cuePlaying = 504,
  cuePaused = 505,
  cueSelected = 509,
  cueFault = 510,
}

/** The light of a desk key. */
export enum KeyLight {
  normal = 0,
  dark = 1,
  lit = 2,
  active = 3,
  warning = 4,
  preview = 5,
  programme = 6,
}

/** The `ratioScale` of brightness: a `ratio` of as much is full brightness. It also holds where a device gives no scale. */
export const BRIGHTNESS_RATIO_SCALE = 1000;

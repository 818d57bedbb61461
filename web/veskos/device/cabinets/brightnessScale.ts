/** The `ratio` that stands for full brightness. It also holds where a device gives no `ratioScale`. */
export const BRIGHTNESS_RATIO_SCALE = 1000;

/** The size of the virtual canvas on which layer windows are placed, in pixels. */
export const CANVAS_EXTENT = { w: 500_000, h: 500_000 } as const;

/** The bounds of a layer window, in canvas pixels. */
export const LAYER_WINDOW_BOUNDS = {
  minw: 64,
  minh: 64,
  maxx: CANVAS_EXTENT.w,
  maxy: CANVAS_EXTENT.h,
  // The greatest width: twice 65535, and not a power of two.
  maxw: 131_070,
  maxh: 131_070,
} as const;

export const CANVAS_LIMITS = {
  ...LAYER_WINDOW_BOUNDS,
  minx: -CANVAS_EXTENT.w,
  miny: -CANVAS_EXTENT.h,
  // The width that is assumed for a source or layer whose size is missing or zero.
  defaultW: 1920,
  defaultH: 1080,
} as const;

/** The least width and height of a crop, in pixels of its source. */
export const CROP_MIN_SIZE = 64;

/** The colour between the windows of a multiviewer, unless the operator chooses another one. */
export const DEFAULT_MVR_BACKGROUND = { R: 0, G: 0, B: 0 } as const;

/** The colour of a screen on a canvas where no layer lies. */
export const DEFAULT_SCREEN_BACKGROUND = { R: 33, G: 38, B: 48, opacity: 1 } as const;

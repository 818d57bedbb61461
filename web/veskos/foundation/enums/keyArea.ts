/** The kind of a key area or of a bound object: the `areaType` of bindings and stored desk configurations. */
export enum CommandCategory {
  printing = 0,
  screen = 1,
  device = 2,
  input = 3,
  layer = 4,
  preset = 5,
  custom = 6,
  companion = 7,
  screenPgm = 303,
  screenPvw = 304,
  galleryBkg = 305,
  logo = 306,
  bkg = 307,
  captureSource = 308,
  stitchSource = 309,
  linkSource = 310,
}

/** The numbered screen regions of the desk layout. */
export enum ScreenNumber {
  screen1 = 1,
  screen2 = 2,
  screen3 = 3,
  screen4 = 4,
  screen5 = 5,
  screen6 = 6,
  screen7 = 7,
  screen8 = 8,
  screen9 = 9,
  screen10 = 10,
  screen11 = 11,
  screen12 = 12,
  screen13 = 13,
}

export enum LibraryViewMode {
  card = 0,
  list = 1,
}

export enum LibraryItemAction {
  reName = 'reName',
  detail = 'detail',
  cover = 'cover',
  delete = 'delete',
}

/** The regions in which an item is in use, as bits. */
export enum RegionUsage {
  none = 0,
  pgm = 2,
  pvw = 4,
  both = 6,
}

export enum AlertInterruptMode {
  close = 0,
  onlyMinor = 1,
  onlyPrimary = 2,
  interruptAll = 3,
}

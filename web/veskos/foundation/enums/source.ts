/** The kind of a source. A source is known by type and id together: the type says which list the id refers to. */
export enum LayerSourceType {
  /** The layer has no source at all. */
  empty = 0,
  /** The layer has no source, but still an interface id, from which it takes its source name and size. */
  noSource = 1,
  input = 2,
  PGM = 3,
  PVW = 4,
  BKG = 5,
  Logo = 6,
  IPC = 7,
  crop = 8,
  splice = 9,
  IPCSplice = 10,
  internal = 11,
  internalPic = 12,
  UDisk = 13,
  pictureOSD = 14,
  textOSD = 15,
  liveBKG = 20,
  /** A background in a single colour. Its source id is 0, and it has a `colorInfo`. */
  solidColorBKG = 22,
  /** A background picture in source lists and in the business snapshot. On a layer it is `BKG`. */
  bkgPicture = 999,
}

/** The type that source lists give an input or crop of a linked interface. On a layer this number is `IPCSplice`. */
export const LINKED_SOURCE_TYPE = 10;

/** The tabs of the source picker. Each text is the message id of the title. */
export enum LayerSourceTabLabel {
  Input = 'layer-source-tab-input',
  Screen = 'layer-source-tab-screen',
  VideoSource = 'layer-source-tab-video-source',
  InternetSource = 'layer-source-tab-internet-source',
  Gallery = 'layer-source-tab-gallery',
  InputSource = 'editor-source-tab-input',
  Picture = 'layer-source-tab-picture',
  LogoPicture = 'layer-source-tab-logo-picture',
  OSDPicture = 'layer-source-tab-osd-picture',
  TextOSD = 'layer-source-tab-text-osd',
  Bkg = 'layer-source-tab-text-bkg',
  LiveBKG = 'layer-source-tab-live-bkg',
  SolidColorBkg = 'layer-source-tab-solid-color-bkg',
}

/** The category of an item in the source and resource lists. */
export enum ResourceCategory {
  inputOutputInterface = 0,
  cropSource = 1,
  joinSource = 2,
  groupSource = 3,
  inlaySource = 4,
  imageType = 5,
  screenType = 6,
  layerType = 7,
  sceneType = 8,
  sceneGroup = 9,
  inputInterface = 10,
  outputInterface = 11,
}

/** The reason why a layer operation exceeds a device's resources, as the layer views name it. */
export enum LayerResourceState {
  notOver = 0,
  isResourceOver = 1,
  isNumberOver = 2,
  isMainResourceOver = 3,
  isCutMoreThanFill = 4,
  isCutResourceOver = 5,
  isLiveBKGNoOutputResourceOver = 7,
}

/** The verdict of a resource assessment, numbered like `LayerResourceState`. */
export enum AssessCheckResult {
  pass = 0,
  resourceOverLimit = 1,
  countOverLimit = 2,
  mainOverLimit = 3,
  cutSourceCapacityGreaterThanFill = 4,
  cutOverLimit = 5,
  liveBKGNoOutputResourceOver = 7,
}

/** The order of verdicts. The verdict on several layers is the first of these that any layer has, or else `pass`. */
export const ASSESS_RESULT_PRECEDENCE: readonly AssessCheckResult[] = [
  AssessCheckResult.mainOverLimit,
  AssessCheckResult.resourceOverLimit,
  AssessCheckResult.countOverLimit,
  AssessCheckResult.cutSourceCapacityGreaterThanFill,
  AssessCheckResult.cutOverLimit,
  AssessCheckResult.liveBKGNoOutputResourceOver,
];

/** The `isLink` of an interface's `linkInfo`. */
export enum SourceLinkMode {
  local = 0,
  link = 1,
}

/** The kind of a picture: its `pictureObj.type`. */
export enum PictureType {
  BKG = 1,
  LOGO = 2,
  OSD = 3,
}

/** The `pictureType` of a picture request. */
export enum PictureVariant {
  Origin = 0,
}

/** The `status` of the picture parts detail. */
export enum GalleryState {
  loading = 0,
  ready = 1,
}

/** The way in which a picture is fitted: by cutting a part out of it, or by scaling the whole. */
export enum CropEditMode {
  crop = 0,
  trim = 1,
}

export enum LiveBkgType {
  interface = 1,
  screen = 2,
}

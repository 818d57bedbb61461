/** The fields of a timing form, in form order. */
export enum TimingField {
  colorSpace = 0,
  colorDepth = 1,
  interlaced = 2,
  refresh = 3,
  /** The number of active pixels. */
  horizontal_addTime = 4,
  horizontal_frontPorch = 5,
  horizontal_sync = 6,
  horizontal_syncPolarity = 7,
  horizontal_totalTime = 8,
  /** The number of active lines. */
  vertical_addTime = 9,
  vertical_frontPorch = 10,
  vertical_sync = 11,
  vertical_syncPolarity = 12,
  vertical_totalTime = 13,
  dynamicRange = 14,
}

/** The `type` of an item of a source's static HDR metadata. */
export enum HdrMetadataField {
  electroOpticalTransferFunction = 0,
  whitePointX = 1,
  whitePointY = 2,
  maxDisplayMasteringLuminance = 3,
  minDisplayMasteringLuminance = 4,
  maximumContentLightLevel = 5,
  maximumFrameAverageLightLevel = 6,
  /** X and Y of the white point together. Only the panels use this value; devices never report it. */
  whitePoint = 7,
}

export enum EdidTimingStandard {
  NoStandard = 0,
  DMT = 1,
  CVT = 2,
  CVT_RBV1 = 3,
  CVT_RBV2 = 4,
  CVT_RBV3 = 5,
  CEA = 6,
  SMPTE = 7,
}

export enum InterlaceMode {
  LineByLine = 0,
  Interlaced = 1,
}

export enum TimingSelect {
  presetTiming = 0,
  custom = 1,
  presetThumbTiming = 2,
  edidFile = 3,
}

export enum OverBandwidthStatus {
  notOver = 0,
  isOverMax = 1,
  isOverMin = 2,
}

export enum TimingCheckState {
  standard = 0,
  nonstandard = 1,
}

/** The reason for which a picture file is refused before its upload. The plural members are for a batch of files. */
export enum UploadErrorType {
  typeError = 0,
  typeErrors = 1,
  overSize = 2,
  overSizes = 3,
  lessSize = 4,
  lessSizes = 5,
  nameEmpty = 6,
  namesEmpty = 7,
  damagedError = 8,
  damagedErrors = 9,
  moreThen512Error = 10,
  lessThen128Error = 11,
  capacityNotEnough = 12,
  maxNumberError = 13,
  overProductSize = 14,
  overProductSizes = 15,
  overFileSize = 16,
  overFileSizes = 17,
}

/** The states of a picture import, export or capture. Each text is the message id shown for it. */
export enum PictureTransferMessage {
  Importing = 'picture-importing',
  ImportInterrupt = 'picture-import-interrupt',
  ImportSuccess = 'picture-import-success',
  ImportCancel = 'picture-import-cancel',
  ImportFail = 'import-fail',
  Exporting = 'picture-exporting',
  ExportSuccess = 'picture-export-success',
  ExportCancel = 'picture-export-cancel',
  SavePicture = 'capture-picture-saving',
  SaveSuccess = 'capture-save-success',
}

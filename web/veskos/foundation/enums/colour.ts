export enum ColorSpace {
  RGB444 = 0,
  YCbCr444 = 1,
  YCbCr422 = 2,
  YCbCr420 = 3,
}

export enum ColorDepth {
  bit8 = 8,
  bit10 = 10,
  bit12 = 12,
}

export enum ColorRange {
  limited = 0,
  full = 1,
  auto = 255,
}

export enum ColorGamut {
  Rec709 = 0,
  DCIP3 = 1,
  Rec2020 = 2,
  P3D65 = 3,
  custom = 4,
  fromInput = 255,
}

export enum DynamicRangeMode {
  SDR = 0,
  HDR10 = 1,
  HLG = 2,
  fromInput = 255,
}

export enum ThreeDSourceFormat {
  none = 0,
  sideBySide = 1,
  topBottom = 2,
  framePacking = 3,
  FromInput = 255,
}

export enum EyePriority {
  left = 0,
  right = 1,
}

export enum HdcpMode {
  off = 0,
  HDCP_1_4 = 1,
  HDCP_1_3 = 2,
  HDCP_2_2 = 3,
}

export enum TakeReportStatus {
  Start = 1,
  End = 2,
}

export enum TakeDirection {
  PVW2PGM = 0,
  PGM2PVW = 1,
}

export enum SwitchEffectType {
  CUT = 0,
  FADE = 1,
}

export enum PresetLoadType {
  absolute = 1,
  relative = 2,
}

export enum SceneDisplayType {
  controlledScreens = 1,
  mergedControl = 2,
  switchScene = 3,
}

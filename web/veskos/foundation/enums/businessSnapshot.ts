/** The region of a screen in which the operator works. */
export enum ActiveRegion {
  INACTIVATED = 0,
  PGM = 2,
  PVW = 4,
}

export enum AdditionInfoSign {
  projectId = 1,
  takeCutEffect = 2,
  sceneInfo = 3,
  signalType = 4,
  devicieIp = 5,
  deviceName = 6,
  deviceSn = 7,
  screenSelected = 8,
}

/** The light of a key that acts on several screens. */
export enum FuncKeyState {
  off = 0,
  on = 1,
  mixed = 2,
}

// The commands of desk keys. All groups share one numbering, and a command is run by the handler with its member's
// name. The odd spellings are therefore part of the protocol.

export enum ScreenCommandCode {
  screenCreate = 100,
  screenSelect = 101,
  screenActive = 102,
  screenUnselect = 103,
  screenDelete = 104,
  screenDeleteMuti = 105,
  screenSelectActive = 106,
  screenDeleteEmpty = 999,
}

export enum LayerCommandCode {
  layerZOrder = 0,
  layerCreate = 200,
  layerSelect = 201,
  layerDelete = 202,
  layerDeleteMulti = 203,
  layerEnable = 204,
  layerselectAndActive = 205,
  inputSwitch = 300,
  layerFullscreen = 500,
  layerFullOutput = 501,
  layerCopy = 502,
  layerMirror = 503,
  layerTop = 504,
  /** Moves the layer up by one. The desk key of the same name brings it to the front. */
  layerUp = 505,
  layerBottom = 506,
  layerDown = 507,
  layerCutout = 508,
}

export enum FuncCommandCode {
  playPreset = 401,
  layerEffectTimeAdd = 509,
  layerEffectTimeQuickAddStart = 510,
  LayerEffectTimeQuickAddEnd = 511,
  layerEffectTimeMinus = 512,
  layerEffectTimeQuickMinusStart = 513,
  layerEffectTimeQuickMinusEnd = 514,
  layerEffectSwitch = 515,
  layerEffectSwitchReverse = 516,
  screenFreeze = 517,
  screenFTB = 518,
  /** The command of the SHIFT key. */
  ctrl = 519,
  presetSave = 520,
  switchDel = 521,
  switchMutiDel = 522,
  lockPanel = 523,
  unlockPanel = 524,
  TbarLock = 525,
  /** The command of the KVM key. */
  media = 526,
  mvr = 527,
  powerOff = 528,
  matchPGM = 529,
  PGMEdit = 530,
  take = 531,
  cut = 532,
  swap = 533,
  loadNextPreset = 574,
  showStaticImage = 575,
  showDeviceMonitoring = 576,
  showVideo = 577,
  showTimeCode = 578,
  switchNext = 579,
  amplifierImage = 580,
  reduceImage = 581,
  mainScreen = 582,
  deviceSwitch = 586,
  inputTypeSwitch = 587,
  sourceBackupSwitch = 588,
  companionSwitchOn = 590,
  companionSwitchOff = 591,
  loadToPgm = 592,
}

export enum NumPadKeyCode {
  num0 = 534,
  num1 = 535,
  num2 = 536,
  num3 = 537,
  num4 = 538,
  num5 = 539,
  num6 = 540,
  num7 = 541,
  num8 = 542,
  num9 = 543,
  point = 544,
  add = 545,
  minus = 546,
  back = 547,
  enter = 548,
  pageUp = 549,
  pageDown = 550,
}

export enum PtzKeyCode {
  ptzUp = 555,
  ptzDown = 556,
  ptzLeft = 557,
  ptzRight = 558,
  ptzPreset1 = 559,
  ptzPresetApply1 = 560,
  ptzPreset2 = 561,
  ptzPresetApply2 = 562,
  savePresetPositon = 563,
  ptzPreset3 = 564,
  ptzPresetApply3 = 565,
  ptzPreset4 = 566,
  ptzPresetApply4 = 567,
  ptzStop = 585,
}

export enum PresetCommandCode {
  /** The only number that two groups contain. The preset group runs it. */
  playPreset = 401,
  savePreset = 551,
  deletePreset = 552,
  deleteAllPreset = 553,
}

export enum InputCommandCode {
  backupSwitch = 554,
}

export enum DeviceCommandCode {
  deviceSelect = 568,
  deviceUnselect = 569,
}

export enum CueCommandCode {
  playCue = 570,
  startAnewCue = 571,
  stopCue = 572,
  previousCue = 573,
  nextCue = 583,
}

export enum TimeCodeCommandCode {
  startTimeCode = 584,
  resetTimeCode = 589,
  timeCodePutSourec = 593,
  timeCodePutFPS = 594,
}

export enum MidiCommand {
  setBinds = 595,
}

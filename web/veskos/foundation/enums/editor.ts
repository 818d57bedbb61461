/** The attribute panel that is open. */
export enum EditorAttrKind {
  LayerAttr = 0,
  LiveBKGAttr = 1,
}

/** The options of the scene list that the operator can tick. */
export enum SceneSettingOption {
  showSerial = 'showSerial',
  executeKeyframes = 'executeKeyframes',
  takeSpecialEffects = 'takeSpecialEffects',
  screenView = 'screenView',
}

/** How many of the selected screens have a switch on: none, all or some. */
export enum MixedSwitchState {
  unopen = 0,
  opened = 1,
  mix = 2,
}

/** The state of the operating workspace. */
export enum RunState {
  READY = 0,
  RUNNING = 1,
  INIT = 2,
}

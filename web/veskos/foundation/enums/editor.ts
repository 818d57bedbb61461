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

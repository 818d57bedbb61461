/** The commands for the data-change manager. Those about the names and the making of objects have no handler there. */
export enum DataChangeCommandTag {
  initDataChangeTag = 'initDataChangeTag',
  clearPanelBusinessTag = 'clearPanelBusinessTag',
  rePutDataChangeTag = 'rePutDataChangeTag',
  funcListTag = 'funcListTag',
  activeScreenTag = 'activeScreenTag',
  selectScreenTag = 'selectScreenTag',
  createEmptyScreenTag = 'createEmptyScreenTag',
  createScreenTag = 'createScreenTag',
  createdScreenTag = 'createdScreenTag',
  deleteScreenTag = 'deleteScreenTag',
  reNameScreenTag = 'reNameScreenTag',
  setActiveScreenLayersTag = 'setActiveScreenLayersTag',
  selectLayerTag = 'selectLayerTag',
  selectBkgLayerTag = 'selectBkgLayerTag',
  sceneCreateTag = 'sceneCreateTag',
  sceneDeleteTag = 'sceneDeleteTag',
  sceneRenameTag = 'sceneRenameTag',
  sceneOnScreenDisplayTag = 'sceneOnScreenDisplayTag',
  sceneSortTag = 'sceneSortTag',
  swapTag = 'swapTag',
  effectDataTag = 'effectDataTag',
  lockPanelTag = 'lockPanelTag',
  changeDeviceTag = 'changeDeviceTag',
  changeSignalTypeTag = 'changeSignalTypeTag',
  saveTag = 'saveTag',
  setIsClearConsoleData = 'setIsClearConsoleData',
  appendSceneBindDataTag = 'appendSceneBindDataTag',
  setMiniBindingConfigMap = 'setMiniBindingConfigMap',
  setMiniBindingPosition = 'setMiniBindingPosition',
  mvrModeChangeTag = 'mvrModeChangeTag',
  isSelected13Select8MvrInterfaceTag = 'isSelected13Select8MvrInterfaceTag',
  deletedLayersTag = 'deletedLayersTag',
  layersCutTag = 'layersCutTag',
  deletedPresetsTag = 'deletedPresetsTag',
  awaitLayerTag = 'awaitLayerTag',
  layerMadeTag = 'layerMadeTag',
  loadToPgmTag = 'loadToPgmTag',
  /**
   * The start of the small console's desk. A number among texts, because it shares the numbering of the command codes.
   * The text "596" is no tag.
   */
  miniConsoleReady = 596,
  clearDataChangeBodyDataTag = 'clearDataChangeBodyDataTag',
}

/** The kinds of business data that the page posts to the command worker. */
export enum BizDataTag {
  deviceTag = 'biz-device-tag',
  screenTag = 'biz-screen-tag',
  layerTag = 'biz-layer-tag',
  inputTag = 'biz-input-tag',
  presetTag = 'biz-preset-tag',
  engineData = 'biz-engine-tag',
  editorModel = 'biz-editor-model-tag',
  screenModel = 'biz-screen-model-tag',
  deviceDescriptions = 'biz-device-descriptions-tag',
  orlanminiDeviceListTag = 'biz-orlanmini-device-list-tag',
  miniBindingConfigMapTag = 'biz-mini-binding-config-map-tag',
  miniFeatureXmlMapTag = 'biz-mini-feature-xml-map-tag',
}

/** The messages that fill the console model store. */
export enum ConsoleModelTag {
  /** Several fields at once, each under its own tag. */
  fullDataTag = '1',
  screenTag = '100',
  deviceTag = '200',
  inputTag = '300',
  layerTag = '400',
  presetTag = '500',
  customTag = '600',
  createScreenTag = '700',
  createPresetTag = '800',
  /** The same text as `customTag`: both fill `engineData`. */
  engineCommonDataTag = customTag,
  bindingTag = 'bindingTag',
  pushProgressValueTag = 'pushProgressValueTag',
  inputSourceMapTag = 'inputSourceMapTag',
  miniDeviceListTag = 'miniDeviceListTag',
  miniFeatureXmlMapTag = 'miniFeatureXmlMapTag',
  isInitDefaultOrlanminiTag = 'isInitDefaultOrlanminiTag',
  xmlCacheTag = 'xmlCacheTag',
}

/** The messages between the virtual console window and the main page. */
export enum VirtualConsoleTag {
  virtualConsoleReady = '0',
  virtualConsoleClose = '1',
  consoleType = '2',
  pcVeskoReload = '3',
  closePcVirtualWinow = '4',
  resetKeysStateTag = 'resetKeysStateTag',
  changeLangTag = 'changeLangTag',
  changeDeviceTag = 'changeDeviceTag',
  changeSourceTypeTag = 'changeSourceTypeTag',
  changeBatchBindDeviceTag = 'changeBatchBindDeviceTag',
  orlanminiDataChangeTag = 'orlanminiDataChangeTag',
  miniBindingConfigMapTag = 'miniBindingConfigMapTag',
  routeData = 'routeData',
  habitPositionsTag = 'habitPositionsTag',
  controlsHeldTag = 'controlsHeldTag',
}

export enum ConsoleStatusTag {
  screenBlockListTag = 'console-tbar-start-tag',
  workModeStatusTag = 'work-mode-status-tag',
  isVirtualConsoleReady = 'is-virtual-console-ready',
  consoleType = 'console-type',
  activeConfigMidiInfo = 'active-config-midiInfo',
  activeHabitConfig = 'active-habit-config',
  screensBlockageStatusTag = 'screens-blockage-status-tag',
}

export enum AppEvent {
  userInfo = 'user-info',
  clearUserInfo = 'clear-user-info',
  updateLang = 'update-lang',
  updateRoute = 'update-route',
  checking = 'device-checking',
  upgrade = 'device-upgrade',
  tokenExpired = 'token-expired',
  testPattern = 'test-pattern',
  screenBrightness = 'screen-brightness',
  updateDepth = 'update-depth',
  changeDeliveryMode = 'change-delivery-mode',
}

/** The actions of the canvas editors' toolbars. Icon names and tooltip ids end in these texts. */
export enum ToolbarActionId {
  /** The action that undoes the last change. */
  cancel = 'cancel',
  redo = 'redo',
  shrink = 'shrink',
  enlarge = 'enlarge',
  oneToOne = 'one-one',
  fitSelect = 'fit-select',
  fitScreen = 'fit-screen',
  alignLeft = 'align-left',
  alignRight = 'align-right',
  alignTop = 'align-top',
  alignBottom = 'align-bottom',
  alignHorCenter = 'align-hor-center',
  alignVerticalCenter = 'align-vertical-center',
  alignCenter = 'align-center',
  mirror = 'mirror',
  delete = 'delete',
  clear = 'clear',
  freeze = 'freeze',
  lock = 'lock',
  unlocked = 'unlocked',
  copy = 'copy',
  screenAlignLeft = 'screen-align-left',
  screenAlignRight = 'screen-align-right',
  screenAlignTop = 'screen-align-top',
  screenAlignBottom = 'screen-align-bottom',
  screenArrangementLeft = 'screen-arrangement-left',
  screenArrangementTop = 'screen-arrangement-top',
  horPaving = 'hor-paving',
  verticalPaving = 'vertical-paving',
  fullScreen = 'full-screen',
  forward = 'forward',
  backward = 'backward',
  top = 'top',
  bottom = 'bottom',
  grid = 'grid',
  gridColor = 'grid-color',
  gridSpaceX = 'grid-space-x',
  gridSpaceY = 'grid-space-y',
  gridAdsorption = 'grid-adsorption',
  createCabinet = 'create-cabinet',
  disconnectLink = 'disconnectLink',
  boxLibrary = 'boxLibrary',
}

export const getToolbarIconName = <Id extends ToolbarActionId>(action: Id) => `top-toolbars-${action}` as const;
export const getToolbarTooltipId = <Id extends ToolbarActionId>(action: Id) => `top-toolbar-${action}` as const;

/** The keys by which items of the workspace toolbar are hidden or disabled. Their spellings are fixed. */
export const TOOLBAR_ITEM_KEYS = {
  effect: 'effect',
  effectTime: 'effecct',
  swap: 'swap',
  tbarProgress: 't-bar',
  screenPreview: 'screenPreview',
  brightness: 'brightness',
  layoutData: 'layerLayout',
  screenAudioSetting: 'screenAudioSetting',
  mode: 'all',
} as const;

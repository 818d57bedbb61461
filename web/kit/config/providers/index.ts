export { configureKit, type KitPlatform, type KitSettings, useKitSetting } from '../kitSettings';
export { KitLocaleContext, KitThemeContext, useConfig } from '../useConfig';
export { KitComponentConfigProvider } from './KitComponentConfigProvider';
export { KitConfigProvider, type KitConfigProviderProps, SharedConfigProvider } from './KitConfigProvider';

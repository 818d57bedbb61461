export { configureKit, type KitPlatform, type KitSettings, useKitSetting } from '../kitSettings';
export { KitLocaleContext, KitThemeContext, useConfig } from '../useConfig';
export { KitComponentConfigProvider } from './KitComponentConfigProvider';
export { KitConfigProvider } from './KitConfigProvider';
export { type KitConfigProviderProps, SharedConfigProvider } from './SharedConfigProvider';

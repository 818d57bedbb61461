// Colours and themes. Nothing here needs React, and only applying a theme needs a document, so workers may import it.
export { switchBodyTheme } from '../switchBodyTheme';
export { buildLookTokens, isDarkTheme, type LookTokens } from './buildLookTokens';
export { buildThemeTokens, type ThemeTokenName, type ThemeTokens } from './buildThemeTokens';
export {
  applyThemeVars,
  getGlobalTheme,
  getThemeToken,
  setGlobalTheme,
  type TokenName,
  themeChoice,
  toKnownTheme,
} from './globalTheme';
export { THEME_ALPHA, THEME_PALETTE } from './palette';
export { PLATFORM_THEME, PlatformCode } from './platformTheme';
export { getThemeNameId, isThemeId, ThemeId } from './themeId';
export { THEME_TOKEN_MAPS, THEMES, type ThemeEntry } from './themes';

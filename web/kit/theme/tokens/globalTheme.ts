import { createRememberedChoice } from '../../config/rememberedChoice';
import { componentSizeScale } from '../sizes';
import { matchAnyClass, switchBodyTheme } from '../switchBodyTheme';
import { buildLookTokens, isDarkTheme, type LookTokens } from './buildLookTokens';
import { buildThemeTokens, type ThemeTokens } from './buildThemeTokens';
import { isThemeId, ThemeId } from './themeId';
import { getThemeClass, THEMES } from './themes';

type AllTokens = ThemeTokens & LookTokens;
export type TokenName = keyof AllTokens;

const THEME_CLASS_PATTERN = matchAnyClass(THEMES.map((entry) => entry.class));

/** The stored theme. A page that wants a default of its own hands its provider `themeChoice.get() ?? ThemeId.gray`. */
export const themeChoice = createRememberedChoice('theme', (stored) => [Number(stored)].find(isThemeId));

/** The tokens of each theme, kept because canvases ask for colours while they draw. */
const tokensByTheme = new Map<ThemeId, AllTokens>();

export const getGlobalTheme = (): ThemeId => themeChoice.get() ?? ThemeId.default;

export const toKnownTheme = (theme: unknown): ThemeId => (isThemeId(theme) ? theme : ThemeId.default);

/** Sets the page's theme. It is stored for the next start only when it is the operator's choice. */
export function setGlobalTheme(theme: ThemeId, { isChoice = true } = {}): void {
  if (isChoice) themeChoice.set(toKnownTheme(theme));
  else themeChoice.use(toKnownTheme(theme));
  applyThemeVars(theme);
}

export function applyThemeVars(theme?: ThemeId, tokens?: Readonly<Record<string, string>>): void {
  const known = toKnownTheme(theme);
  publish('theme', declareProperties(tokens ?? buildThemeTokens(known)));
  publish('theme-look', [
    ...declareProperties(buildLookTokens(known)),
    `color-scheme: ${isDarkTheme(known) ? 'dark' : 'light'};`,
  ]);
  componentSizeScale.setCssN();
  switchBodyTheme(THEME_CLASS_PATTERN, getThemeClass(known));
}

/** A colour of the current theme as a value, for what a style sheet cannot reach. */
export function getThemeToken(name: TokenName): string;
export function getThemeToken<Name extends TokenName>(names: readonly Name[]): Record<Name, string>;
export function getThemeToken(asked: TokenName | readonly TokenName[]): string | Record<string, string> {
  const theme = getGlobalTheme();
  const tokens = tokensByTheme.get(theme) ?? { ...buildThemeTokens(theme), ...buildLookTokens(theme) };
  tokensByTheme.set(theme, tokens);
  return typeof asked === 'string' ? tokens[asked] : Object.fromEntries(asked.map((name) => [name, tokens[name]]));
}

const declareProperties = (tokens: Readonly<Record<string, string>>) =>
  Object.entries(tokens).map(([name, value]) => `--${name}: ${value};`);

function publish(key: string, declarations: string[]): void {
  const style =
    document.head.querySelector(`style[data-key="${key}"]`) ??
    document.head.appendChild(document.createElement('style'));
  style.setAttribute('data-key', key);
  style.textContent = `:root {\n${declarations.join('\n')}\n}`;
}

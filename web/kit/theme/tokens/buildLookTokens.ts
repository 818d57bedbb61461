import { BLACK, getContrast, isDarkColor, makeReadable, mixColors, WHITE, withOpacity } from './colorMath';
import type { ThemeId } from './themeId';
import { THEME_TOKEN_MAPS } from './themes';

export type LookTokens = Readonly<ReturnType<typeof buildLookTokens>>;

/**
 * The colours of one meaning: `x` for marks and outlines, `x-soft` to tint a surface, `x-text` for text on every
 * surface, and `on-x` for text on `x-fill`.
 */
type Signal<Name extends string> = Record<Name | `${Name}-${'soft' | 'text' | 'fill'}` | `on-${Name}`, string>;

const SOFT_OPACITY = 0.16;
/** The least contrast that a colour must have for white text. A lighter one would lose its meaning by the darkening. */
const LEAST_CONTRAST_FOR_WHITE = 3;

/**
 * The colours of a theme by what they are for. Views use these (`var(--panel)`, `var(--programme)`); the numbered
 * tokens are for the places that need one particular colour.
 */
export function buildLookTokens(theme: ThemeId) {
  const vars = THEME_TOKEN_MAPS[theme];
  const { bg01: panel, text01: text } = vars;
  const isDark = isDarkColor(panel);
  const surfaces = {
    canvas: vars.bg05,
    panel,
    bar: mixColors(panel, text, 0.04),
    floating: vars.bgPop01,
    field: isDark ? mixColors(panel, BLACK, 0.4) : vars.bgPop01,
    button: isDark ? mixColors(vars.canvas01, text, 0.03) : vars.bgPop01,
  };
  const backgrounds = Object.values(surfaces);

  function signal<Name extends string>(name: Name, color: string): Signal<Name> {
    const carriesWhite = getContrast(WHITE, color) >= LEAST_CONTRAST_FOR_WHITE;
    return {
      [name]: color,
      [`${name}-soft`]: withOpacity(color, SOFT_OPACITY),
      [`${name}-text`]: makeReadable(color, [...backgrounds, mixColors(panel, color, SOFT_OPACITY)]),
      [`${name}-fill`]: carriesWhite ? makeReadable(color, [WHITE]) : color,
      [`on-${name}`]: carriesWhite ? WHITE : vars.text07,
    } as Signal<Name>;
  }

  return {
    ...surfaces,
    hover: withOpacity(text, 0.08),
    pressed: withOpacity(text, 0.14),
    line: withOpacity(text, 0.12),
    'line-strong': vars.border01,
    text,
    'text-quiet': makeReadable(vars.text02, backgrounds),
    'text-hint': makeReadable(mixColors(panel, text, 0.4), [surfaces.field, panel]),
    'text-disabled': withOpacity(text, isDark ? 0.36 : 0.45),
    'floating-shadow': `0 0 0 1px ${withOpacity(text, 0.14)}, 0 8px 24px ${isDark ? vars.bk50 : vars.bk20}`,
    ...signal('selected', vars.a06),
    ...signal('programme', vars.r05),
    ...signal('preview', vars.g06),
    ...signal('accepted', vars.g06),
    ...signal('attention', vars.gl06),
    ...signal('error', vars.r06),
  };
}

export const isDarkTheme = (theme: ThemeId) => isDarkColor(THEME_TOKEN_MAPS[theme].bg01);

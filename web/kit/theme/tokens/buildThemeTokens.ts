/*
 * Turns a theme's token map into the flat set of values that is published as custom properties.
 * The list of names serves twice: it gives the type of the tokens, and it decides which values
 * leave `buildThemeTokens`. In between, the map's camel-case entries get their kebab-case names
 * and pairs of colours are joined into gradients.
 */
import type { ThemeId } from './themeId';
import { THEME_TOKEN_MAPS } from './themes';

// biome-ignore format: a hundred short names read better in rows
const TOKEN_NAMES = [
  'transparent', 'text01', 'text02', 'text03', 'text04', 'text05', 'text06', 'text07', 'border01', 'bg05', 'bg04',
  'bg03', 'bg02', 'bg01', 'bg06', 'bg07', 'bg08', 'bg09', 'bg10', 'mark01', 'mark02', 'canvas01', 'canvas02',
  'canvas02-canvas02-1', 'canvas03', 'canvas04', 'canvas05', 'canvas06', 'canvas07', 'border02', 'border03',
  'border04', 'text-btn', 'text-btn02', 'bg-pop01', 'bg-pop02', 'bg-pop03', 'ret-white', 'nav-list06', 'nav-list07',
  'nav-list05', 'nav01-nav02', 'a01', 'a06-1', 'a03', 'a04', 'a05', 'a06', 'a07', 'a08', 'a09', 'a11-a12', 'a20',
  'a21', 'tb01', 'tb06-1', 'tb06', 'b01', 'b01-1', 'b06-1', 'b03', 'b04', 'b05', 'b06', 'b07', 'b08', 'bk', 'r01',
  'r06-1', 'r05', 'r06', 'gl01', 'gl06-1', 'gl05', 'gl06', 'gl07', 'gl08', 'y05', 'y06', 'g01', 'g06-1', 'g03', 'g06',
  'g07', 'g08', 'gb03', 'gb04', 'p03', 'p04', 'p05', 'm03', 'm04', 'wt10', 'wt20', 'wt30', 'wt40', 'wt50', 'wt60',
  'wt70', 'wt80', 'wt90', 'bk10', 'bk20', 'bk30', 'bk40', 'bk50', 'bk60', 'bk70', 'bk80', 'bk90',
] as const;

/** A token as styles and code know it: `a06` is the custom property `--a06`. */
export type ThemeTokenName = (typeof TOKEN_NAMES)[number];
export type ThemeTokens = Readonly<Record<ThemeTokenName, string>>;

export function buildThemeTokens(theme: ThemeId): ThemeTokens {
  const vars = THEME_TOKEN_MAPS[theme];
  // The annotation makes the compiler report a listed name that neither the map nor these lines
  // supply. The cast at the end would hide such a gap.
  const values: ThemeTokens = {
    ...vars,
    'text-btn': vars.textBtn,
    'text-btn02': vars.textBtn02,
    'bg-pop01': vars.bgPop01,
    'bg-pop02': vars.bgPop02,
    'bg-pop03': vars.bgPop03,
    'ret-white': vars.retWhite,
    'nav-list05': vars.navList05,
    'nav-list06': vars.navList06,
    'nav-list07': vars.navList07,
    'canvas02-canvas02-1': `linear-gradient(90deg, ${vars.canvas02} 0%, ${vars['canvas02-1']} 98.18%)`,
    'nav01-nav02': `linear-gradient(180deg, ${vars.nav01} 0%, ${vars.nav02} 100%)`,
    'a11-a12': `linear-gradient(135deg, ${vars.a11} 0%, ${vars.a12} 100%)`,
  };
  // The spread also brought in names that are not listed, such as `textBtn`, `nav01` and `a11`.
  // Picking by name drops them, so a new token has to be added to the list before it is published.
  return Object.fromEntries(TOKEN_NAMES.map((name) => [name, values[name]])) as ThemeTokens;
}

/*
 * Checks the colours of the themes from the raw maps to what is drawn with them. The first tests
 * pin the number of tokens, the use of the palette and the distance between related themes, so
 * that an accidental edit shows up. The last group runs once for each theme and measures its text
 * against the surfaces, both for the look tokens and for the framework's theme built from the same
 * id.
 */
import { theme as frameworkThemes } from 'antd';
import { describe, expect, test } from 'vitest';
import { buildFrameworkTheme } from '../buildFrameworkTheme';
import { getContrast, mixColors } from './colorMath';
import type { ThemeTokenMap } from './defaultTokens';
import {
  buildLookTokens,
  buildThemeTokens,
  getThemeToken,
  THEME_PALETTE,
  THEME_TOKEN_MAPS,
  THEMES,
  ThemeId,
} from './index';

const SURFACES = ['canvas', 'panel', 'bar', 'floating', 'field', 'button'] as const;
const SIGNALS = ['selected', 'programme', 'preview', 'accepted', 'attention', 'error'] as const;

test('a theme publishes 110 tokens in kebab case, with gradients in place of their parts', () => {
  const tokens = buildThemeTokens(ThemeId.calmora);
  // Five parts of gradients leave the 112 entries (`canvas02-1`, `nav01`, `nav02`, `a11`, `a12`)
  // and three gradients join them: 112 - 5 + 3 = 110. `canvas02` stays, being a token of its own
  // too.
  expect(Object.keys(THEME_TOKEN_MAPS[ThemeId.calmora])).toHaveLength(112);
  expect(Object.values(tokens).filter(Boolean)).toHaveLength(110);
  expect(tokens['a11-a12']).toBe('linear-gradient(135deg, #1890FF 0%, #1890FF1a 100%)');
  expect(tokens['text-btn']).toBe('#FFFFFF');
  for (const part of ['canvas02-1', 'nav01', 'a11', 'textBtn']) expect(tokens).not.toHaveProperty(part);
});

test('the themes use the whole palette and nothing else', () => {
  // Opacity is cut off before comparing, so `#1890FF1a` counts as `#1890FF`. A colour of six
  // digits does not match the pattern and stays as it is.
  const used = THEMES.flatMap(({ vars }) => Object.values(vars)).map((color) => color.replace(/^(#.{6})..$/, '$1'));
  expect(new Set(used)).toEqual(new Set(Object.values(THEME_PALETTE)));
});

test.each([
  [ThemeId.white, ThemeId.default, 4],
  [ThemeId.korvel, ThemeId.default, 18],
  [ThemeId.duty, ThemeId.default, 11],
  [ThemeId.dastrel, ThemeId.default, 36],
  [ThemeId.calmora, ThemeId.blue, 6],
  [ThemeId.marvane, ThemeId.black, 20],
  [ThemeId.blackU, ThemeId.gray, 45],
])('theme %i differs from theme %i in %i tokens', (theme, relative, count) => {
  const names = Object.keys(THEME_TOKEN_MAPS[theme]) as (keyof ThemeTokenMap)[];
  // Values are compared as text, so a difference in opacity or in the case of a letter counts too.
  expect(names.filter((name) => THEME_TOKEN_MAPS[theme][name] !== THEME_TOKEN_MAPS[relative][name])).toHaveLength(
    count,
  );
});

test('without document and storage, as in a worker, the colours are those of the default theme', () => {
  expect(getThemeToken(['g06', 'r06'])).toEqual({ g06: '#05B44B', r06: '#F5222D' });
});

test('contrast is measured as the guidelines define it', () => {
  expect(getContrast('#000000', '#FFFFFF')).toBeCloseTo(21);
  expect(getContrast('#767676', '#FFFFFF')).toBeCloseTo(4.54, 2);
  // At opacity 0 the foreground mixes into exactly the background, and equal luminances give a
  // ratio of 1.
  expect(getContrast('#00000000', '#FFFFFF')).toBe(1);
});

describe.each(THEMES)('$class', ({ key }) => {
  test('every text is readable on what it is written on', () => {
    const look = buildLookTokens(key);
    const config = buildFrameworkTheme(key, false);
    const token = frameworkThemes.getDesignToken(config);
    const button = config.components?.Button ?? {};
    const texts = [look.text, look['text-quiet'], ...SIGNALS.map((signal) => look[`${signal}-text`])];
    const pairs = [
      ...SURFACES.flatMap((surface) => texts.map((text) => [text, look[surface]])),
      ...SIGNALS.map((signal) => [look[`on-${signal}`], look[`${signal}-fill`]]),
      [look.text, mixColors(look.floating, look.selected, 0.16)],
      [token.colorTextPlaceholder, token.colorBgContainer],
      [token.colorError, look.panel],
      [token.colorLink, look.panel],
      [token.colorTextDescription, token.colorBgElevated],
      [token.colorTextLightSolid, token.colorBgSpotlight],
      [button.primaryColor, button.colorPrimaryHover],
      [button.dangerColor, button.colorErrorHover],
      [button.defaultHoverColor, button.defaultHoverBg],
    ];
    // The negated comparison also catches a missing or unreadable colour: its contrast is NaN,
    // which `< 4.5` would let through. Comparing with an empty list makes a failure print the
    // offending pairs.
    expect(pairs.filter(([text = '', surface = '']) => !(getContrast(text, surface) >= 4.5))).toEqual([]);
  });
});

/*
 * Ties each theme id to its colours and its class name. The map of tokens must be complete, so a
 * new member of `ThemeId` does not compile until it has one. `THEMES` follows from the enum, whose
 * values hold names as well as numbers; `isThemeId` keeps just the numbers.
 */
import {
  BLACK_TOKENS,
  BLACK_U_TOKENS,
  BLUE_TOKENS,
  CALMORA_TOKENS,
  DUTY_TOKENS,
  GRAY_TOKENS,
  MARVANE_TOKENS,
} from './darkTokens';
import { DEFAULT_TOKENS, type ThemeTokenMap } from './defaultTokens';
import { DASTREL_TOKENS, KORVEL_TOKENS, WHITE_TOKENS } from './lightTokens';
import { isThemeId, ThemeId } from './themeId';

export interface ThemeEntry {
  readonly key: ThemeId;
  readonly vars: ThemeTokenMap;
  readonly class: string;
}

export const THEME_TOKEN_MAPS: Readonly<Record<ThemeId, ThemeTokenMap>> = {
  [ThemeId.default]: DEFAULT_TOKENS,
  [ThemeId.blue]: BLUE_TOKENS,
  [ThemeId.black]: BLACK_TOKENS,
  [ThemeId.calmora]: CALMORA_TOKENS,
  [ThemeId.dastrel]: DASTREL_TOKENS,
  [ThemeId.marvane]: MARVANE_TOKENS,
  [ThemeId.korvel]: KORVEL_TOKENS,
  [ThemeId.duty]: DUTY_TOKENS,
  [ThemeId.white]: WHITE_TOKENS,
  [ThemeId.gray]: GRAY_TOKENS,
  [ThemeId.blackU]: BLACK_U_TOKENS,
};

/**
 * The class comes from the enum's member name, so renaming a member changes it: `gray` gives
 * `theme-gray`, while `blackU` gives `theme-ublack`.
 */
export const getThemeClass = (theme: ThemeId) => `theme-${theme === ThemeId.blackU ? 'ublack' : ThemeId[theme]}`;

/** All themes, in the order of their ids. */
export const THEMES: readonly ThemeEntry[] = Object.values(ThemeId)
  .filter(isThemeId)
  .map((key) => ({ key, vars: THEME_TOKEN_MAPS[key], class: getThemeClass(key) }));

export enum ThemeId {
  default = 0,
  blue = 1,
  black = 2,
  calmora = 3,
  dastrel = 4,
  marvane = 5,
  korvel = 6,
  duty = 7,
  white = 8,
  gray = 9,
  blackU = 10,
}

export const isThemeId = (value: unknown): value is ThemeId => typeof value === 'number' && value in ThemeId;

/** The message id of the name under which a theme is offered. */
export const getThemeNameId = (theme: ThemeId) => `enum.theme.${ThemeId[theme]}`;

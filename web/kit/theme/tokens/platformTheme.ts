/*
 * Gives certain platform codes a theme to start with. The map is partial: a code without an entry,
 * such as `mirx`, yields undefined, so whoever reads it has to supply a fallback.
 */
import { ThemeId } from './themeId';

export enum PlatformCode {
  unknown = 0,
  qerz = 1,
  dusa = 2,
  tavo = 3,
  mirx = 4,
  quon = 5,
  bezo = 6,
  wexo = 7,
  dastrel = 8,
  marvane = 9,
  korvel = 10,
  yelt = 19,
  rosk = 20,
  juvo = 23,
  jorb = 24,
}

/** The platforms that have a default theme of their own. */
export const PLATFORM_THEME: Readonly<Partial<Record<PlatformCode, ThemeId>>> = {
  [PlatformCode.qerz]: ThemeId.default,
  [PlatformCode.dusa]: ThemeId.black,
  [PlatformCode.tavo]: ThemeId.calmora,
  [PlatformCode.yelt]: ThemeId.calmora,
  [PlatformCode.dastrel]: ThemeId.dastrel,
  [PlatformCode.marvane]: ThemeId.marvane,
  [PlatformCode.korvel]: ThemeId.korvel,
};

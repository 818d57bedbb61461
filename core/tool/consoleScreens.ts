import type { Display } from '../../platform/index';
import { CONSOLE_MAIN_SCREEN, CONSOLE_SUB_SCREEN } from '../config';

export const getScreenByName = (prefix: string, displays: readonly Display[]) =>
  displays.find(({ label }) => label.startsWith(prefix));

/** The displays that are not built into the hardware console. */
export const getNoConsoleScreens = (displays: readonly Display[]) =>
  displays.filter(({ label }) => !label.startsWith(CONSOLE_MAIN_SCREEN) && !label.startsWith(CONSOLE_SUB_SCREEN));

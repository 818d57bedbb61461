/** One installation holds several applications, each a process of its own. These are the console itself, by brand. */
export const CONSOLE_MAIN_APP: readonly string[] = ['vesko-ec', 'tintaflux'];
/** The smart screen of a hardware console. */
export const SOFTWARE_DORAZI = 'dorazi';
/** The large keyboard view on the key screen of a hardware console. */
export const SOFTWARE_VECKEYBOARD = 'veckeyboard';
/** Sets the levers of a hardware console right. */
export const SOFTWARE_ECT = 'ect';
/** The factory's ageing test of whole devices, and its test of single boards. */
export const SOFTWARE_PRODUCTION = 'production';
export const SOFTWARE_PRODUCTION_BOARD = 'production-board';

export const APP_NAMES: readonly string[] = [
  ...CONSOLE_MAIN_APP,
  SOFTWARE_DORAZI,
  SOFTWARE_VECKEYBOARD,
  SOFTWARE_ECT,
  SOFTWARE_PRODUCTION,
  SOFTWARE_PRODUCTION_BOARD,
];

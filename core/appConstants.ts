export const CONSOLE_MAIN_APP: readonly string[] = ['vesko-ec', 'tintaflux'];
export const SOFTWARE_DORAZI = 'dorazi';
export const SOFTWARE_VECKEYBOARD = 'veckeyboard';
export const SOFTWARE_ECT = 'ect';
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

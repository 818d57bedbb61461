import { CONSOLE_SYSTEM_ENDPOINTS } from './desk/consoleSystem';
import { DESK_CONTROL_ENDPOINTS } from './desk/controls';
import { KEY_CONFIG_ENDPOINTS } from './desk/keyConfigs';
import { KEY_POSITION_ENDPOINTS } from './desk/keyPositions';
import { PERIPHERAL_ENDPOINTS } from './desk/peripherals';
import { SMART_SCREEN_ENDPOINTS } from './desk/smartScreen';

export const DESK_ENDPOINTS = {
  ...KEY_CONFIG_ENDPOINTS,
  ...KEY_POSITION_ENDPOINTS,
  ...DESK_CONTROL_ENDPOINTS,
  ...SMART_SCREEN_ENDPOINTS,
  ...CONSOLE_SYSTEM_ENDPOINTS,
  ...PERIPHERAL_ENDPOINTS,
};

/*
 * Merges the endpoint tables about devices into one object, so that a request is found by its verb
 * and path whichever table declares it.
 */
import { CARD_ENDPOINTS } from './nodes/cards';
import { DEVICE_LIST_ENDPOINTS } from './nodes/deviceList';
import { MAINTENANCE_ENDPOINTS } from './nodes/maintenance';
import { PLUGIN_ENDPOINTS } from './nodes/plugins';
import { PRODUCTION_TEST_ENDPOINTS } from './nodes/productionTests';
import { PROJECT_FILE_ENDPOINTS } from './nodes/projectFiles';
import { SERIAL_ENDPOINTS } from './nodes/serial';
import { SETTING_ENDPOINTS } from './nodes/settings';
import { SYNCHRONISATION_ENDPOINTS } from './nodes/synchronisation';

/**
 * Spreading keeps the literal keys. Two tables with the same key would raise no error: the later
 * spread would win, so keys have to stay unique across them.
 */
export const NODE_ENDPOINTS = {
  ...DEVICE_LIST_ENDPOINTS,
  ...SETTING_ENDPOINTS,
  ...CARD_ENDPOINTS,
  ...SYNCHRONISATION_ENDPOINTS,
  ...SERIAL_ENDPOINTS,
  ...MAINTENANCE_ENDPOINTS,
  ...PLUGIN_ENDPOINTS,
  ...PRODUCTION_TEST_ENDPOINTS,
  ...PROJECT_FILE_ENDPOINTS,
};

/*
 * Merges the endpoint tables for screens into one, keyed by method and path.
 */
import { SCREEN_COMMAND_ENDPOINTS } from './screens/commands';
import { SCREEN_LED_ENDPOINTS } from './screens/led';
import { SCREEN_LIFECYCLE_ENDPOINTS } from './screens/lifecycle';
import { SCREEN_MOSAIC_ENDPOINTS } from './screens/mosaic';
import { SCREEN_OUTPUT_ENDPOINTS } from './screens/output';

/**
 * Where two tables share a key, the later spread wins.
 */
export const SCREEN_ENDPOINTS = {
  ...SCREEN_LIFECYCLE_ENDPOINTS,
  ...SCREEN_COMMAND_ENDPOINTS,
  ...SCREEN_MOSAIC_ENDPOINTS,
  ...SCREEN_OUTPUT_ENDPOINTS,
  ...SCREEN_LED_ENDPOINTS,
};

/*
 * Merges the five tables of LED requests into one flat table, where a later spread would replace
 * an equal key.
 */
import { CABINET_ENDPOINTS } from './led/cabinets';
import { CORRECTION_ENDPOINTS } from './led/correction';
import { LIBRARY_ENDPOINTS } from './led/library';
import { SCHEDULE_ENDPOINTS } from './led/schedule';
import { TOPOLOGY_ENDPOINTS } from './led/topology';

export const LED_ENDPOINTS = {
  ...CABINET_ENDPOINTS,
  ...TOPOLOGY_ENDPOINTS,
  ...LIBRARY_ENDPOINTS,
  ...CORRECTION_ENDPOINTS,
  ...SCHEDULE_ENDPOINTS,
};

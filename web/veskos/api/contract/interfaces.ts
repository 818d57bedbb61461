/*
 * Joins the interface tables for timing, settings, files, sources and audio into one.
 */
import type { EndpointTable } from './endpoint';
import { AUDIO_ENDPOINTS } from './interfaces/audio';
import { INTERFACE_FILE_ENDPOINTS } from './interfaces/files';
import { INTERFACE_SETTING_ENDPOINTS } from './interfaces/settings';
import { SOURCE_ENDPOINTS } from './interfaces/sources';
import { INTERFACE_TIMING_ENDPOINTS } from './interfaces/timing';

/**
 * `satisfies` checks the entries yet keeps their exact types, which `Body` and `Data` need.
 */
export const INTERFACE_ENDPOINTS = {
  ...INTERFACE_TIMING_ENDPOINTS,
  ...INTERFACE_SETTING_ENDPOINTS,
  ...INTERFACE_FILE_ENDPOINTS,
  ...SOURCE_ENDPOINTS,
  ...AUDIO_ENDPOINTS,
} satisfies EndpointTable;

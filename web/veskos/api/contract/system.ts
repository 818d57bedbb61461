/*
 * Merges the three system tables into one; if two shared a key, the later spread would win.
 */
import { ASSESSMENT_ENDPOINTS } from './system/assessments';
import { SYSTEM_CONTROL_ENDPOINTS } from './system/control';
import { RESOURCE_QUERY_ENDPOINTS } from './system/resourceQueries';

export const SYSTEM_ENDPOINTS = {
  ...SYSTEM_CONTROL_ENDPOINTS,
  ...RESOURCE_QUERY_ENDPOINTS,
  ...ASSESSMENT_ENDPOINTS,
};

/*
 * Joins the layer tables into one: first placement, then attributes, and last the library.
 */
import { LAYER_ATTRIBUTE_ENDPOINTS } from './layers/attributes';
import { LAYER_LIBRARY_ENDPOINTS } from './layers/library';
import { LAYER_PLACEMENT_ENDPOINTS } from './layers/placement';

export const LAYER_ENDPOINTS = {
  ...LAYER_PLACEMENT_ENDPOINTS,
  ...LAYER_ATTRIBUTE_ENDPOINTS,
  ...LAYER_LIBRARY_ENDPOINTS,
};

import type { LayerRecord } from '../../foundation/types/layer';

/**
 * Describes which layer a record is of and what it shows, but not where it lies. Devices give the id of a deleted layer
 * to a new one, so the id alone does not tell whether two records are of the same layer.
 */
export const identifyLayer = ({ layerId, enable, general, source }: LayerRecord) =>
  [layerId, enable, general.name, source.general.sourceType, source.general.sourceId].join(' ');

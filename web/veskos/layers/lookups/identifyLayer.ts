import type { LayerRecord } from '../../foundation/types/layer';

/** Ids are given out again. Two records that differ in this are not the same picture, wherever they lie. */
export const identifyLayer = ({ layerId, enable, general, source }: LayerRecord) =>
  [layerId, enable, general.name, source.general.sourceType, source.general.sourceId].join(' ');

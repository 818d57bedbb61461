import { keepIfEqual } from '../../common/isEqual';
import { findSourceName } from '../device/sources/sourceName';
import { readDeviceSnapshot } from '../foundation/stores/readDeviceSections';
import type { LayerRecord, LayerSource, SourceReference } from '../foundation/types/layer';

/** A layer's source as a device reports it. Often the name is missing. */
export type ReportedSource = Partial<Omit<LayerSource, 'general'>> & {
  general: SourceReference & Partial<LayerSource['general']>;
};

/**
 * Gives the layer with another source. Nothing of the old source may stay, least of all its name. Not every device
 * reports the new name, so the page looks it up.
 */
export function withSource(layer: LayerRecord, reported: ReportedSource, sn: string): LayerRecord {
  const { sourceId, sourceType, sourceName = findName(layer, reported.general, sn) } = reported.general;
  const primary = reported.primary ?? { sourceId, sourceType };
  const source = keepIfEqual(layer.source, { ...reported, general: { ...reported.general, sourceName }, primary });
  return source === layer.source ? layer : { ...layer, source };
}

function findName({ source: { general: shown } }: LayerRecord, source: SourceReference, sn: string) {
  if (shown.sourceId === source.sourceId && shown.sourceType === source.sourceType) return shown.sourceName;
  return findSourceName(readDeviceSnapshot(sn), source) ?? '';
}

import { keepIfEqual } from '../../../common/isEqual';
import type { LayerRecord, LayerSource, SourceReference } from '../../foundation/types/layer';
import { findSourceName, type NamedSources } from '../sources/sourceName';

/** A layer's source as a device reports it. Often the name is missing. */
export type ReportedSource = Partial<Omit<LayerSource, 'general'>> & {
  general: SourceReference & Partial<LayerSource['general']>;
};

/**
 * Gives the layer with another source. Nothing of the old source may stay, least of all its name. Not every device
 * reports the new name, so it is looked up.
 */
export function withReportedSource(
  layer: LayerRecord,
  reported: ReportedSource,
  readSources: () => NamedSources,
): LayerRecord {
  const { sourceId, sourceType, sourceName = findName(layer, reported.general, readSources) } = reported.general;
  const primary = reported.primary ?? { sourceId, sourceType };
  const source = keepIfEqual(layer.source, { ...reported, general: { ...reported.general, sourceName }, primary });
  return source === layer.source ? layer : { ...layer, source };
}

function findName(
  { source: { general: shown } }: LayerRecord,
  source: SourceReference,
  readSources: () => NamedSources,
) {
  if (shown.sourceId === source.sourceId && shown.sourceType === source.sourceType) return shown.sourceName;
  return findSourceName(readSources(), source) ?? '';
}

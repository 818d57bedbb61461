import type { SourceThumb } from '../model/records';
import { flattenSignals } from '../model/signalRecords';
import { isCropSignal, joinSourceKey } from '../model/sourceKeys';
import type { SourceUnit } from '../rows/doubleRowRows';
import type { SourceGroupController } from '../store/SourceGroupController';

/** The units of sources. A source that did not change keeps its unit, so that its card is not drawn anew. */
const unitOfThumb = new WeakMap<SourceThumb, SourceUnit>();

/** Gives a source with its crops as they are now. Rows are not laid out anew for a change, so each asks the store. */
export function resolveLiveUnit(unit: SourceUnit, store: Pick<SourceGroupController, 'getSource'> | null): SourceUnit {
  const { interfaceId, sourceType, cropId } = unit.main;
  // A crop that stands by itself is a source of its own, under the id of the crop.
  const sourceId = isCropSignal(unit.main) ? Number(cropId) : interfaceId;
  const thumb = store?.getSource(joinSourceKey(sourceId, sourceType));
  const known = thumb && unitOfThumb.get(thumb);
  if (!thumb || known) return known ?? unit;
  const [main = unit.main, ...crops] = flattenSignals([thumb]);
  const live = { main, crops };
  unitOfThumb.set(thumb, live);
  return live;
}

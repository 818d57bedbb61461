// Finds what has changed between two states of a source.
import { isEqual } from '../../../common/isEqual';
import type { SourceCrop, SourceThumb, SourceThumbDiff } from '../model/records';

/** Gives the fields that differ in `next`, or nothing. One that is gone is `undefined`, so that merging clears it. */
export function diffSourceThumbFields(previous: SourceThumb, next: SourceThumb): Partial<SourceThumb> | undefined {
  const partial: Record<string, unknown> = {};
  for (const field of new Set([...Object.keys(previous), ...Object.keys(next)]) as Set<keyof SourceThumb>) {
    // The place of a source is left out, because it belongs to each group that lists the source.
    if (field === 'zorder') continue;
    const isSame =
      field === 'crops'
        ? cropSignature(previous.crops) === cropSignature(next.crops)
        : isEqual(previous[field], next[field]);
    if (!isSame) partial[field] = next[field];
  }
  return Object.keys(partial).length > 0 ? partial : undefined;
}

/** A text for the crops of a source. It is equal when they look alike, in whatever order they are listed. */
export const cropSignature = (crops: readonly SourceCrop[] = []): string =>
  crops
    .toSorted((a, b) => Number(a.cropId ?? 0) - Number(b.cropId ?? 0))
    .map(({ cropId, name, crop, backupData }) =>
      [
        cropId,
        name,
        crop?.widthRatio,
        crop?.heightRatio,
        crop?.xRatio,
        crop?.yRatio,
        backupData && JSON.stringify(Object.entries(backupData).sort()),
      ].join(':'),
    )
    .join('|');

/** Whether a source has got or lost a crop. */
export function cropIdsDiffer(previous: readonly SourceCrop[] = [], next: readonly SourceCrop[] = []): boolean {
  const idsOf = (crops: readonly SourceCrop[]) => crops.map(({ cropId }) => Number(cropId ?? -1)).sort((a, b) => a - b);
  return !isEqual(idsOf(previous), idsOf(next));
}

type SourceMap = ReadonlyMap<string, SourceThumb>;

export function classifySourceThumbMapDiff(previous: SourceMap, next: SourceMap): SourceThumbDiff {
  const changed: { key: string; partial: Partial<SourceThumb> }[] = [];
  const added: { key: string; value: SourceThumb }[] = [];
  for (const [key, value] of next) {
    const old = previous.get(key);
    const partial = old && old !== value ? diffSourceThumbFields(old, value) : undefined;
    if (!old) added.push({ key, value });
    else if (partial) changed.push({ key, partial });
  }
  return { changed, added, removed: [...previous.keys()].filter((key) => !next.has(key)) };
}

/** Whether sources have come or gone, or crops have changed. */
export const isStructureChange = ({ changed, added, removed }: SourceThumbDiff): boolean =>
  added.length > 0 || removed.length > 0 || changed.some(({ partial }) => 'crops' in partial);

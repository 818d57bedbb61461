// The texts by which lists and trees know a source. One source has one source key on the whole page, and one tree key
// in each group that lists it.
import { SourceType } from '../../model/enums';
import { DEFAULT_SOURCE_TYPE, type SignalRecord, type SourceCrop, type SourceThumb } from './records';

/** The entry "None" among the groups that can be the parent of another. */
export const HIERARCHY_NONE_KEY = 'none';

export const joinSourceKey = (sourceId: number, type: SourceType = DEFAULT_SOURCE_TYPE): string =>
  `${sourceId}-${type}`;

export const makeSourceKey = ({ sourceId, sourceType }: Pick<SourceThumb, 'sourceId' | 'sourceType'>): string =>
  joinSourceKey(sourceId, sourceType);

const toFinite = (text: string | undefined): number | undefined =>
  text?.trim() && Number.isFinite(Number(text)) ? Number(text) : undefined;

export function parseSourceKey(key: string): { sourceId: number; sourceType: SourceType } | undefined {
  const at = key.indexOf('-');
  const [sourceId, sourceType] = [toFinite(key.slice(0, Math.max(0, at))), toFinite(key.slice(at + 1))];
  return sourceId === undefined || sourceType === undefined ? undefined : { sourceId, sourceType };
}

const GROUP_MARK = 'group-';

export const groupTreeKey = (groupId: number): string => `${GROUP_MARK}${groupId}`;

export const isGroupKey = (treeKey: string): boolean => treeKey.startsWith(GROUP_MARK);

const makeSourceTreeKey = (groupId: number, sourceId: number, type: SourceType = DEFAULT_SOURCE_TYPE): string =>
  `source-${groupId}-${sourceId}-${type}`;

const cropTreeKey = (groupId: number, cropId: number): string => makeSourceTreeKey(groupId, cropId, SourceType.crop);

export const sourceTreeKeyOf = (groupId: number, { sourceId, sourceType }: SourceThumb): string =>
  makeSourceTreeKey(groupId, sourceId, sourceType);

/** The id of a crop as a number, or -1 if it has none. */
export function cropIdOf({ cropId }: Pick<SourceCrop, 'cropId'>): number {
  const id = Number(cropId ?? -1);
  return Number.isFinite(id) ? id : -1;
}

/** Whether this is a crop, and not a source by itself. The ids of crops are above 0. */
export const isCropSignal = ({ cropId, cropIdObj }: Pick<SignalRecord, 'cropId' | 'cropIdObj'>): boolean =>
  Number(cropId) > 0 || cropIdObj !== undefined;

/** The tree key of a source or crop. It names the type, because an input and a camera may have the same id. */
export const signalTreeKey = (groupId: number, signal: SignalRecord): string =>
  Number(signal.cropId) > 0
    ? cropTreeKey(groupId, Number(signal.cropId))
    : makeSourceTreeKey(groupId, Number.isFinite(signal.interfaceId) ? signal.interfaceId : 0, signal.sourceType);

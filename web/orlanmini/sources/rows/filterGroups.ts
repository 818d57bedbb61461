// Filters the nested groups of the source list, by a search text and by signals. The text is looked for in the names of
// sources and crops, and not in those of groups.
import type { GroupNode, SourceThumb } from '../model/records';
import { keepOnlineSources } from '../model/signalRecords';

export interface ViewFilter {
  searchKeyword: string;
  /** Whether only sources with a signal are shown. */
  signalOnly: boolean;
}

const normalizeKeyword = (text: string): string => text.trim().toLowerCase();

export const isViewFilterActive = ({ searchKeyword, signalOnly }: ViewFilter): boolean =>
  signalOnly || searchKeyword.trim() !== '';

const hasKeyword = (name: string | undefined, keyword: string): boolean => (name ?? '').toLowerCase().includes(keyword);

/** Finds sources by a text. One that is found keeps all of its crops, and another one only those that are found. */
const filterSourcesByKeyword = (sources: readonly SourceThumb[], keyword: string): SourceThumb[] =>
  sources.flatMap((source) => {
    if (hasKeyword(source.name, keyword)) return [source];
    const crops = (source.crops ?? []).filter(({ name }) => hasKeyword(name, keyword));
    return crops.length > 0 ? [{ ...source, crops }] : [];
  });

/** Narrows the sources of each group, and drops the groups in which nothing is left. */
const narrowGroups = (
  groups: readonly GroupNode[],
  narrow: (sources: readonly SourceThumb[]) => SourceThumb[],
): GroupNode[] =>
  groups.flatMap(({ children: inner = [], sourceList: all = [], ...group }) => {
    const [children, sourceList] = [narrowGroups(inner, narrow), narrow(all)];
    if (children.length === 0 && sourceList.length === 0) return [];
    return [{ ...group, sourceList, ...(children.length > 0 ? { children } : {}) }];
  });

const pruneToOnlineGroups = (groups: readonly GroupNode[]): GroupNode[] => narrowGroups(groups, keepOnlineSources);

function filterGroupsByKeyword(groups: readonly GroupNode[], text: string): readonly GroupNode[] {
  const keyword = normalizeKeyword(text);
  return keyword ? narrowGroups(groups, (sources) => filterSourcesByKeyword(sources, keyword)) : groups;
}

export const filterDisplayGroups = (
  groups: readonly GroupNode[],
  { signalOnly, searchKeyword }: ViewFilter,
): readonly GroupNode[] => filterGroupsByKeyword(signalOnly ? pruneToOnlineGroups(groups) : groups, searchKeyword);

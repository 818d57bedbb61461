import type { GroupNode, SignalRecord } from './records';
import { groupSignals } from './signalRecords';
import { signalTreeKey } from './sourceKeys';

/** A group with its own sources only, as the list with two columns shows it. */
export interface GroupSection {
  groupId: number;
  parentId: number;
  /** The names from the top down to this group. */
  pathTitles: readonly string[];
  /** The level of the group, which is 0 at the top. */
  level: number;
  /** Each source, followed by its crops. */
  sources: readonly SignalRecord[];
}

export interface SectionOptions {
  /** Whether groups that have only child groups are left out. */
  omitEmptyBranchHeaders?: boolean;
}

/** Lists every group, each before its children. */
export const flattenGroupSections = (
  groups: readonly GroupNode[],
  options: SectionOptions = {},
  path: readonly string[] = [],
  level = 0,
): GroupSection[] =>
  groups.flatMap((group) => {
    const { groupId, parentId, groupName, children = [] } = group;
    const pathTitles = [...path, groupName];
    const section = { groupId, parentId, pathTitles, level, sources: groupSignals(group) };
    const isLeftOut = options.omitEmptyBranchHeaders && children.length > 0 && section.sources.length === 0;
    return [...(isLeftOut ? [] : [section]), ...flattenGroupSections(children, options, pathTitles, level + 1)];
  });

/** Two lists with the same groups and sources have the same signature. */
export const sectionSignature = (sections: readonly GroupSection[]): string =>
  sections
    .map(({ groupId, sources }) => `${groupId}:${sources.map((signal) => signalTreeKey(groupId, signal)).join(',')}`)
    .join('\u0001');

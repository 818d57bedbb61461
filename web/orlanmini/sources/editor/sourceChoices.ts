// The sources that the group editor offers. They are prepared once for each opening, so that a source which comes or
// goes meanwhile does not move the rows under the pointer.
import type { SourceType } from '../../model/enums';
import { DEFAULT_SOURCE_TYPE, type GroupNode, type SourceThumb } from '../model/records';
import { makeSourceKey, parseSourceKey } from '../model/sourceKeys';

export interface SignalLeaf {
  /** The key of the source, by `makeSourceKey`. */
  key: string;
  /** The name of the source when the choices were prepared. */
  label: string;
  sourceId: number;
  sourceType: SourceType;
}

/** A group of the device, with its own sources only. */
export interface SignalGroupOption {
  groupKey: string;
  title: string;
  children: readonly SignalLeaf[];
}

/** The key of the group for those members that the device offers nowhere else, such as crops. */
export const EDIT_GROUP_SOURCES_KEY = '__edit_group_sources__';

/** Leaves out every source that is there a second time. */
const uniqueLeaves = (leaves: readonly SignalLeaf[], taken: Iterable<string> = []): SignalLeaf[] => {
  const known = new Set(taken);
  return leaves.filter(({ key }) => !known.has(key) && known.add(key));
};

/** Makes the choices for the sources of a group. */
export const toLeaves = (sourceList: readonly SourceThumb[] = []): SignalLeaf[] =>
  sourceList.map(({ sourceId, sourceType = DEFAULT_SOURCE_TYPE, name = '' }) => ({
    key: makeSourceKey({ sourceId, sourceType }),
    label: name,
    sourceId,
    sourceType,
  }));

/** Adds those members of the edited group that no group of the device has. Otherwise saving would drop them. */
export function appendEditedGroupSources(
  options: readonly SignalGroupOption[],
  group: Pick<GroupNode, 'groupName' | 'sourceList'>,
): readonly SignalGroupOption[] {
  const offered = options.flatMap(({ children }) => children.map(({ key }) => key));
  const children = uniqueLeaves(toLeaves(group.sourceList), offered);
  if (children.length === 0) return options;
  return [...options, { groupKey: EDIT_GROUP_SOURCES_KEY, title: group.groupName, children }];
}

export interface SelectionBundle {
  /** The groups, without any source twice in one. */
  treeData: readonly SignalGroupOption[];
  leafByKey: ReadonlyMap<string, SignalLeaf>;
  /** The groups that offer a source, which may be several. */
  groupKeysByLeaf: ReadonlyMap<string, readonly string[]>;
  leafKeysByGroup: ReadonlyMap<string, readonly string[]>;
  /** All sources, each once, in the order of the groups. */
  allLeafKeys: readonly string[];
}

export function buildSelectionBundle(options: readonly SignalGroupOption[]): SelectionBundle {
  const treeData = options.map((group) => ({ ...group, children: uniqueLeaves(group.children) }));
  const leafByKey = new Map<string, SignalLeaf>();
  const groupKeysByLeaf = new Map<string, string[]>();
  for (const { groupKey, children } of treeData) {
    for (const leaf of children) {
      leafByKey.set(leaf.key, leaf);
      groupKeysByLeaf.set(leaf.key, [...(groupKeysByLeaf.get(leaf.key) ?? []), groupKey]);
    }
  }
  return {
    treeData,
    leafByKey,
    groupKeysByLeaf,
    leafKeysByGroup: new Map(treeData.map(({ groupKey, children }) => [groupKey, children.map(({ key }) => key)])),
    allLeafKeys: [...leafByKey.keys()],
  };
}

/** The choices for the members of a group. A member whose type is not offered is taken for the source of its number. */
export function seedCheckedLeaves(initialKeys: readonly string[], { leafByKey }: SelectionBundle): Set<string> {
  const checked = new Set<string>();
  for (const key of initialKeys) {
    const sourceId = leafByKey.has(key) ? undefined : parseSourceKey(key)?.sourceId;
    const leaf = leafByKey.get(key) ?? [...leafByKey.values()].find((other) => other.sourceId === sourceId);
    if (leaf) checked.add(leaf.key);
  }
  return checked;
}

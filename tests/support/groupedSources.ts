// The groups of a source list for tests, with what may become of them at the switcher.
import { collectNestedGroups } from '../../web/orlanmini/sources/model/groupSets';
import type { GroupNode, SourceThumb } from '../../web/orlanmini/sources/model/records';
import { makeSourceKey } from '../../web/orlanmini/sources/model/sourceKeys';
import type { ListedSources } from '../../web/orlanmini/sources/model/sourceListStore';

interface GroupPatch {
  groupId: number;
  groupName?: string;
  /** The new members, by their source keys. */
  sourceRefs?: readonly { key: string; zorder: number }[];
}

/** Changes each group, and then those inside it. A group for which `change` gives nothing goes with all that is in it. */
const mapGroups = (groups: readonly GroupNode[], change: (group: GroupNode) => GroupNode | undefined): GroupNode[] =>
  groups.flatMap((group) => {
    const changed = change(group);
    return changed ? [{ ...changed, children: mapGroups(changed.children ?? [], change) }] : [];
  });

const listSources = (groups: readonly GroupNode[]): ListedSources['sources'] =>
  new Map(
    collectNestedGroups(groups).flatMap(({ sourceList = [] }) =>
      sourceList.map((thumb): [string, SourceThumb] => [makeSourceKey(thumb), thumb]),
    ),
  );

export function groupSources(show: (listed: ListedSources) => void) {
  let groups: readonly GroupNode[] = [];
  function initGroups(next: readonly GroupNode[]): void {
    groups = next;
    show({ groups, sources: listSources(groups) });
  }
  const change = (one: (group: GroupNode) => GroupNode | undefined) => initGroups(mapGroups(groups, one));
  const patchSource = (key: string, partial: Partial<SourceThumb>) =>
    change((group) => ({
      ...group,
      sourceList: group.sourceList?.map((thumb) => (makeSourceKey(thumb) === key ? { ...thumb, ...partial } : thumb)),
    }));
  return {
    initGroups,
    patchSource,
    appendGroups: (added: readonly GroupNode[]) => initGroups([...groups, ...added]),
    deleteGroups: (ids: readonly number[]) => change((group) => (ids.includes(group.groupId) ? undefined : group)),
    updateGroups(patches: readonly GroupPatch[]): void {
      const sources = listSources(groups);
      change((group) => {
        const { sourceRefs, ...patch } = patches.find(({ groupId }) => groupId === group.groupId) ?? {};
        const sourceList = sourceRefs?.flatMap(({ key }) => sources.get(key) ?? []);
        return { ...group, ...patch, ...(sourceList && { sourceList }) };
      });
    },
  };
}

import { isEqual } from '../../../../common/isEqual';
import { collectNestedGroups } from '../../../sources/model/groupSets';
import { type GroupNode, type GroupPatch, isTopLevelParent, type SourceThumb } from '../../../sources/model/records';
import type { SourceGroupListProxy } from '../../../sources/store/SourceGroupListProxy';
import type { ListedGroup, ListedSources } from './describeSources';

type Sources = ListedSources['sources'];

const toRefs = (members: readonly string[]) => members.map((key, zorder) => ({ key, zorder }));
const listThumbs = (members: readonly string[], sources: Sources): SourceThumb[] =>
  members.flatMap((key) => sources.get(key) ?? []);

const toNode = ({ members, ...group }: ListedGroup, sources: Sources): GroupNode => ({
  ...group,
  sourceList: listThumbs(members, sources),
});

/** Makes the patch for a group that the list has. Gives nothing when it did not change. */
function toPatch(old: ListedGroup, next: ListedGroup, sources: Sources): GroupPatch | undefined {
  const { groupId, groupName, parentId, members } = next;
  const patch: GroupPatch = { groupId };
  if (groupName !== old.groupName) patch.groupName = groupName;
  if (parentId !== old.parentId) patch.parentId = parentId;
  if (!isEqual(members, old.members)) {
    patch.sourceRefs = toRefs(members);
    patch.sourceList = listThumbs(members, sources);
  }
  return Object.keys(patch).length > 1 ? patch : undefined;
}

/**
 * Keeps the list of sources like the switcher's. Each step tells the list only what has changed since the last one. So
 * the list stays where the operator has scrolled it, with the same groups open.
 */
export class SourceListFeed {
  private shown: ListedSources | undefined;

  constructor(private readonly list: SourceGroupListProxy) {}

  /** Gives the list everything anew: for another switcher, and whenever changes may have been missed. */
  restart(next: ListedSources): void {
    this.shown = next;
    this.list.initGroups(next.groups.map((group) => toNode(group, next.sources)));
  }

  update(next: ListedSources): void {
    const { shown } = this;
    if (!shown) {
      this.restart(next);
      return;
    }
    this.shown = next;
    const { groups, sources } = next;

    const changed = [...sources].filter(([key, thumb]) => shown.sources.get(key) !== thumb);
    if (changed.length > 0) this.list.syncSourceThumbChanges(new Map(changed));

    const old = new Map(shown.groups.map((group) => [group.groupId, group]));
    const added = groups.filter(({ groupId }) => !old.has(groupId));
    if (added.length > 0) this.list.appendGroups(added.map((group) => toNode(group, sources)));
    const patches = groups.flatMap((group) => {
      const before = old.get(group.groupId);
      return (before && toPatch(before, group, sources)) ?? [];
    });
    if (patches.length > 0) this.list.updateGroups(patches);
    // A group that goes is empty by now: whatever was in it has left before.
    const gone = shown.groups.filter(({ groupId }) => !groups.some((group) => group.groupId === groupId));
    if (gone.length > 0) this.list.deleteGroups(gone.map(({ groupId }) => groupId));
    // A group that was moved stands last among its new siblings, even where this list has it in the same place as
    // before.
    const isMoved = ({ groupId, parentId }: ListedGroup, at: number) =>
      groupId !== shown.groups[at]?.groupId || parentId !== shown.groups[at]?.parentId;
    if (groups.some(isMoved)) this.sortGroups(next);

    const removed = [...shown.sources.keys()].filter((key) => !sources.has(key));
    // This comes first, because the list writes into the map that it is given.
    if (removed.length > 0) this.list.updateSourcesChange({ changed: [], added: [], removed }, new Map(sources));
  }

  /** Puts groups in their order. One that was moved, or got another place, stands in the list where it came last. */
  private sortGroups({ groups, sources }: ListedSources): void {
    const idsIn = (parentId: number) => groups.filter((one) => one.parentId === parentId).map(({ groupId }) => groupId);
    const isSame = (shown: readonly GroupNode[], ids: readonly number[]) =>
      shown.every(({ groupId }, at) => groupId === ids[at]);
    const listed = this.list.materializeNestedGroups() ?? [];
    const patches = collectNestedGroups(listed).flatMap(({ groupId, children = [] }): GroupPatch[] => {
      const childGroupIds = idsIn(groupId);
      return isSame(children, childGroupIds) ? [] : [{ groupId, childGroupIds }];
    });
    if (patches.length > 0) this.list.updateGroups(patches);

    // The groups at the top are removed and added again, because the list has no other way to change their order.
    const tops = groups.filter(({ parentId }) => isTopLevelParent(parentId)).map(({ groupId }) => groupId);
    const from = listed.findIndex(({ groupId }, at) => groupId !== tops[at]);
    if (from < 0) return;
    const late = new Set(tops.slice(from));
    this.list.deleteGroups([...late]);
    const toWhole = (group: ListedGroup): GroupNode => ({
      ...toNode(group, sources),
      children: groups.filter(({ parentId }) => parentId === group.groupId).map(toWhole),
    });
    this.list.appendGroups(groups.filter(({ groupId }) => late.has(groupId)).map(toWhole));
  }
}

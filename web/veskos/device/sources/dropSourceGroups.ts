import type { SourceGroup } from '../../foundation/types/source';
import { dropWhere } from '../reports/listChanges';

type Groups = readonly SourceGroup[];

/** Drops groups with all groups inside them, which a switcher deletes along but need not name in its report. */
export function dropSourceGroups(groups: Groups, gone: readonly Pick<SourceGroup, 'groupId'>[]): Groups {
  const ids = new Set(gone.map(({ groupId }) => groupId));
  // The loop also reaches what is added to the set meanwhile.
  for (const id of ids) for (const { groupId, parentId } of groups) if (parentId === id) ids.add(groupId);
  return dropWhere(groups, ({ groupId }) => ids.has(groupId));
}

/*
 * Runs `findGroupFlaw` with the default limits over a table of entries, and checks separately that
 * `excludePlace` removes a whole branch. The data pushes both limits: a chain of ten nested groups
 * for the depth, and a full top level for the number of siblings.
 */
import { expect, test } from 'vitest';
import { excludePlace, type HierarchyNode } from './groupHierarchy';
import { findGroupFlaw, type GroupEntries, resolveGroupLimits } from './reviewGroup';

const node = (id: number, children?: HierarchyNode[]): HierarchyNode => ({
  key: `${id}`,
  title: `G${id}`,
  id,
  children,
});
const group = (groupId: number, parentId: number, groupName = `G${groupId}`) => ({ groupId, parentId, groupName });

/** The groups 1 to 10, each inside the one before. */
const TOWER = Array.from({ length: 10 }, (_, at) => group(at + 1, at === 0 ? -1 : at));
const NONE = { key: 'none', title: 'None', id: -1 };
/**
 * Built from the innermost group outwards, each step wrapping the result so far, so group 1 ends
 * up holding the whole chain.
 */
const hierarchy = [NONE, ...TOWER.reduceRight<HierarchyNode[]>((inner, { groupId }) => [node(groupId, inner)], [])];
/**
 * Exactly as many groups as the default sibling limit, with ids 100 to 163.
 */
const FULL = Array.from({ length: 64 }, (_, at) => group(at + 100, -1, `Full ${at}`));

const NEW: GroupEntries = { mode: 'create', name: 'New', levelKey: 'none' };
const EDITED: GroupEntries = { mode: 'edit', groupId: 100, name: 'New', levelKey: 'none', initialLevelKey: 'none' };

// Inside group 9 the check is 9 + 1 >= 11, which passes; inside group 10 it is 10 + 1 >= 11, which
// fails.
test.for<[string, GroupEntries, string | undefined]>([
  ['a name of blanks', { ...NEW, name: '  ' }, 'name-placeholder'],
  ['the last level', { ...NEW, levelKey: '9' }, undefined],
  ['a level too deep', { ...NEW, levelKey: '10' }, 'hierarchy-level-at-limit'],
  ['one group too many', NEW, 'sibling-count-at-limit'],
  ['a place that is gone, and so the top', { ...NEW, levelKey: '77' }, 'sibling-count-at-limit'],
  ['a group that stays in a full place', EDITED, undefined],
  ['a group that moves into a full place', { ...EDITED, groupId: 2, initialLevelKey: '1' }, 'sibling-count-at-limit'],
  ['its own name', { ...EDITED, name: 'Full 0' }, undefined],
  ['the name of a sibling', { ...EDITED, name: ' Full 1' }, 'sibling-name-duplicate'],
  ['that name in other letters', { ...EDITED, name: 'full 1' }, undefined],
  ['that name elsewhere', { ...NEW, name: 'Full 1', levelKey: '1' }, undefined],
  ['a group that was deleted meanwhile', { ...EDITED, groupId: 99 }, 'deleted'],
  ['a group without an id', { ...EDITED, groupId: undefined }, 'deleted'],
])('%s', ([, entries, flaw]) => {
  // Group 1 is left out, so the top level holds the 64 `FULL` groups and nothing else.
  const existingGroups = [...TOWER.filter(({ parentId }) => parentId !== -1), ...FULL];
  const found = findGroupFlaw(entries, { hierarchy, existingGroups, limits: resolveGroupLimits() });
  expect(found).toBe(flaw && `custom-group-modal.${flaw}`);
});

test('a group cannot be put inside itself', () => {
  // Groups 3 to 10 go along with group 2, and group 1 is left without children.
  expect(excludePlace(hierarchy, '2')).toEqual([NONE, { key: '1', title: 'G1', id: 1 }]);
});

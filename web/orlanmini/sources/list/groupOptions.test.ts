/*
 * Checks the choices of the group editor on one device tree and one custom tree, each with a
 * nested group.
 */
import { expect, test } from 'vitest';
import { BUILTIN_PARENT_ID, type GroupNode, ROOT_PARENT_ID } from '../model/records';
import { buildGroupHierarchyOptions, buildSignalGroupOptions, listCustomGroups } from './groupOptions';

/**
 * The only source has the number of its group as id, so the key of a leaf shows which group it
 * came from.
 */
const group = (groupId: number, parentId: number, children: GroupNode[] = []): GroupNode => ({
  groupId,
  parentId,
  children,
  groupName: `G${groupId}`,
  sourceList: [{ sourceId: groupId }],
});

test('the editor offers places in custom groups and sources of the device, also of groups inside others', () => {
  // Group 9 has parent 8, not the built-in marker, so only its ancestor tells that it belongs to
  // the device.
  const groups = [group(8, BUILTIN_PARENT_ID, [group(9, 8)]), group(1, ROOT_PARENT_ID, [group(2, 1)])];
  const custom = listCustomGroups(groups);
  expect(custom.map(({ groupId, parentId }) => [groupId, parentId])).toEqual([
    [1, -1],
    [2, 1],
  ]);
  expect(buildGroupHierarchyOptions(custom, 'None')).toEqual([
    { key: 'none', title: 'None', id: -1 },
    { key: '1', title: 'G1', id: 1, children: [{ key: '2', title: 'G2', id: 2 }] },
  ]);
  expect(buildSignalGroupOptions(groups).map(({ title, children }) => [title, children[0]?.key])).toEqual([
    ['G8', '8-2'],
    ['G9', '9-2'],
  ]);
});

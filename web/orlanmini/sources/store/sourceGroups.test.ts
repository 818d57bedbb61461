/*
 * Runs SourceGroupController through loading, appending, updating, deleting, searching and
 * scrolling, and checks most outcomes as a short text. openList makes a controller for one panel
 * style and, except for 'big', joins it to a tree held in a local variable. A test changes the
 * controller and compares shown() with an outline such as '1(In 4 2)', where 'In 4' is a source
 * and a bare number is a group. Drawing waits for animation frames, so requestAnimationFrame is
 * replaced before each test and nextFrame runs what has been asked for.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { SignalState } from '../../model/enums';
import type { GroupTreeNode } from '../model/groupTree';
import { BUILTIN_PARENT_ID, CardStyle, type GroupNode, ROOT_PARENT_ID, type SourceThumb } from '../model/records';
import { SourceGroupController } from './SourceGroupController';
import { bindGroupListProxy, SourceGroupListProxy } from './SourceGroupListProxy';

const source = (sourceId: number, rest: Partial<SourceThumb> = {}): SourceThumb => ({
  sourceId,
  name: `In ${sourceId}`,
  state: SignalState.haveSignal,
  ...rest,
});

const group = (
  groupId: number,
  parentId: number,
  sources: number[] = [],
  rest: Partial<GroupNode> = {},
): GroupNode => ({
  groupId,
  groupName: `G${groupId}`,
  parentId,
  sourceList: sources.map((id) => source(id)),
  ...rest,
});

/** Writes a tree as a text, such as "1(In 4 2(In 5))". */
const outline = (nodes: readonly GroupTreeNode[] = []): string =>
  nodes
    .map((node) => {
      const title = node.isGroup ? node.groupId : node.signal.general.name;
      // An empty children array would give '1()' here, while stored() writes a group without
      // content as '1'. Such a group must therefore have no children field in the tree, or shown()
      // fails.
      return node.children ? `${title}(${outline(node.children)})` : title;
    })
    .join(' ');

function openList(style = 'default') {
  const controller = new SourceGroupController();
  controller.setPanelStyle(style);
  let tree: readonly GroupTreeNode[] = [];
  // The 'big' style gets no tree host, so only the controller's own groups are checked there. The
  // host reads the variable at each call and so hands back what was set last.
  if (style !== 'big') {
    controller.registerTreeHost({
      getTreeData: () => tree,
      setTreeData: (next) => {
        tree = next;
      },
      getNestCrops: () => true,
    });
  }
  const stored = () => {
    const text = (groups: readonly GroupNode[] = []): string =>
      groups
        .map(({ groupId, sourceList = [], children }) => {
          const inside = [...sourceList.map(({ name }) => name), ...(children ? [text(children)] : [])];
          return inside.length > 0 ? `${groupId}(${inside.join(' ')})` : `${groupId}`;
        })
        .join(' ');
    return text(controller.materializeNestedGroups());
  };
  /** Gives what the list shows, after making sure that a list which is opened now would show the same. */
  const shown = () => {
    if (style !== 'big') expect(outline(tree)).toBe(stored());
    return stored();
  };
  return { controller, shown };
}

/** The tasks for the browser's next frames. */
let frames: (() => void)[] = [];
const nextFrame = () => {
  // splice(0) empties the queue before the first task runs, so a task that asks for another frame
  // waits for the next call.
  for (const run of frames.splice(0)) run();
};
beforeEach(() => {
  frames = [];
  vi.stubGlobal('requestAnimationFrame', (run: () => void) => frames.push(run));
});

// Groups 1 and 2 that name each other have no top level to hang from. The expected '3 1(2)' opens
// the ring at 1, puts it behind the proper top level and keeps 2 inside. A group whose parent 99
// is not listed becomes a top level too.
test.for([
  ['top levels of all kinds', [group(1, 0), group(2, -1), group(3, -2), group(4, 2)], '1 2(4) 3'],
  ['a child before its parent', [group(2, 1), group(1, -1)], '1(2)'],
  ['a parent that is not listed', [group(1, -1), group(2, 99)], '1 2'],
  ['groups that name each other', [group(1, 2), group(2, 1), group(3, -1)], '3 1(2)'],
  ['a nested group that is also listed', [group(1, -1, [], { children: [group(2, 1)] }), group(2, 1)], '1(2)'],
] as const)('loading loses no group: %s', ([, groups, expected]) => {
  const { controller, shown } = openList();
  controller.replaceAll(groups);
  expect(shown()).toBe(expected);
});

test('groups that contain each other end neither showing nor deleting', () => {
  const { controller, shown } = openList();
  controller.replaceAll([group(1, -1), group(2, 1)]);
  // Taking 1 into 2 would close a ring, since 2 is already inside 1. The outline has to stay as it
  // was, and deleting 1 has to take 2 along.
  controller.updateGroups([{ groupId: 2, childGroupIds: [1] }]);
  expect(shown()).toBe('1(2)');
  controller.deleteGroups([1]);
  expect(shown()).toBe('');
});

test('loading leaves the map alone that the page has handed in', () => {
  const { controller } = openList();
  const map = new Map([['7-2', source(7)]]);
  controller.syncSourceThumbMap(map);
  controller.replaceAll([group(1, -1, [4])]);
  expect([map.size, controller.getSourceMapSize()]).toEqual([1, 1]);
});

test.for(['default', 'big'])('appended groups are shown once, in whatever order they come (%s)', (style) => {
  const { controller, shown } = openList(style);
  controller.replaceAll([group(1, BUILTIN_PARENT_ID, [4], { order: 1 }), group(9, ROOT_PARENT_ID)]);
  controller.appendGroups([group(3, 2, [5])]);
  // Group 3 waits unseen for its parent 2, whereas a group that replaceAll loads without its
  // parent shows at the top level.
  expect(shown()).toBe('1(In 4) 9');
  controller.appendGroups([group(2, ROOT_PARENT_ID, [6], { children: [group(8, 2)] })]);
  // Both groups are known by now. This copy of 2 brings no sources and no children, yet 2 must
  // keep In 6 and 8.
  controller.appendGroups([group(8, 2), group(2, ROOT_PARENT_ID)]);
  expect(shown()).toBe('1(In 4) 9 2(In 6 8 3(In 5))');

  controller.appendGroups([group(7, BUILTIN_PARENT_ID, [], { order: 0 }), group(6, 1, [], { order: 0 })]);
  expect(shown()).toBe('7 1(In 4 6) 9 2(In 6 8 3(In 5))');
});

// Group 2 starts at the top level because its parent 5 is absent. In the second case 5 shows
// although its own parent 6 never comes, as 2 was already on show and has to stay visible. In the
// last case 5 and 2 name each other, and 2 keeps its place.
test.for([
  ['moves into it', [group(5, -1)], '1 5(2)'],
  ['moves into it, though that waits for its own', [group(5, 6)], '1 5(2)'],
  ['moves with it', [group(5, 6), group(6, -1)], '1 6(5(2))'],
  ['stays if that wants to be in it', [group(5, 2)], '2(5) 1'],
] as const)('a group that was loaded without its parent %s', ([, appended, expected]) => {
  const { controller, shown } = openList();
  controller.replaceAll([group(2, 5), group(1, -1)]);
  for (const one of appended) controller.appendGroups([one]);
  expect(shown()).toBe(expected);
});

test('a source that comes with one group shows in all that list it', () => {
  const { controller, shown } = openList();
  controller.replaceAll([group(1, -1, [4]), group(2, 1)]);
  // Group 1 lists three sources but only 4 is known, so 5 and 6 are left out until another group
  // brings them. Each then appears in group 1 as well, in the order of these references.
  const sourceRefs = ['4-2', '5-2', '6-2'].map((key, zorder) => ({ key, zorder }));
  controller.updateGroups([{ groupId: 1, sourceRefs }]);
  expect(shown()).toBe('1(In 4 2)');
  controller.appendGroups([group(3, 1, [5], { order: 0 })]);
  expect(shown()).toBe('1(In 4 In 5 3(In 5) 2)');
  controller.updateGroups([{ groupId: 2, sourceRefs: sourceRefs.slice(2), sourceList: [source(6)] }]);
  expect(shown()).toBe('1(In 4 In 5 In 6 3(In 5) 2(In 6))');
});

test.for([
  ['another name', { groupName: 'Stage' }, '1(In 4 In 5 2) 3(In 6)'],
  ['another order', { sourceRefs: ['5-2', '4-2'] }, '1(In 5 In 4 2) 3(In 6)'],
  ['one more member, one less', { sourceRefs: ['5-2', '6-2'] }, '1(In 5 In 6 2) 3(In 6)'],
  ['a member that is new', { sourceRefs: ['4-2', '8-2'], sourceList: [source(8)] }, '1(In 4 In 8 2) 3(In 6)'],
  ['another parent', { parentId: 3 }, '3(In 6 1(In 4 In 5 2))'],
  ['another kind of top level', { parentId: BUILTIN_PARENT_ID }, '1(In 4 In 5 2) 3(In 6)'],
] as const)('a group gets %s', ([, change, expected]) => {
  const { controller, shown } = openList();
  controller.replaceAll([group(1, -1, [4, 5]), group(2, 1), group(3, -1, [6])]);
  // The position of a key becomes its zorder: ['5-2', '4-2'] gives 0 to 5 and 1 to 4. A case
  // without sourceRefs must send no such field, because the update is partial and the members have
  // to stay.
  const { sourceRefs, ...rest } = { sourceRefs: undefined, ...change };
  controller.updateGroups([
    { groupId: 1, ...rest, ...(sourceRefs ? { sourceRefs: sourceRefs.map((key, zorder) => ({ key, zorder })) } : {}) },
  ]);
  expect(shown()).toBe(expected);
});

test('sources and groups leave the list, and their sources stay for others', () => {
  const { controller, shown } = openList();
  controller.replaceAll([group(1, -1, [4, 5]), group(2, 1, [4]), group(3, -1, [4])]);
  expect([controller.deleteSourceFromGroup(1, '4-2'), controller.deleteSourceFromGroup(1, '4-2')]).toEqual([
    true,
    false,
  ]);
  expect(shown()).toBe('1(In 5 2(In 4)) 3(In 4)');
  controller.deleteGroups([1, 77]);
  expect(shown()).toBe('3(In 4)');
});

test('a source that gets a crop shows it', () => {
  const { controller, shown } = openList();
  controller.replaceAll([group(1, -1, [4])]);
  // The tree is read directly here, because stored() writes no crops and the comparison in shown()
  // would fail on '1(In 4(Left))'.
  const tree = () => controller.singleTree.prepareOrRefreshTreeDataBaseForPatch();
  const next = source(4, { crops: [{ cropId: 3, name: 'Left' }] });
  const { diff } = controller.syncSourceThumbChanges({ any: next });
  expect(diff.changed).toEqual([{ key: '4-2', partial: { crops: next.crops } }]);
  expect(outline(tree())).toBe('1(In 4(Left))');
  controller.updateSourcesChange({ changed: [], added: [], removed: ['4-2'] }, new Map());
  expect(shown()).toBe('1');
});

test.for(['default', 'big'])('only a change on the screen has the list drawn, and others wait for it (%s)', (style) => {
  const { controller } = openList(style);
  controller.replaceAll(Array.from({ length: 40 }, (_, at) => group(at + 1, -1, [at + 1])));
  const ids = Array.from({ length: 40 }, (_, at) => at + 1);
  const view = (scrollTop: number) => ({
    scrollTop,
    viewportHeight: 300,
    expandedKeys: ids.map((id) => `group-${id}`),
    expandedGroupIds: ids,
  });
  controller.setViewport(view(0));
  nextFrame();
  const drawn = vi.fn();
  controller.setOnVisibleRevision(drawn);

  controller.patchSource('40-2', { name: 'Last' });
  nextFrame();
  expect(drawn).not.toHaveBeenCalled();
  controller.patchSource('1-2', { name: 'First' });
  controller.patchSource('1-2', { state: SignalState.noSignal });
  nextFrame();
  expect(drawn).toHaveBeenCalledTimes(1);

  // Takes the viewport of 300 off the length of 40 groups, which gives 8340 for 'default' and 5140
  // for 'big', and so brings the last group on the screen. The change of 40-2 that was held back
  // must be delivered now, without the finished changes of 1-2.
  controller.setViewport(view(style === 'big' ? 40 * 136 - 300 : 40 * 216 - 300));
  nextFrame();
  expect(drawn).toHaveBeenCalledTimes(2);
  expect(controller.getLastFlush().touchedSourceKeys).toEqual(['40-2']);
});

test('closed groups and a search count for what is on the screen', () => {
  const { controller } = openList();
  controller.replaceAll(Array.from({ length: 40 }, (_, at) => group(at + 1, -1, [at + 1])));
  const base = { scrollTop: 0, viewportHeight: 100, cardStyle: CardStyle.pc };
  const visible = (expandedKeys: string[]) => [
    ...controller.viewport.computeVisibleFromSnapshot({ ...base, expandedKeys }).groupIds,
  ];
  expect(visible([])).toEqual([1, 2, 3, 4, 5]);
  // The keyword is trimmed and its case ignored: ' IN 3' finds In 3 and In 30 to In 39, of which
  // the first five fit on the screen. Once 3 has another name, it drops out and 34 moves up.
  controller.setViewFilter({ searchKeyword: ' IN 3' });
  expect(visible([])).toEqual([3, 30, 31, 32, 33]);
  controller.patchSource('3-2', { name: 'Camera' });
  expect(visible([])).toEqual([30, 31, 32, 33, 34]);
});

test('the handle answers once it is joined to a list', () => {
  const handle = new SourceGroupListProxy();
  expect(handle.initGroups([group(1, -1)])).toBeNull();
  const { controller, shown } = openList();
  const onStructureRevision = vi.fn();
  bindGroupListProxy(handle, controller, { onStructureRevision });
  // The call made before the binding gave null and was not kept for later, so the list is still
  // empty.
  expect(handle.materializeNestedGroups()).toEqual([]);
  handle.initGroups([group(1, -1, [4])]);
  handle.deleteSource(1, '4-2');
  expect(shown()).toBe('1');
  expect(onStructureRevision.mock.calls).toEqual([[1]]);
});

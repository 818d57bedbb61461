/*
 * Drives the expansion state without a page: a helper feeds it changed inputs as a list would, and
 * the tests read its sets directly. Idle and frame tasks go into one queue that the tests empty by
 * hand, so they can look at the state between two batches. The cases cover the first opening, bulk
 * opening and closing, the change between cards and rows, and the filter.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { SignalState } from '../../model/enums';
import { flattenGroupSections, sectionSignature } from '../model/groupSections';
import { ROOT_PARENT_ID, SourceDisplay } from '../model/records';
import { DoubleRowExpansion, type DoubleRowExpansionInputs, EXPAND_BATCH_SIZE } from './DoubleRowExpansion';

/** The tasks that the page does when it has time. */
let steps: (() => void)[] = [];
const nextStep = () => steps.shift()?.();
beforeEach(() => {
  steps = [];
  // `push` returns the new length, which serves as the handle. The first task gets 1, which is why
  // cancelling looks at `handle - 1`.
  const queue = (run: () => void) => steps.push(run);
  vi.stubGlobal('requestIdleCallback', queue);
  vi.stubGlobal('requestAnimationFrame', queue);
  const cancel = (handle: number) => {
    steps[handle - 1] = () => {};
  };
  vi.stubGlobal('cancelIdleCallback', cancel);
  vi.stubGlobal('cancelAnimationFrame', cancel);
});

const idsUpTo = (count: number) => Array.from({ length: count }, (_, at) => at + 1);

function openList(count: number, initialExpandedGroupIds?: number[]) {
  const expansion = new DoubleRowExpansion(initialExpandedGroupIds, () => {});
  let inputs: DoubleRowExpansionInputs;
  let scrollTop = 0;
  // Lays the change over the last inputs and follows them, then tells how many groups are open.
  // The first call must give `ids`, since there are no earlier groups to fall back on.
  const show = (change: Partial<DoubleRowExpansionInputs> & { ids?: number[] }) => {
    const groups = change.ids?.map((groupId) => ({
      groupId,
      groupName: '',
      parentId: ROOT_PARENT_ID,
      sourceList: [{ sourceId: groupId, state: SignalState.haveSignal }],
    }));
    const leafGroups = groups ? flattenGroupSections(groups) : inputs.leafGroups;
    inputs = { ...inputs, ...change, leafGroups, leafStructureSig: sectionSignature(leafGroups) };
    expansion.follow(inputs);
    return expansion.expandedSet.size;
  };
  const sourceDisplay = SourceDisplay.card;
  show({
    ...{ ids: idsUpTo(count), columns: 2, sourceDisplay },
    getViewport: () => ({ scrollTop, viewportHeight: 200 }),
    getLeafSources: ({ sources }) => sources,
  });
  let revision = 0;
  const open = (groupIds: number[]) => {
    // A command is carried out once for each revision, so without a new number a second call would
    // do nothing. Later calls of `show` pass the old command again without effect.
    revision += 1;
    return show({ bulkGroupExpandCommand: { revision, groupIds } });
  };
  const scrollTo = (top: number) => {
    scrollTop = top;
  };
  return { expansion, show, open, scrollTo };
}

test('a list opens with its first group, with all of them, or with those that it was told', () => {
  expect([...openList(3).expansion.expandedSet]).toEqual([1]);
  // Group 9 is not in the list, so it is dropped as soon as the groups are followed.
  const told = openList(3, [2, 9]);
  expect([...told.expansion.expandedSet]).toEqual([2]);
  // An empty list does not use up the first opening, which waits until there are groups.
  const empty = openList(0);
  expect(empty.show({ ids: idsUpTo(3), seedAllGroups: true })).toBe(3);
});

test('up to 64 groups open at once, and of more those on the screen come first', () => {
  const { expansion, open, scrollTo } = openList(2000);
  expect([open(idsUpTo(64)), expansion.isExpandStaging]).toEqual([64, false]);
  expect(open([])).toBe(0);

  scrollTo(1000 * 44);
  const first = open(idsUpTo(2000));
  expect([first < 20, expansion.expandedSet.has(1002), expansion.isExpandStaging]).toEqual([true, true, true]);
  expansion.toggle(1500);
  expansion.promoteViewportGroupIds([1600, 1601]);
  expect([1500, 1600, 1601].every((id) => expansion.expandedSet.has(id))).toBe(true);
  nextStep();
  // The toggled group and the two scrolled to have left the queue, so the batch adds 800 others on
  // top of these three.
  expect(expansion.expandedSet.size).toBe(first + 3 + EXPAND_BATCH_SIZE);
  while (steps.length > 0) nextStep();
  expect([expansion.expandedSet.size, expansion.isExpandStaging]).toEqual([2000, false]);
});

test('closing all ends what is still to open', () => {
  const { expansion, open } = openList(100);
  open(idsUpTo(100));
  expect([open([]), expansion.isExpandStaging]).toEqual([0, false]);
  // Runs what is left in the queue, to show that the cancelled step opens nothing.
  while (steps.length > 0) nextStep();
  expect(expansion.expandedSet.size).toBe(0);
});

test('many open groups change their look from the top of the list on', () => {
  const { expansion, open, show } = openList(1000);
  open(idsUpTo(1000));
  while (steps.length > 0) nextStep();
  show({ sourceDisplay: SourceDisplay.list });
  // Without an override all groups have the new look. With one, only the promoted groups do.
  const isNew = (id: number) => !expansion.displayOverride || expansion.promotedSet.has(id);
  expect([isNew(1), isNew(900), isNew(901)]).toEqual([true, false, false]);
  expansion.promoteViewportGroupIds([900]);
  expansion.toggle(901);
  // Closing takes 901 out of the queue, and opening it again while the override holds gives it the
  // new look at once.
  expansion.toggle(901);
  expect([isNew(900), isNew(901), isNew(902)]).toEqual([true, true, false]);
  // One frame changes 400 groups in list order, which reaches 300 but not 902.
  nextStep();
  expect([isNew(300), isNew(902)]).toEqual([true, false]);
  while (steps.length > 0) nextStep();
  expect(expansion.displayOverride).toBeUndefined();
});

test('a search opens all that it finds, and groups that are gone do not stay open', () => {
  const { expansion, show } = openList(5);
  expect(show({ ids: [3, 4], isViewFilterActive: true })).toBe(2);
  expansion.toggle(3);
  // The search finds the same groups as before, so 3 stays closed. Only a new signature, as with
  // group 5 below, opens everything again.
  expect(show({})).toBe(1);
  expect(show({ ids: [3, 4, 5] })).toBe(3);
  expect(show({ ids: idsUpTo(5), isViewFilterActive: false })).toBe(3);
  const { expandedSet } = expansion;
  show({});
  // The very same set is kept when nothing changes, not an equal copy.
  expect(expansion.expandedSet).toBe(expandedSet);
});

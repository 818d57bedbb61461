// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { VirtuosoMockContext } from 'react-virtuoso';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { groupSources } from '../../../../tests/support/groupedSources';
import { configureKit } from '../../../kit/config/kitSettings';
import { PAGE_MESSAGES_EN_US } from '../../messages/dictionaries';
import { SignalState, SourceType } from '../../model/enums';
import type { SourceGroupListProps } from '../list/tree/SingleTreeGroupList';
import { describeMembers } from '../model/groupSets';
import { BUILTIN_PARENT_ID, type GroupNode, ROOT_PARENT_ID } from '../model/records';
import { SourceGroupDoubleRow } from './SourceGroupDoubleRow';

beforeEach(() => configureKit({ messages: PAGE_MESSAGES_EN_US }));
afterEach(cleanup);

/**
 * The crop belongs to source 2, and toSource adds it to that source alone, so a single source can
 * fold out at first.
 */
const crops = [{ cropId: 1, name: 'Left half', cropIdObj: { sourceId: 2 } }];
const toSource = (sourceId: number) => ({
  sourceId,
  name: `Camera ${sourceId}`,
  state: SignalState.haveSignal,
  ...(sourceId === 2 ? { crops } : {}),
});
/**
 * Source 3 stands in both groups on purpose: one change to it has to reach two places.
 */
const GROUPS: GroupNode[] = [
  { groupId: 1, groupName: 'Card', parentId: BUILTIN_PARENT_ID, sourceList: [1, 2, 3].map(toSource) },
  { groupId: 2, groupName: 'Stage', parentId: ROOT_PARENT_ID, sourceList: [3, 4].map(toSource) },
];

/**
 * Opens the list with a store behind it and records the name of each source as it is drawn. The
 * menu slot serves as the probe: it is called during drawing, notes the name and shows nothing. It
 * is made once per list, so drawing again does not hand the blocks a new function.
 */
function openList(props: Partial<SourceGroupListProps> = {}) {
  const drawn: (string | undefined)[] = [];
  const signalMenuSlot: SourceGroupListProps['signalMenuSlot'] = ({ signal }) => {
    drawn.push(signal.general.name);
    return null;
  };
  const draw = (groups: readonly GroupNode[]) => (
    <VirtuosoMockContext value={{ viewportHeight: 1000, itemHeight: 50 }}>
      <SourceGroupDoubleRow
        signalMenuSlot={signalMenuSlot}
        groups={groups}
        members={describeMembers(groups)}
        seedAllGroups
        {...props}
      />
    </VirtuosoMockContext>
  );
  // The list starts out empty because the store's callback needs the rerender function that the
  // first render returns. The groups follow through that callback.
  const { rerender } = render(draw([]));
  const controller = groupSources(({ groups }) => rerender(draw(groups)));
  controller.initGroups(GROUPS);
  return {
    controller,
    /** Makes a change, and gives what was drawn anew for it. */
    drawFor: async (change: () => void) => {
      // The array is emptied in place, since the menu slot keeps pushing to this same one. A
      // result must therefore be read before the next call of drawFor clears it.
      drawn.length = 0;
      await act(async () => {
        change();
      });
      return drawn;
    },
  };
}

test('only a source that has changed is drawn anew, with what it has become', async () => {
  const { controller, drawFor } = openList();
  expect(await drawFor(() => controller.patchSource('1-2', { name: 'Tower' }))).toEqual(['Tower']);
  // Source 3 is shown in both open groups, hence two drawings for one change.
  expect(await drawFor(() => controller.patchSource('3-2', { name: 'Crane' }))).toEqual(['Crane', 'Crane']);
  // A new group name concerns the header only, so no source may be drawn. The next check proves
  // that the name did arrive.
  expect(await drawFor(() => controller.updateGroups([{ groupId: 2, groupName: 'Balcony' }]))).toEqual([]);
  expect(screen.getByRole('button', { name: 'Balcony' })).toBeTruthy();
});

test('a crop that a group lists by itself shows its present signal, also beside its input', async () => {
  const { controller, drawFor } = openList();
  const [ownCrop] = crops;
  // As a source of its own the crop goes by its crop id, 1, and not by 2, the id of the source it
  // was cut from. Camera 1 has the same number, so only the type keeps their keys apart.
  const crop = { sourceId: 1, sourceType: SourceType.crop, name: 'Left half', ownCrop };
  const camera = { sourceId: 2, sourceType: SourceType.IPC, name: 'Door' };
  const sourceList = [toSource(2), camera, crop];
  await drawFor(() =>
    controller.appendGroups([{ groupId: 3, groupName: 'Both', parentId: ROOT_PARENT_ID, sourceList }]),
  );
  fireEvent.click(screen.getByRole('button', { name: 'Both' }));
  // Source 2 keeps its crops folded in, so the one match is the crop that the group lists by
  // itself.
  expect(screen.getAllByText('Left half')).toHaveLength(1);
  expect(await drawFor(() => controller.patchSource('1-8', { name: 'Speaker' }))).toEqual(['Speaker']);
});

test('crops fold out below their source, and stay so when their group was closed meanwhile', () => {
  openList();
  fireEvent.click(screen.getByRole('button', { name: 'expand crops' }));
  // The first press closes the group and hides the crop (0). The second opens it again, and the
  // crop is back without another press on its own button (1).
  for (const count of [0, 1]) {
    fireEvent.click(screen.getByRole('button', { name: 'Card' }));
    expect(screen.queryAllByText('Left half')).toHaveLength(count);
  }
});

test('crops also fold out when the groups or other crops change in the same drawing', async () => {
  const { controller, drawFor } = openList();
  // Source 3 gets a crop too, so there are now three buttons to press: one for source 2 and one
  // for source 3 in each of its groups.
  const withCrop = { ...toSource(3), crops: [{ cropId: 2, name: 'Right half', cropIdObj: { sourceId: 3 } }] };
  await drawFor(() => controller.patchSource('3-2', withCrop));
  // The new group name and all the presses share one act, so they are worked off together and none
  // may get lost.
  await drawFor(() => {
    controller.updateGroups([{ groupId: 2, groupName: 'Balcony' }]);
    for (const button of screen.getAllByRole('button', { name: 'expand crops' })) fireEvent.click(button);
  });
  expect(screen.getByRole('button', { name: 'Balcony' })).toBeTruthy();
  // The left half shows once and the right half twice, as source 3 folds out separately in each
  // group.
  expect([screen.getAllByText('Left half').length, screen.getAllByText('Right half').length]).toEqual([1, 2]);
});

test.for([false, true])('groups that the operator has made can be changed, unless disabled is %s', (isDisabled) => {
  const calls = { onGroupEdit: vi.fn(), onGroupDelete: vi.fn() };
  openList({ ...calls, inputSourceListDisabled: isDisabled });
  // Only Stage offers these buttons, so each callback hears one call with the id 2. When disabled,
  // the query finds no buttons and the loop does nothing.
  for (const name of ['Edit Group', 'Delete Group']) {
    for (const button of screen.queryAllByRole('button', { name })) fireEvent.click(button);
  }
  // Closing the group must work in both cases. Camera 4 stands in no other group, so its absence
  // shows that Stage is closed.
  fireEvent.click(screen.getByRole('button', { name: 'Stage' }));
  expect(screen.queryByText('Camera 4')).toBeNull();
  expect([calls.onGroupEdit.mock.calls, calls.onGroupDelete.mock.calls]).toEqual(
    isDisabled ? [[], []] : [[[2]], [[2]]],
  );
});

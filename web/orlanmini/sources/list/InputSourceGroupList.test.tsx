// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { VirtuosoMockContext } from 'react-virtuoso';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { groupSources } from '../../../../tests/support/groupedSources';
import { configureKit } from '../../../kit/config/kitSettings';
import { PAGE_MESSAGES_EN_US } from '../../messages/dictionaries';
import { InterfaceType, SignalState } from '../../model/enums';
import { BUILTIN_PARENT_ID, type GroupNode, ROOT_PARENT_ID, type SourceThumb } from '../model/records';
import { createSourceListStore } from '../model/sourceListStore';
import { InputSourceGroupList, type InputSourceGroupListProps, type SourceListHandle } from './InputSourceGroupList';

beforeEach(() => configureKit({ messages: PAGE_MESSAGES_EN_US }));
afterEach(cleanup);

const source = (sourceId: number, name: string, state = SignalState.haveSignal): SourceThumb => ({
  sourceId,
  name,
  state,
});
const GROUPS: GroupNode[] = [
  {
    groupId: 1,
    parentId: ROOT_PARENT_ID,
    groupName: 'Stage',
    sourceList: [source(1, 'Camera 1')],
    children: [{ groupId: 2, parentId: 1, groupName: 'Wings', sourceList: [source(2, 'Camera 2')] }],
  },
  {
    groupId: 1_000_000,
    parentId: BUILTIN_PARENT_ID,
    groupName: 'Slot 1',
    sourceList: [source(3, 'Laptop', SignalState.noSignal)],
  },
];

/** Opens the list with its groups, on a page that carries out every wish of the operator. */
function openList(props: Partial<InputSourceGroupListProps> = {}) {
  const store = createSourceListStore();
  const handle = groupSources(store.setState);
  const draw = (others: Partial<InputSourceGroupListProps> = {}) => (
    <VirtuosoMockContext value={{ viewportHeight: 4000, itemHeight: 100 }}>
      <InputSourceGroupList store={store} defaultAllExpanded {...props} {...others} />
    </VirtuosoMockContext>
  );
  const { container, rerender } = render(draw());
  act(() => void handle.initGroups(GROUPS));
  return {
    handle,
    redraw: (others: Partial<InputSourceGroupListProps>) => rerender(draw(others)),
    listShown: () =>
      [...container.querySelectorAll('.tree-group-title__name, .signal-thumb .name')].map((name) => name.textContent),
    /** The groups that are open. */
    listOpen: () =>
      [...container.querySelectorAll('.single-tree-row__title[aria-expanded=true], .source-group-double-row__header')]
        .filter((title) => title.getAttribute('aria-expanded') === 'true')
        .map(
          (title) =>
            title.querySelector('.tree-group-title__name, .console-group-title-text__content > :last-child')
              ?.textContent,
        ),
    press: (name: string) => fireEvent.click(screen.getByRole('button', { name })),
  };
}

test('the first press on the expand button closes all groups, and the second opens those at the top', () => {
  const { listShown, press } = openList();
  expect(listShown()).toEqual(['Stage', 'Camera 1', 'Wings', 'Camera 2', 'Slot 1', 'Laptop']);
  press('Collapse All');
  expect(listShown()).toEqual(['Stage', 'Slot 1']);
  press('Expand All');
  expect(listShown()).toEqual(['Stage', 'Camera 1', 'Wings', 'Slot 1', 'Laptop']);
});

test('the list is searched once the operator pauses, and the signal filter acts at once', async () => {
  const { listShown, press } = openList();
  const field = screen.getByPlaceholderText('Enter an input source name');
  for (const value of ['l', 'la', ' LA']) fireEvent.change(field, { target: { value } });
  expect(listShown()).toHaveLength(6);
  await expect.poll(() => listShown()).toEqual(['Slot 1', 'Laptop']);
  press('Filter');
  expect(listShown()).toEqual([]);
  expect(screen.getByText('No results')).toBeTruthy();
});

test.for(['default', 'big'])('"Expand All" also opens what a search hides (%s)', async (panelStyle) => {
  const { press, listOpen } = openList({ panelStyle });
  const search = (value: string) =>
    fireEvent.change(screen.getByPlaceholderText('Enter an input source name'), { target: { value } });
  search('laptop');
  await expect.poll(() => listOpen()).toEqual(['Slot 1']);
  press('Collapse All');
  press('Expand All');
  search('');
  await expect.poll(() => listOpen()).toEqual(['Stage', 'Slot 1']);
});

test('a group leaves the list only when the page says so, and only custom groups can', async () => {
  const onGroupDelete = vi.fn();
  const { handle, listShown } = openList({ onGroupDelete });
  const buttons = screen.getAllByRole('button', { name: 'Delete Group' });
  expect(buttons).toHaveLength(2);
  buttons[1]?.focus();
  fireEvent.click(buttons[1] ?? expect.unreachable());
  await screen.findByText('Do you want to delete the group "Wings"?');
  fireEvent.click(screen.getByRole('button', { name: 'Yes' }));
  expect(onGroupDelete).toHaveBeenCalledExactlyOnceWith(2);
  expect(listShown()).toContain('Wings');
  await expect.poll(() => document.activeElement).toBe(buttons[1]);
  act(() => void handle.deleteGroups([2]));
  expect(listShown()).toEqual(['Stage', 'Camera 1', 'Slot 1', 'Laptop']);
});

test('a group that has another name by now is not deleted before the operator has read that', async () => {
  const onGroupDelete = vi.fn();
  const { handle } = openList({ onGroupDelete });
  fireEvent.click(screen.getAllByRole('button', { name: 'Delete Group' })[1] ?? expect.unreachable());
  await screen.findByText('Do you want to delete the group "Wings"?');
  act(() => void handle.updateGroups([{ groupId: 2, groupName: 'Interviews' }]));
  fireEvent.click(screen.getByRole('button', { name: 'Yes' }));
  await screen.findByText('Do you want to delete the group "Interviews"?');
  expect(onGroupDelete).not.toHaveBeenCalled();
  fireEvent.click(screen.getAllByRole('button', { name: 'Yes' }).at(-1) ?? expect.unreachable());
  expect(onGroupDelete).toHaveBeenCalledExactlyOnceWith(2);
});

test('the button that has opened the editor has the focus again after it', () => {
  const { press } = openList();
  const button = screen.getByRole('button', { name: 'Group' });
  button.focus();
  press('Group');
  expect(document.activeElement).toBe(screen.getByRole('textbox', { name: 'Name' }));
  press('Cancel');
  expect(document.activeElement).toBe(button);
});

test('the editor of a group closes once the project is another, where its id may mean another group', () => {
  const { press, redraw } = openList({ projectKey: 'Gala' });
  press('Group');
  expect(screen.getByRole('dialog')).toBeTruthy();
  redraw({ projectKey: 'Gala' });
  expect(screen.getByRole('dialog')).toBeTruthy();
  redraw({ projectKey: 'Congress' });
  expect(screen.queryByRole('dialog')).toBeNull();
});

test('the question whether to delete a group ends with its project, where another group may have the same name', async () => {
  const onGroupDelete = vi.fn();
  const { redraw } = openList({ onGroupDelete, projectKey: 'Gala' });
  const ask = async () => {
    fireEvent.click(screen.getAllByRole('button', { name: 'Delete Group' })[1] ?? expect.unreachable());
    await screen.findByText('Do you want to delete the group "Wings"?');
  };
  await ask();
  redraw({ projectKey: 'Congress' });
  expect(screen.queryByRole('button', { name: 'Yes' })).toBeNull();
  await ask();
  fireEvent.click(screen.getByRole('button', { name: 'Yes' }));
  expect(onGroupDelete).toHaveBeenCalledExactlyOnceWith(2);
});

test('what somebody else has changed of a group stays when the operator edits something else of it', async () => {
  const onEditGroupConfirm = vi.fn();
  const { handle, press } = openList({ onEditGroupConfirm });
  const edit = () => fireEvent.click(screen.getAllByRole('button', { name: 'Edit Group' })[1] ?? expect.unreachable());
  edit();
  const sourceRefs = ['2-2', '3-2'].map((key, zorder) => ({ key, zorder }));
  act(() => void handle.updateGroups([{ groupId: 2, sourceRefs }]));
  fireEvent.change(screen.getByRole('textbox', { name: 'Name' }), { target: { value: 'Interviews' } });
  press('OK');
  const sourceList = [2, 3].map((sourceId, zorder) => ({ sourceId, sourceType: 2, zorder }));
  const submit = { groupId: 2, groupName: 'Interviews', parentId: 1, sourceList };
  expect(onEditGroupConfirm).toHaveBeenCalledExactlyOnceWith(submit);

  await expect.poll(() => screen.queryByRole('dialog')).toBeNull();
  edit();
  act(() => void handle.updateGroups([{ groupId: 2, groupName: 'Guests' }]));
  fireEvent.click(screen.getByRole('checkbox', { name: '2 / 2' }));
  press('OK');
  expect(onEditGroupConfirm).toHaveBeenLastCalledWith({ ...submit, groupName: 'Guests', sourceList: [] });

  // Somebody else exchanges one source, while the operator takes out the other.
  await expect.poll(() => screen.queryByRole('dialog')).toBeNull();
  edit();
  act(
    () =>
      void handle.updateGroups([
        {
          groupId: 2,
          sourceRefs: [
            { key: '2-2', zorder: 0 },
            { key: '1-2', zorder: 1 },
          ],
        },
      ]),
  );
  fireEvent.click(screen.getAllByRole('checkbox', { name: 'Camera 2' })[0] ?? expect.unreachable());
  press('OK');
  const added = [{ sourceId: 1, sourceType: 2, zorder: 0 }];
  expect(onEditGroupConfirm).toHaveBeenLastCalledWith({ ...submit, groupName: 'Guests', sourceList: added });
});

test('a source shows its present state and name, and a disabled list takes no choice', () => {
  const { handle, listShown, press, redraw } = openList({ supportSelectedInterfaceType: [InterfaceType.HDMI_2_0] });
  const listActive = () =>
    [...document.querySelectorAll('.source-row-card--active .name')].map(({ textContent }) => textContent);
  act(() => {
    handle.patchSource('1-2', { name: 'Close-up', type: InterfaceType.HDMI_2_0, crops: [{ cropId: 5, name: 'Face' }] });
  });
  expect(listShown().slice(0, 2)).toEqual(['Stage', 'Close-up']);
  press('expand crops');
  press('Face');
  expect(listActive()).toEqual(['Face']);
  redraw({ inputSourceListDisabled: true });
  press('Close-up');
  expect(listActive()).toEqual(['Face']);
  expect(screen.queryByRole('button', { name: 'Edit Group' })).toBeNull();
});

test('the groups outlast a change of the layout, also those that changed meanwhile', () => {
  const { handle, listShown, redraw } = openList();
  redraw({ panelStyle: 'big' });
  act(() => void handle.deleteGroups([2]));
  const titles = [...document.querySelectorAll('.console-group-title-text')].map(({ textContent }) => textContent);
  expect(titles).toEqual(['Stage', 'Slot 1']);
  redraw({ panelStyle: 'default' });
  expect(listShown()).toEqual(['Stage', 'Camera 1', 'Slot 1', 'Laptop']);
});

test.for(['default', 'big'])('only a source that has changed is drawn anew (%s)', (panelStyle) => {
  const drawn = vi.fn((_name?: string) => null);
  const { handle } = openList({ panelStyle, children: ({ signal }) => drawn(signal.general.name) });
  drawn.mockClear();
  act(() => handle.patchSource('3-2', { name: 'Tablet' }));
  expect(drawn.mock.calls).toEqual([['Tablet']]);
  drawn.mockClear();
  act(() => handle.patchSource('3-2', { name: 'Tablet' }));
  act(() => handle.updateGroups([{ groupId: 1, groupName: 'Balcony' }]));
  expect(drawn).not.toHaveBeenCalled();
});

test.for(['default', 'big'])(
  'a source that is found by a crop is not drawn anew for others (%s)',
  async (panelStyle) => {
    const drawn = vi.fn((_name?: string) => null);
    const { handle } = openList({ panelStyle, children: ({ signal }) => drawn(signal.general.name) });
    act(() => {
      handle.patchSource('1-2', { crops: [{ cropId: 5, name: 'Face' }] });
      handle.patchSource('2-2', { name: 'Facet' });
    });
    fireEvent.change(screen.getByPlaceholderText('Enter an input source name'), { target: { value: 'face' } });
    await expect.poll(() => screen.queryByText('Laptop')).toBeNull();
    drawn.mockClear();
    act(() => handle.patchSource('2-2', { name: 'Facet 2' }));
    expect(drawn.mock.calls).toEqual([['Facet 2']]);
  },
);

test('the page hears what the operator chooses, and may keep it itself', () => {
  const calls = { onSearchChange: vi.fn(), onSignalFilterChange: vi.fn(), onSignalSelect: vi.fn() };
  const { press, redraw } = openList({ ...calls, searchValue: '' });
  const field = screen.getByPlaceholderText<HTMLInputElement>('Enter an input source name');
  fireEvent.change(field, { target: { value: 'cam' } });
  expect([field.value, calls.onSearchChange.mock.calls]).toEqual(['', [['cam']]]);
  redraw({ searchValue: 'cam' });
  expect(field.value).toBe('cam');
  press('Filter');
  expect(calls.onSignalFilterChange).toHaveBeenCalledExactlyOnceWith(true);
  press('Camera 1');
  expect(calls.onSignalSelect).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ interfaceId: 1 }));
});

test('the page is told of other groups, and not of other signals', () => {
  const onStructureRevision = vi.fn();
  const { handle } = openList({ onStructureRevision });
  act(() => handle.patchSource('1-2', { state: SignalState.noSignal }));
  act(() => handle.updateGroups([{ groupId: 2, groupName: 'Interviews' }]));
  act(() => handle.deleteGroups([2]));
  expect(onStructureRevision.mock.calls).toEqual([[1], [2], [3]]);
});

test.for(['default', 'big'])('the page can ask what is in view (%s)', (panelStyle) => {
  const ref = { current: null as SourceListHandle | null };
  openList({ panelStyle, ref });
  const rows = [...document.querySelectorAll('[data-row-key]')];
  // Each row is 100 pixels high, and the view shows the second one and a part of the third.
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (this: HTMLElement) {
    const at = rows.indexOf(this);
    return at < 0 ? new DOMRect(0, 100, 300, 150) : new DOMRect(0, at * 100, 300, 100);
  });
  const shown = ref.current?.getVisibleListData();
  vi.restoreAllMocks();
  expect(shown).toMatchObject({ groupIds: [1, 2], sourceKeys: ['1-2'] });
  expect(shown?.visibleGroups.map(({ groupName }) => groupName)).toEqual(['Stage', 'Wings']);
});

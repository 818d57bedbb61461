// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, within } from '@testing-library/react';
import { VirtuosoMockContext } from 'react-virtuoso';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { configureKit } from '../../../kit/config/kitSettings';
import { toastStore } from '../../../kit/toast/toast';
import { PAGE_MESSAGES_EN_US } from '../../messages/dictionaries';
import { createSourceListStore } from '../model/sourceListStore';
import { CustomGroupModal, type CustomGroupModalProps } from './CustomGroupModal';

// The tests find parts of the page by their English texts, and they share one toast store. Without
// the reset, a test could read the toast that an earlier one left behind.
beforeEach(() => {
  configureKit({ messages: PAGE_MESSAGES_EN_US });
  toastStore.setState({ newest: undefined });
});
afterEach(cleanup);

/**
 * The key joins the id and the type, so source 2 has the key '2-2'. The keys for the first choice
 * and for the names in the store are written in the same way.
 */
const leaf = (sourceId: number) => ({ key: `${sourceId}-2`, label: `Camera ${sourceId}`, sourceId, sourceType: 2 });
/**
 * The same two groups are given twice, flat here and as a tree below, and both must agree: Stage,
 * with id 4, lies within group 3.
 */
const GROUPS = [
  { groupId: 3, parentId: -1, groupName: 'Custom Group 1' },
  { groupId: 4, parentId: 3, groupName: 'Stage' },
];
const HIERARCHY = [
  { key: 'none', title: 'None', id: -1 },
  { key: '3', title: 'Custom Group 1', id: 3, children: [{ key: '4', title: 'Stage', id: 4 }] },
];

/**
 * Draws the editor with working defaults, which a test can replace one by one. The helpers that it
 * returns search the page anew at each call, so they stay right after a redraw.
 */
function open(props: Partial<CustomGroupModalProps> = {}) {
  const all: CustomGroupModalProps = {
    store: createSourceListStore(),
    signalGroups: [{ groupKey: '1000000', title: 'Card 1', children: [leaf(1), leaf(2), leaf(3)] }],
    hierarchyTree: HIERARCHY,
    defaultExpandedHierarchyKeys: ['3'],
    existingGroups: GROUPS,
    ...props,
  };
  // The page has no real layout here, so the virtual lists get their sizes from this context.
  // Without it they would draw no rows. Changes are laid over the first props and not over those
  // of an earlier change.
  const draw = (changed: Partial<CustomGroupModalProps> = {}) => (
    <VirtuosoMockContext value={{ viewportHeight: 400, itemHeight: 32 }}>
      <CustomGroupModal {...all} {...changed} />
    </VirtuosoMockContext>
  );
  const { rerender } = render(draw());
  const pane = (name: string) => within(screen.getByRole('region', { name }));
  // The first check box of a pane is the one in its header, so it is left out and only the rows
  // remain.
  const readPane = (name: string) =>
    pane(name)
      .getAllByRole('checkbox')
      .slice(1)
      .map((box) => box.closest('label')?.textContent);
  return {
    change: (changed: Partial<CustomGroupModalProps>) => rerender(draw(changed)),
    offered: () => pane('Signal Source List'),
    selected: () => pane('Selected'),
    readPane,
    name: () => screen.getByRole<HTMLInputElement>('textbox', { name: 'Name' }),
    pick: (name: string) => fireEvent.click(pane('Signal Source List').getByText(name)),
    // The list opens on the press of the mouse, not on a click. A title can be on the page more
    // than once, so the last match is taken, and the test fails if there is none.
    chooseLevel(title: string) {
      fireEvent.mouseDown(screen.getByRole('combobox', { name: 'Level' }));
      fireEvent.click(screen.getAllByText(title).at(-1) ?? expect.unreachable());
    },
    // The asynchronous act lets the promises of a save settle and the page be redrawn before the
    // test goes on.
    confirm: () => act(async () => fireEvent.click(screen.getByRole('button', { name: /OK/ }))),
  };
}

test('hands over a new group with its sources in the order in which they were chosen', async () => {
  const onCreateConfirm = vi.fn();
  const editor = open({ onCreateConfirm });
  // Custom Group 1 is taken, so the next free number is proposed.
  expect(editor.name().value).toBe('Custom Group 2');
  for (const name of ['Camera 3', 'Camera 1', 'Camera 2']) editor.pick(name);
  // The second button belongs to Camera 1, because the pane follows the order of choice 3, 1, 2.
  fireEvent.click(editor.selected().getAllByRole('button', { name: 'Remove' })[1] ?? expect.unreachable());
  expect(editor.readPane('Selected')).toEqual(['Camera 3', 'Camera 2']);

  editor.chooseLevel('Custom Group 1');
  // Group 3 already holds a Stage, so this name is refused at that level and nothing is handed
  // over.
  fireEvent.change(editor.name(), { target: { value: 'Stage' } });
  await editor.confirm();
  expect(toastStore.getState().newest?.text).toBe('Duplicate group names exist at the current level.');
  expect(onCreateConfirm).not.toHaveBeenCalled();
  fireEvent.change(editor.name(), { target: { value: ' Balcony ' } });
  await editor.confirm();
  // The spaces around the name are gone, and the places are counted after the removal: Camera 3
  // gets 0 and Camera 2 gets 1, with no gap for Camera 1.
  expect(onCreateConfirm).toHaveBeenCalledExactlyOnceWith({
    groupName: 'Balcony',
    parentId: 3,
    sourceList: [
      { sourceId: 3, sourceType: 2, zorder: 0 },
      { sourceId: 2, sourceType: 2, zorder: 1 },
    ],
  });
});

test('works as a panel of the page too', async () => {
  const calls = { onCreateConfirm: vi.fn(), onCancel: vi.fn() };
  const editor = open({ ...calls, embedded: true, defaultExpandedGroupKeys: [] });
  expect(screen.queryByRole('dialog')).toBeNull();
  // No group is expanded, so only the row of the card is drawn, with the count of its sources.
  expect(editor.readPane('Signal Source List')).toEqual([' Card 1 (3)']);
  // Nothing has been chosen, and the group is still handed over: a group may be empty.
  await editor.confirm();
  expect(calls.onCreateConfirm).toHaveBeenCalledOnce();
  fireEvent.click(screen.getByRole('button', { name: 'Close' }));
  expect(calls.onCancel).toHaveBeenCalledOnce();
});

test('keeps what was picked when the groups around change, and when saving is refused', async () => {
  // Holds the reject function of each save, so that the test decides when a save fails. Until then
  // the save stays pending.
  const saving: ((reason: Error) => void)[] = [];
  const onEditConfirm = vi.fn(() => new Promise((_, refuse) => saving.push(refuse)));
  const props = { mode: 'edit', groupId: 4, initialGroupName: 'Stage', defaultHierarchyValue: '3' } as const;
  const editor = open({ ...props, onEditConfirm, initialCheckedLeafKeys: ['2-2'] });
  editor.pick('Camera 1');
  // The new first choice and the empty offer must not reach the open editor. If the selection were
  // built again, Camera 2 and Camera 1 would be lost.
  editor.change({ initialCheckedLeafKeys: ['3-2'], signalGroups: [], existingGroups: [...GROUPS] });
  expect(editor.readPane('Selected')).toEqual(['Camera 2', 'Camera 1']);

  // The second confirmation comes while the first save is pending, and must not start another.
  await editor.confirm();
  await editor.confirm();
  expect(onEditConfirm).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ groupId: 4, groupName: 'Stage', parentId: 3 }),
  );
  await act(async () => saving[0]?.(new Error('The device is busy.')));
  expect(screen.getByRole('alert').textContent).toContain('The device is busy.');
  expect(editor.readPane('Selected')).toEqual(['Camera 2', 'Camera 1']);

  // Only group 3 is left, so the edited group 4 no longer exists. The count of calls stays at one,
  // because this is refused before anything is saved.
  editor.change({ existingGroups: GROUPS.slice(0, 1) });
  await editor.confirm();
  expect(onEditConfirm).toHaveBeenCalledOnce();
  expect(toastStore.getState().newest?.text).toBe('The group has been deleted.');
});

test('searches, marks and removes in the selection, and shows the present names', async () => {
  const sources = new Map([1, 2, 3].map((sourceId) => [`${sourceId}-2`, toThumb(sourceId)]));
  const store = createSourceListStore();
  store.setState({ sources });
  const editor = open({ store, initialCheckedLeafKeys: ['1-2', '2-2', '3-2'] });
  // The later entry replaces that of source 2, and a new map is set instead of changing the old
  // one. Both panes then show Pulpit, although the label of the source is still Camera 2.
  act(() => store.setState({ sources: new Map([...sources, ['2-2', { sourceId: 2, name: 'Pulpit' }]]) }));
  expect(editor.readPane('Selected')).toEqual(['Camera 1', 'Pulpit', 'Camera 3']);
  expect(editor.readPane('Signal Source List')).toEqual(['Card 1 (3)', 'Camera 1', 'Pulpit', 'Camera 3'].map(withIcon));

  const selected = editor.selected();
  const [all, first] = selected.getAllByRole('checkbox');
  fireEvent.click(first ?? expect.unreachable());
  // The search ignores case and the spaces around the text, so only Camera 3 is left in view.
  fireEvent.change(selected.getByRole('textbox'), { target: { value: ' CAMERA 3 ' } });
  fireEvent.click(all ?? expect.unreachable());
  // Camera 1 was marked before the search, yet one mark is counted, not two. The box in the header
  // has marked Camera 3 alone, and the deletion therefore spares Camera 1.
  expect(selected.getByText('1 / 3')).toBeTruthy();
  fireEvent.click(selected.getByRole('button', { name: 'Batch Delete' }));
  fireEvent.change(selected.getByRole('textbox'), { target: { value: '' } });
  expect(editor.readPane('Selected')).toEqual(['Camera 1', 'Pulpit']);
});

/**
 * This can stand below the tests that use it, since their bodies run only after the whole module
 * has been loaded.
 */
const toThumb = (sourceId: number) => ({ sourceId, name: `Camera ${sourceId}` });
/** The text of a place. Groups have an icon before their name. */
const withIcon = (text: string) => (text.startsWith('Card') ? ` ${text}` : text);

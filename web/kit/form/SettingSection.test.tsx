// @vitest-environment happy-dom
import { setTimeout } from 'node:timers/promises';
import { act, cleanup, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { configureKit } from '../config/kitSettings';
import { KitButton } from '../controls/buttonAndCollapse';
import { createSetting } from './createSetting';
import { SettingSection } from './SettingSection';
import type { Section } from './section';
import type { Edit } from './setting';
import { type DraftSection, useDraft } from './useDraft';
import { useSection } from './useSection';

interface Wall {
  on: number;
  width: number;
  style: number;
  color: { R: number; G: number; B: number };
}

/**
 * Style 0 differs from the only choice on offer, 7, so pressing that button is a real change.
 */
const WALL: Wall = { on: 1, width: 10, style: 0, color: { R: 0, G: 0, B: 0 } };

// Takes down what a test has drawn. The queries search the whole document, and a getBy query
// throws when a leftover section gives it a second match.
afterEach(cleanup);

/** Shows a section over one thing, whose receiver refuses what `isRefused` says. */
function show(changes: Partial<Wall> = {}, isRefused = (_value: Wall) => false) {
  const store = createStore(() => ({ ...WALL, ...changes }));
  // Answers as a receiver does: a text refuses the edit, and undefined takes it. Only the first
  // edit is looked at, because there is just one thing.
  const send = vi.fn(async (_receiver: string, [edit]: readonly Edit<Wall, Wall>[]) =>
    edit && isRefused(edit.value) ? 'no' : undefined,
  );
  const end = vi.fn();
  const setting = createSetting<Wall, Wall, string>({
    read: (wall) => wall,
    nameOf: () => 'wall',
    receiverOf: () => 'wall',
    tellRefusal: () => undefined,
    readBack: () => undefined,
    send,
    track: () => ({ key: 'wall', find: store.getState }),
    follow: () => end,
    // The flag true replaces the whole state instead of merging the edit into it. The store then
    // holds a new object, which is why track looks the wall up there each time.
    draw: ([edit]) => edit && store.setState(edit.value, true),
  });
  const section: Section<Wall, Wall> = {
    titleId: 'Border',
    setting,
    switchPath: 'on',
    fields: [
      { kind: 'slider', path: 'width', labelId: 'Width', range: () => ({ min: 0, max: 100 }) },
      { kind: 'buttons', path: 'style', labelId: 'Style', options: () => [{ value: 7, labelId: 'Soft' }] },
      { kind: 'colour', path: 'color', labelId: 'Colour' },
    ],
  };
  const View = () => <SettingSection section={section} things={[useStore(store)]} />;
  return { ...render(<View />), store, section, send, end };
}

/**
 * Enters a value as a user does. The text is handed in by the blur, not by the change event. Focus
 * and blur are bare DOM calls and need act, which fireEvent brings by itself.
 */
function type(field: HTMLElement, value: string): void {
  act(() => field.focus());
  fireEvent.change(field, { target: { value } });
  act(() => field.blur());
}

test('each control changes its own field, and a field that is merely left changes nothing', async () => {
  const { store, send } = show();
  type(screen.getByRole('spinbutton'), '10');
  expect(send).not.toHaveBeenCalled();

  // 150 lies beyond the range of 0 to 100 and is cut to 100. The last request has to match the
  // whole store, so the choice of style must carry the new width with it.
  type(screen.getByRole('spinbutton'), '150');
  fireEvent.click(screen.getByRole('button', { name: 'Soft' }));
  await waitFor(() => expect(send.mock.calls.at(-1)?.[1][0]?.value).toEqual(store.getState()));
  expect(store.getState()).toMatchObject({ on: 1, width: 100, style: 7 });

  // The switch asks for false, which changeField stores as Number(false), so 0 is expected here.
  // The rows then get an obstacle that disables their controls.
  fireEvent.click(screen.getByRole('switch', { name: 'Border' }));
  expect(store.getState().on).toBe(0);
  expect(screen.getByRole('button', { name: 'Soft' })).toHaveProperty('disabled', true);
});

test('what was typed for one thing does not go to the next, though both have the same value', () => {
  const set = vi.fn(async () => true);
  // Both things give this very object, so only their names can tell the controls that another
  // thing is selected.
  const area = { x: 0, width: 0 };
  const section: Section<{ name: string }, typeof area> = {
    titleId: 'Area',
    setting: {
      read: () => area,
      nameOf: ({ name }) => name,
      findObstacle: () => undefined,
      set,
      begin: () => ({ move: () => true, end: set, cancel: () => {} }),
    },
    fields: [
      { kind: 'number', path: 'x', labelId: 'X' },
      { kind: 'slider', path: 'width', labelId: 'Width', range: () => ({ min: 0, max: 500 }) },
    ],
  };
  const { rerender } = render(<SettingSection section={section} things={[{ name: 'first' }]} />);
  for (const name of ['X', 'Width']) {
    const field = screen.getByRole('spinbutton', { name });
    act(() => field.focus());
    fireEvent.change(field, { target: { value: '300' } });
    // The thing changes while the text is not yet handed in. The field is then looked up anew,
    // because another thing gives FieldControl another key and so a new element.
    rerender(<SettingSection section={section} things={[{ name: `after ${name}` }]} />);
    fireEvent.blur(screen.getByRole('spinbutton', { name }));
  }
  expect(set).not.toHaveBeenCalled();
});

test('a list that was opened for one thing takes no choice for the next', () => {
  const set = vi.fn(async () => true);
  const section: Section<{ name: string }, { style: number }> = {
    titleId: 'Border',
    setting: {
      read: () => ({ style: 0 }),
      nameOf: ({ name }) => name,
      findObstacle: () => undefined,
      set,
      begin: () => ({ move: () => true, end: set, cancel: () => {} }),
    },
    fields: [
      {
        kind: 'select',
        path: 'style',
        labelId: 'Style',
        options: () => [
          { value: 0, labelId: 'Hard' },
          { value: 7, labelId: 'Soft' },
        ],
      },
    ],
  };
  const { rerender } = render(<SettingSection section={section} things={[{ name: 'first' }]} />);
  const choose = () => {
    const option = document.querySelector('.ant-select-dropdown [title="Soft"]');
    if (option) fireEvent.click(option);
  };
  fireEvent.mouseDown(screen.getByRole('combobox', { name: 'Style' }));
  rerender(<SettingSection section={section} things={[{ name: 'next' }]} />);
  choose();
  expect(set).not.toHaveBeenCalled();

  // The same steps without a change of thing do reach set. This proves that the silence above is
  // not due to a click that missed.
  fireEvent.mouseDown(screen.getByRole('combobox', { name: 'Style' }));
  choose();
  expect(set).toHaveBeenCalledOnce();
});

test('a list that is open for one thing closes when another one is selected', () => {
  const section: Section<{ name: string }, { mode: number }> = {
    titleId: 'Area',
    setting: {
      read: () => ({ mode: 0 }),
      nameOf: ({ name }) => name,
      findObstacle: () => undefined,
      set: async () => true,
      begin: () => expect.unreachable(),
    },
    fields: [
      {
        kind: 'select',
        path: 'mode',
        labelId: 'Mode',
        options: () => ['Off', 'On'].map((labelId, value) => ({ value, labelId })),
      },
    ],
  };
  const { rerender } = render(<SettingSection section={section} things={[{ name: 'first' }]} />);
  const isOpen = () => screen.getByRole('combobox', { name: 'Mode' }).getAttribute('aria-expanded') === 'true';
  fireEvent.mouseDown(screen.getByRole('combobox', { name: 'Mode' }));
  // A new object with the same name counts as the same thing, so a mere redraw must leave the list
  // open.
  rerender(<SettingSection section={section} things={[{ name: 'first' }]} />);
  expect(isOpen()).toBe(true);
  rerender(<SettingSection section={section} things={[{ name: 'second' }]} />);
  expect(isOpen()).toBe(false);
});

test('a section without rows of its own can be reset while its switch can be used', () => {
  const { section, store } = show();
  const onReset = vi.fn();
  // Without fields, this section is drawn for its header alone, and its reset button looks to that
  // header's obstacle. The Border section that show has drawn stays on the screen beside it.
  const draw = (findSwitchObstacle?: () => string) => (
    <SettingSection
      section={{ ...section, titleId: 'Cut', fields: [], findSwitchObstacle }}
      things={[store.getState()]}
      onReset={onReset}
    />
  );
  const { rerender } = render(draw());
  const press = () => fireEvent.click(screen.getByRole('button', { name: /: Cut$/ }));
  press();
  // The obstacle of the switch disables the button, so the second press must add no call.
  rerender(draw(() => 'locked'));
  press();
  expect(onReset).toHaveBeenCalledTimes(1);
});

test('only the row whose state has changed is drawn again', () => {
  const { section, store } = show();
  const { result, rerender } = renderHook(({ things }) => useSection(section, things).rows, {
    initialProps: { things: [store.getState()] },
  });
  const [width, ...others] = result.current;
  rerender({ things: [{ ...store.getState(), width: 11 }] });
  expect(result.current[0]).not.toBe(width);
  // The states are compared by identity, because FieldRow is a memo and is drawn again as soon as
  // one of its props is another object. Width comes first, as in the fields; style and colour are
  // the others.
  expect(result.current.slice(1).every((row, at) => row.state === others[at]?.state)).toBe(true);
  expect(result.current[0]?.actions).toBe(width?.actions);
});

test('a colour that is picked is one gesture, which ends with the choice', async () => {
  const { store, end } = show();
  fireEvent.click(screen.getByRole('button', { name: /^Colour:/ }));
  fireEvent.click(await screen.findByRole('button', { name: '#1677FF' }));
  // Hexadecimal 16, 77 and FF are 22, 119 and 255.
  await waitFor(() => expect(store.getState().color).toEqual({ R: 22, G: 119, B: 255 }));
  await waitFor(() => expect(end).toHaveBeenCalledOnce());
});

test('Enter in a field presses the Apply button of its own section, once, with what was typed', async () => {
  const applied: number[] = [];
  function Form() {
    const draft = useDraft({ width: 1920 }, 'screen', { apply: async ({ width }) => applied.push(width) > 0 });
    const [table] = useState<DraftSection<{ width: number }>>({
      titleId: 'Size',
      fields: [{ kind: 'number', path: 'width', labelId: 'Width' }],
    });
    return (
      <SettingSection section={draft.toSection(table)} things={draft.things}>
        <KitButton type="primary" disabled={!draft.isChanged} onClick={() => void draft.apply()} />
      </SettingSection>
    );
  }
  render(
    <>
      <Form />
      <Form />
    </>,
  );
  // The matches come in document order. The second form's field gets the focus last, so its 1280
  // is applied, while the 640 typed into the first form must not be.
  const [other, field] = screen.getAllByLabelText('Width') as [HTMLElement, HTMLElement];
  for (const [typedInto, value] of [
    [other, '640'],
    [field, '1280'],
  ] as const) {
    act(() => typedInto.focus());
    fireEvent.change(typedInto, { target: { value } });
  }
  // A key that is held or hit twice is one wish.
  for (const repeat of [false, true, false]) {
    // Each key goes to whatever has the focus by then. applyByEnter drops the second one for its
    // repeat flag. The third is a fresh press, which still must not apply the draft twice.
    fireEvent.keyDown(document.activeElement ?? document.body, { key: 'Enter', repeat });
  }
  // applyByEnter presses the button from a timer, so this waits in real time until a second press
  // would have shown.
  await setTimeout(50);
  expect(applied).toEqual([1280]);
});

test('a refused value leaves the control', async () => {
  // 50 lies within the range, so it is the refusal that brings the 10 back.
  show({}, ({ width }) => width === 50);
  type(screen.getByRole('spinbutton'), '50');
  await waitFor(() => expect(screen.getByRole('spinbutton')).toHaveProperty('value', '10'));
});

test('a disabled row says why', async () => {
  show({ on: 0 });
  fireEvent.mouseEnter(screen.getByText('Style'));
  fireEvent.mouseOver(screen.getByText('Style'));
  expect(await screen.findByText('Turn this on first.')).toBeDefined();
});

test('a folded section stays folded', async () => {
  const choices = new Map<string, unknown>();
  configureKit({
    storedChoices: {
      get: async (name) => choices.get(name),
      set: async (name, value) => void choices.set(name, value),
    },
  });
  const { unmount } = show();
  fireEvent.click(screen.getByText('Border'));
  unmount();
  show();
  // Nothing is awaited in this test, so the choice has to be stored at the click itself, and the
  // second section has to be folded from its first drawing, before the asynchronous get could
  // answer.
  expect([...choices.values()]).toEqual([true]);
  expect(screen.getByText('Border').closest('[aria-expanded]')?.getAttribute('aria-expanded')).toBe('false');
});

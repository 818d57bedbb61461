// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import type { MergedSourceDraft } from '../../inputs/mergedSources/mergedSourceDraft';
import { useMergedSourceDraft } from './useMergedSourceDraft';

const named = (name: string): MergedSourceDraft => ({
  name,
  layoutId: 1,
  cells: [1, 2],
  active: 0,
  size: { width: 1920, height: 1080 },
});

function open(name: string) {
  const { result, rerender } = renderHook(useMergedSourceDraft, { initialProps: named(name) });
  return {
    store: (next: string) => rerender(named(next)),
    work: (step: (editor: ReturnType<typeof useMergedSourceDraft>) => void) => act(() => step(result.current)),
    read: () => [result.current.draft?.name, result.current.isChanged],
  };
}

test('unsaved changes outlast those of another console, and nothing else does', () => {
  const { store, work, read } = open('Stage');
  work(({ change }) => change({ ...named('Stage'), active: 1 }));
  store('Hall');
  expect(read()).toEqual(['Hall', false]);

  work(({ change }) => change(named('Foyer')));
  store('Arena');
  expect(read()).toEqual(['Foyer', true]);
  work(({ discard }) => discard());
  expect(read()).toEqual(['Arena', false]);
});

test('what was saved shows until it is reported, as the device has stored it', () => {
  const { store, work, read } = open('Stage');
  work(({ change }) => change(named('Foyer ')));
  work(({ endWork }) => endWork());
  expect(read()).toEqual(['Foyer ', true]);
  store('Foyer');
  expect(read()).toEqual(['Foyer', false]);
});

test('a field that hands in its text again while that is being saved does not make it unsaved', () => {
  const { store, work, read } = open('Stage');
  work(({ change }) => change(named('Foyer')));
  work(({ change, endWork }) => {
    change(named('Foyer'));
    endWork();
  });
  store('Foyer 2');
  expect(read()).toEqual(['Foyer 2', false]);
});

test('a new name leaves the inputs that another console has chosen since, and new inputs leave its name', () => {
  const { result, rerender } = renderHook(useMergedSourceDraft, { initialProps: named('Stage') });
  const withCells = (name: string, ...cells: number[]) => ({ ...named(name), cells });
  act(() => result.current.change(named('Foyer')));
  rerender(withCells('Stage', 3, 4));
  expect(result.current.draft).toEqual(withCells('Foyer', 3, 4));
  act(() => result.current.endWork());
  rerender(withCells('Foyer', 3, 4));
  rerender(withCells('Foyer', 5, 6));
  expect(result.current).toMatchObject({ draft: { cells: [5, 6] }, isChanged: false });

  act(() => result.current.change(withCells('Foyer', 7, 6)));
  rerender(withCells('Hall', 5, 6));
  expect(result.current.draft).toEqual(withCells('Hall', 7, 6));
});

// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { createDraft, type LeftDrafts, type Review, useDraft } from './useDraft';

interface Size {
  width: number;
  height: number;
}

const STORED: Size = { width: 1920, height: 1080 };

test('a late review is dropped, and an Apply waits for the newest', async () => {
  const answers: ((review: Review<Size>) => void)[] = [];
  const apply = vi.fn(async () => true);
  const {
    store,
    setting,
    apply: press,
  } = createDraft(STORED, 'screen', {
    review: () => new Promise<Review<Size>>((resolve) => answers.push(resolve)),
    apply,
  });
  void setting.set([], (old) => ({ ...old, width: 5000 }));
  void setting.set([], (old) => ({ ...old, width: 4000 }));
  const pressed = [press(), press()];
  answers[1]?.({ value: { width: 3840, height: 1080 }, ranges: { width: { max: 3840 } } });
  expect(await Promise.all(pressed)).toEqual([true, false]);
  answers[0]?.({ error: 'too-wide' });
  await Promise.resolve();
  expect(apply.mock.calls).toEqual([[{ width: 3840, height: 1080 }]]);
  expect(store.getState()).toMatchObject({ error: undefined, ranges: { width: { max: 3840 } }, isApplying: false });
});

test('a refusal keeps the draft, and an error of the review keeps it from being applied', async () => {
  const apply = vi.fn(async () => false);
  const {
    store,
    setting,
    apply: press,
  } = createDraft(STORED, 'screen', {
    review: ({ height }) => (height > 2000 ? { error: 'too-high' } : undefined),
    apply,
  });
  await setting.set([], (old) => ({ ...old, height: 1200 }));
  expect(await press()).toBe(false);
  expect(store.getState().value.height).toBe(1200);
  await setting.set([], (old) => ({ ...old, height: 2400 }));
  expect(await press()).toBe(false);
  expect(apply).toHaveBeenCalledTimes(1);
});

test('an entry that cannot be taken keeps the rest from being applied without it', async () => {
  const apply = vi.fn(async () => true);
  const { setting, apply: press } = createDraft(STORED, 'screen', { apply });
  await setting.set([], (old) => ({ ...old, height: 720 }));
  setting.flag?.('width', true);
  expect(await press()).toBe(false);
  setting.flag?.('width', false);
  expect(await press()).toBe(true);
  expect(apply.mock.calls).toEqual([[{ width: 1920, height: 720 }]]);
});

test('what was edited stays beside what another console stores, and does not reach another thing', async () => {
  const { result, rerender } = renderHook(({ stored, name }) => useDraft(stored, name, { apply: async () => true }), {
    initialProps: { stored: STORED, name: 'first' },
  });
  await act(async () => void result.current.setting.set([], (old) => ({ ...old, width: 1280 })));
  rerender({ stored: { width: 1920, height: 2160 }, name: 'first' });
  expect(result.current.value).toEqual({ width: 1280, height: 2160 });
  rerender({ stored: STORED, name: 'second' });
  expect(result.current.value).toEqual(STORED);
});

test('what was edited for one thing is there again after another one was shown, or none', async () => {
  const left: LeftDrafts<Size> = new Map();
  const open = (name: string) =>
    renderHook((props) => useDraft(STORED, props.name, { left, apply: async () => true }), { initialProps: { name } });
  const { result, rerender, unmount } = open('first');
  await act(async () => void result.current.setting.set([], (old) => ({ ...old, width: 1280 })));
  rerender({ name: 'second' });
  expect(result.current.value).toEqual(STORED);
  rerender({ name: 'first' });
  expect(result.current.value.width).toBe(1280);
  unmount();
  const again = open('first');
  expect(again.result.current).toMatchObject({ value: { width: 1280 }, isChanged: true });
  await act(async () => void (await again.result.current.apply()));
  again.unmount();
  expect(open('first').result.current.value).toEqual(STORED);
});

test('a value that comes while a draft is applied begins the next draft, and replaces what was accepted', async () => {
  let answer = (_isDone: boolean) => {};
  const apply = vi.fn(() => new Promise<boolean>((resolve) => (answer = resolve)));
  const { result, rerender } = renderHook(({ stored }) => useDraft(stored, 'screen', { apply }), {
    initialProps: { stored: STORED },
  });
  await act(async () => void result.current.setting.set([], (old) => ({ ...old, width: 1283 })));
  await act(async () => void result.current.apply());
  // The screen can only be as wide as a multiple of 8.
  rerender({ stored: { width: 1280, height: 1080 } });
  await act(async () => void result.current.apply());
  expect(apply).toHaveBeenCalledTimes(1);
  await act(async () => answer(true));
  expect(result.current).toMatchObject({ value: { width: 1280, height: 1080 }, isChanged: false, isApplying: false });
});

test('a draft that waits for its review reaches its own thing, whatever is shown by then', async () => {
  const applied: string[] = [];
  const answers: (() => void)[] = [];
  const { result, rerender } = renderHook(
    ({ name }) =>
      useDraft(STORED, name, {
        review: () => new Promise((resolve) => answers.push(() => resolve(undefined))),
        apply: async ({ width }) => applied.push(`${name} ${width}`) > 0,
      }),
    { initialProps: { name: 'first' } },
  );
  await act(async () => {
    void result.current.setting.set([], (old) => ({ ...old, width: 1280 }));
    void result.current.apply();
  });
  rerender({ name: 'second' });
  await act(async () => {
    for (const answer of answers) answer();
  });
  expect(applied).toEqual(['first 1280']);
});

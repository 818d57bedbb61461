// The checks of the played shows are held to faults that the console no longer has, so that they go on finding them.
import { expect, test, vi } from 'vitest';
import { A } from '../../../tests/support/showBench';
import { bringsNothingBack } from '../../../tests/support/virtual/checks/bringsNothingBack';
import type { Stage } from '../../../tests/support/virtual/Stage';

vi.mock('../foundation/logging/logger');

const toPicture = (coefficient: number, saturation: number) => ({
  contrast: { R: 50, G: 50, B: 50, coefficient },
  saturation,
});

test.each([
  { chosenAgain: false, found: ['a change brings an old value of the same layer back'] },
  { chosenAgain: true, found: [] },
])('an old contrast beside a new saturation is found, chosen again: $chosenAgain', ({ chosenAgain, found }) => {
  vi.useFakeTimers();
  const faults: string[] = [];
  const stage: Partial<Stage> = { report: (fault) => void faults.push(fault), losesReports: () => false };
  const check = bringsNothingBack(stage as Stage);
  const toState = (imageQuality: object) =>
    ({ devices: { [A]: { layerList: [{ layerId: 1, imageQuality }] } } }) as never;
  function change(before: object, after: object, isFromOther: boolean): void {
    if (!isFromOther) check.onArrival?.('PUT layers/image-quality', after, performance.now());
    const cause = { request: 'PUT layers/image-quality', isFromOther, sentAtMs: performance.now() };
    check.onChange?.({ ...cause, before: toState(before), after: toState(after) });
    vi.advanceTimersByTime(1000);
  }
  function choose(field: string, value: number): void {
    check.onStep?.({ by: 'own', name: 'slideLayer', lot: 0, waitMs: 0 });
    check.onWish?.('set', { section: 'effect-adjust-color-title', field, things: [`${A} 1`], value });
  }

  choose('contrast.coefficient', 10);
  change(toPicture(5, 1), toPicture(10, 1), false);
  change(toPicture(10, 1), toPicture(40, 1), true);
  if (chosenAgain) choose('contrast.coefficient', 10);
  choose('saturation', 2);
  change(toPicture(40, 1), toPicture(10, 2), false);
  vi.useRealTimers();
  expect(faults).toEqual(found);
});

// The checks of the played shows are held to faults that the console no longer has, so that they go on finding them.
import { expect, test, vi } from 'vitest';
import { A } from '../../../tests/support/showBench';
import { bringsNothingBack } from '../../../tests/support/virtual/checks/bringsNothingBack';
import type { Stage } from '../../../tests/support/virtual/Stage';

vi.mock('../foundation/logging/logger');

const THIN = { width: 10, lightness: 1 };
const THICK = { width: 40, lightness: 1 };

test.each([
  { chosenAgain: false, found: ['a change brings an old value of the same layer back'] },
  { chosenAgain: true, found: [] },
])('an old width beside a new lightness is found, chosen again: $chosenAgain', ({ chosenAgain, found }) => {
  vi.useFakeTimers();
  const faults: string[] = [];
  const stage: Partial<Stage> = { report: (fault) => void faults.push(fault), losesReports: () => false };
  const check = bringsNothingBack(stage as Stage);
  const toState = (border: object) => ({ devices: { [A]: { layerList: [{ layerId: 1, border }] } } }) as never;
  function change(before: object, after: object, isFromOther: boolean): void {
    if (!isFromOther) check.onArrival?.('PUT layers/border', after, performance.now());
    const cause = { request: 'PUT layers/border', isFromOther, sentAtMs: performance.now() };
    check.onChange?.({ ...cause, before: toState(before), after: toState(after) });
    vi.advanceTimersByTime(1000);
  }
  function choose(field: string, value: number): void {
    check.onStep?.({ by: 'own', name: 'slideLayer', lot: 0, waitMs: 0 });
    check.onWish?.('set', { section: 'layer-attr-border', field, things: [`${A} 1`], value });
  }

  choose('width', 10);
  change({ width: 5, lightness: 1 }, THIN, false);
  change(THIN, THICK, true);
  if (chosenAgain) choose('width', 10);
  choose('lightness', 2);
  change(THICK, { width: 10, lightness: 2 }, false);
  vi.useRealTimers();
  expect(faults).toEqual(found);
});

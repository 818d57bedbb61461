/*
 * Checks the warning on leaving the screen page, with one layout refused and another still under
 * way.
 */
import { expect, test, vi } from 'vitest';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { LEFT_WING, MAIN } from '../../../../tests/support/showBench';
import { runScreenMosaicTask } from '../mosaic/runScreenMosaicTask';
import { beginPageVisit } from './beginPageVisit';

vi.mock('../../foundation/logging/logger');

const layOut = (guid: string) =>
  runScreenMosaicTask({
    guid,
    outputList: findScreen(guid)?.mosaic.outputs.map((one) => ({ ...one, pos: { ...one.pos, y: 10 } })) ?? [],
  });

test('leaving the page tells of refused and of unanswered layouts, once', async () => {
  const { service, toasts } = await startLiveScreens();
  const leave = beginPageVisit();
  service.faults.add({ kind: 'refusal', code: 8257, endpoint: 'PUT vexhub/screen/mosaic', times: 1 });
  await layOut(MAIN);
  // Not awaited, so that its draft is still in the store when the visit ends.
  const underWay = layOut(LEFT_WING);
  leave();
  expect(toasts.at(-1)).toBe(
    'The last layout change of Main was not applied. Layout changes of Left wing are still being sent.',
  );

  await underWay;
  toasts.length = 0;
  // A new visit empties the list of failed layouts, and the finished one has left no draft, so
  // nothing remains to tell.
  beginPageVisit()();
  expect(toasts).toEqual([]);
});

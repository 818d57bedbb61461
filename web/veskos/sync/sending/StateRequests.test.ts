import { expect, onTestFinished, test, vi } from 'vitest';
import { StateRequests, TAP_MS } from './StateRequests';

test('a desk may show whatever it has not answered for, and a key may have gone down before the last answer', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const requests = new StateRequests({ forget() {}, sendNewest() {} });
  const answers: (() => void)[] = [];
  const send = (layersNumber: number) =>
    void requests.send(
      { layersNumber, isSaving: false },
      () => new Promise((resolve) => answers.push(() => resolve(true))),
    );
  const answer = async (index: number) => {
    answers[index]?.();
    await vi.advanceTimersByTimeAsync(0);
  };
  const listShown = (isHeld: boolean) =>
    [...new Set(requests.listShown(isHeld).map(({ layersNumber }) => layersNumber))].sort();

  send(1);
  await answer(0);
  send(2);
  send(3);
  expect(listShown(false)).toEqual([1, 2, 3]);
  await answer(2);
  await vi.advanceTimersByTimeAsync(TAP_MS);
  expect([listShown(false), listShown(true)]).toEqual([
    [2, 3],
    [1, 2, 3],
  ]);
  // The service has carried out the older request last.
  await answer(1);
  await vi.advanceTimersByTimeAsync(TAP_MS);
  expect(listShown(false)).toEqual([2, 3]);
});

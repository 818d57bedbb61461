import { expect, onTestFinished, test, vi } from 'vitest';
import { StateRequests, TAP_MS } from './StateRequests';

function startRequests() {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const requests = new StateRequests({ forget() {}, sendNewest() {} });
  const answers: ((isDelivered: boolean) => void)[] = [];
  const send = (layersNumber: number) =>
    void requests.send(
      { layersNumber, othersHoldAtMs: 0, isSaving: false, presets: [], screens: [] },
      () => new Promise((resolve) => answers.push(resolve)),
    );
  const answer = async (index: number, isDelivered = true) => {
    answers[index]?.(isDelivered);
    await vi.advanceTimersByTimeAsync(0);
  };
  const listShown = (isHeld = false) =>
    [...new Set(requests.listShown(isHeld).map(({ layersNumber }) => layersNumber))].sort((a, b) => a - b);
  return { send, answer, listShown };
}

test('a desk may show whatever it has not answered for, and a key may have gone down before the last answer', async () => {
  const { send, answer, listShown } = startRequests();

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

test('a desk may show a state whose answer was lost until it has answered for another one', async () => {
  const { send, answer, listShown } = startRequests();
  send(1);
  await answer(0);
  send(2);
  await answer(1, false);
  send(3);
  expect(listShown()).toEqual([1, 2, 3]);
  await answer(2);
  await vi.advanceTimersByTimeAsync(TAP_MS);
  expect(listShown()).toEqual([3]);

  // Nothing reaches the desk for hours. What it certainly had stays among the possible states.
  for (let number = 4; number < 100; number++) {
    send(number);
    await answer(number - 1, false);
  }
  const shown = listShown();
  expect([shown[0], shown.at(-1), shown.length < 30]).toEqual([3, 99, true]);
});

// @vitest-environment happy-dom
import { cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { configureKit } from '../../../kit/config/kitSettings';
import { PAGE_MESSAGES_EN_US } from '../../messages/dictionaries';
import { toSignalRecord } from '../model/signalRecords';
import { SignalThumb } from './SignalThumb';

beforeEach(() => configureKit({ messages: PAGE_MESSAGES_EN_US }));
afterEach(cleanup);

test.each<[what: string, by: number, button: number, sourceDisabled: boolean, isDragged: boolean]>([
  ['by four pixels', 4, 0, false, false],
  ['by more', 4.1, 0, false, true],
  ['with another button', 90, 2, false, false],
  ['while its source is disabled', 90, 0, true, false],
])('a card that is pulled %s looks dragged: %s', (_, by, button, sourceDisabled, isDragged) => {
  const { container } = render(<SignalThumb signal={toSignalRecord({ sourceId: 1, sourceDisabled })} />);
  const card = container.querySelector('.signal-thumb') ?? expect.unreachable();
  const isMarked = () => card.classList.contains('signal-thumb-drag-active');
  fireEvent.pointerDown(card, { button, pointerId: 1, clientX: 0 });
  // The press lands on the card, but the move and the release are sent to the window, where no
  // handler of the card sees them.
  fireEvent.pointerMove(window, { pointerId: 1, clientX: by });
  expect(isMarked()).toBe(isDragged);
  fireEvent.pointerUp(window, { pointerId: 1, clientX: by });
  expect(isMarked()).toBe(false);
});

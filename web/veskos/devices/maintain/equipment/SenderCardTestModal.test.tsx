/*
 * Checks that answers asked for when the window opens, but arriving late, do not replace those
 * read after a test has started, by holding back one early network reading until the newer result
 * is on screen.
 */
import '../../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { holdReplies } from '../../../../../tests/support/holdReplies';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { A } from '../../../../../tests/support/showBench';
import { SenderCardTestModal } from './SenderCardTestModal';

afterEach(cleanup);

test('what a card test has found does not give way to a slow answer from before its start', async () => {
  let old = { held: 0, open: () => {} };
  await startLiveConsole({
    prepare({ service }) {
      old = holdReplies(service, 'GET node/toolingtest/net/data', 1);
    },
  });
  render(<SenderCardTestModal sn={A} visible onCancel={() => {}} />);
  await expect.poll(() => old.held).toBe(1);
  fireEvent.click(document.querySelector('[data-command=start]') ?? expect.unreachable());
  const readAnswers = () => document.querySelector('.answers')?.textContent;
  await expect.poll(readAnswers).toContain('enable1');
  old.open();
  // Gives the old answer time to arrive and be drawn, or the check below could pass too early.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(readAnswers()).toContain('enable1');
});

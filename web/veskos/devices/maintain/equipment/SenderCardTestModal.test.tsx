import '../../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { A } from '../../../../../tests/support/showBench';
import { SenderCardTestModal } from './SenderCardTestModal';

afterEach(cleanup);

test('what a card test has found does not give way to a slow answer from before its start', async () => {
  let tellOld: (() => void) | undefined;
  await startLiveConsole({
    prepare({ service }) {
      const answer = service.answer.bind(service);
      vi.spyOn(service, 'answer').mockImplementation(async (command) => {
        const reply = await answer(command);
        if (command.name === 'GET node/toolingtest/net/data' && !tellOld)
          await new Promise<void>((resolve) => {
            tellOld = resolve;
          });
        return reply;
      });
    },
  });
  render(<SenderCardTestModal sn={A} visible onCancel={() => {}} />);
  await expect.poll(() => tellOld).toBeDefined();
  fireEvent.click(document.querySelector('[data-command=start]') ?? expect.unreachable());
  const readAnswers = () => document.querySelector('.answers')?.textContent;
  await expect.poll(readAnswers).toContain('enable1');
  tellOld?.();
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(readAnswers()).toContain('enable1');
});

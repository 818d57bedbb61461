// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { toast } from '../../../kit/toast/toast';
import { EdidTimingStandard, InterlaceMode, TimingSelect } from '../../foundation/enums/timing';
import type { Timing } from '../../foundation/types/timing';
import { reviewTiming, type TimingReview } from './reviewTiming';
import { TimingForm } from './TimingForm';

vi.mock('./reviewTiming');

afterEach(cleanup);

const STORED = {
  select: TimingSelect.custom,
  timing: {} as Timing,
  thumbTiming: {
    ...{ width: 1920, height: 1080, frame: 60 },
    ...{ interlaced: InterlaceMode.LineByLine, standardType: EdidTimingStandard.NoStandard },
  },
};

test('a timing that had to be changed since Apply was pressed waits until the operator has seen it', async () => {
  const answers: ((rateLimit: number) => void)[] = [];
  vi.mocked(reviewTiming).mockImplementation(
    ({ now }) =>
      new Promise<TimingReview>((resolve) =>
        answers.push((rateLimit) => {
          const frame = Math.min(now.thumbTiming.frame, rateLimit);
          const choice = { ...now, thumbTiming: { ...now.thumbTiming, frame } };
          resolve({ choice, rates: [frame], notes: [], ranges: {} });
        }),
      ),
  );
  const warn = vi.spyOn(toast, 'warning');
  const apply = vi.fn(async (_choice: object) => true);
  render(<TimingForm name="output" stored={STORED} interfaces={[]} apply={apply} />);
  const answer = (rateLimit: number) => act(async () => answers.at(-1)?.(rateLimit));
  const press = () => fireEvent.click(screen.getAllByRole('button').at(-1) ?? expect.unreachable());
  await answer(60);

  const height = screen.getByLabelText('input-edid-height');
  fireEvent.change(height, { target: { value: '4320' } });
  fireEvent.blur(height);
  press();
  await answer(30);
  expect([apply.mock.calls.length, warn.mock.calls.length]).toEqual([0, 1]);

  press();
  await answer(30);
  expect(apply.mock.calls).toMatchObject([[{ thumbTiming: { height: 4320, frame: 30 } }]]);
});

// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { SliderWithInput, SliderWithTitle, type SliderWithTitleProps } from '.';

/**
 * Both callbacks push into one array, so a test can check their order against each other. They
 * come after the spread props and replace any handlers given there.
 */
function show(props: SliderWithTitleProps): string[] {
  const reports: string[] = [];
  render(
    <SliderWithTitle
      {...props}
      onChange={(value) => reports.push(`change ${value}`)}
      onAfterChange={(value) => reports.push(`after ${value}`)}
    />,
  );
  return reports;
}

const field = () => screen.getByRole<HTMLInputElement>('spinbutton');
const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms));
/**
 * A missing button throws here, so the disabled test cannot pass merely because nothing was
 * clicked.
 */
const clickReset = () => fireEvent.click(document.querySelector('[class*=reset-img]') ?? expect.unreachable());

function commit(value: string) {
  act(() => field().focus());
  fireEvent.change(field(), { target: { value } });
  act(() => field().blur());
}

beforeEach(() => void vi.useFakeTimers());
// Unmounting comes first, while the fake clock still runs, because it can flush a pending report.
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

// Each pause of 199 ms is just short of the 200 ms wait, so the next commit restarts it. The final
// 1 ms completes the wait for 3 alone.
it('reports each commit of the number at once, and the last one again when they have ended', () => {
  const reports = show({ value: 150 });
  expect(field().value).toBe('100');
  for (const value of ['1', '2', '3']) {
    commit(value);
    wait(199);
  }
  expect(reports).toEqual(['change 1', 'change 2', 'change 3']);
  wait(1);
  expect(reports.slice(3)).toEqual(['after 3']);
});

// Unmounting comes before the 200 ms are over, so the pending report has to be sent by the unmount
// itself.
it('loses no commit when its panel closes', () => {
  const reports = show({ value: 5 });
  commit('7');
  cleanup();
  expect(reports).toEqual(['change 7', 'after 7']);
});

// The click flushes "after 7" before the reset reports 50. The long wait shows that no late report
// follows.
it('gives a reset the last word over a number that was just committed', () => {
  const reports = show({ value: 5, showReset: true, defaultValue: 50 });
  commit('7');
  clickReset();
  wait(1000);
  expect(reports).toEqual(['change 7', 'after 7', 'change 50']);
});

it('does not reset while disabled', () => {
  const reports = show({ value: 5, showReset: true, disabled: true });
  clickReset();
  expect(reports).toEqual([]);
});

// The first rendering leaves 30 as the slider's own value, which must be dropped once the values
// differ.
it('shows no number, and a mere visit sets none, once the values differ whose smallest was shown before', () => {
  const onChange = vi.fn();
  const { rerender } = render(<SliderWithTitle value={30} onChange={onChange} />);
  rerender(<SliderWithTitle value={30} isMixStyle onChange={onChange} />);
  expect(field().value).toBe('Mixed');
  act(() => field().focus());
  act(() => field().blur());
  expect(onChange).not.toHaveBeenCalled();
});

// Limiting 120 on blur would report 100, a change that nobody made.
it('leaves a value beyond its limits alone when its number is only visited', () => {
  const onChange = vi.fn();
  render(<SliderWithInput value={120} max={100} onChange={onChange} />);
  act(() => field().focus());
  act(() => field().blur());
  expect(onChange).not.toHaveBeenCalled();
});

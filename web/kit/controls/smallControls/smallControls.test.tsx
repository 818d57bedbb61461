// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { CustomSwitch, ProgressPanel, SelectWithSuffix } from './index';
import { classifySwipe } from './swipeGesture';

// `screen` searches the whole document, so a switch left from the test before would make
// `getByRole` find two and throw.
afterEach(cleanup);

const isOn = () => screen.getByRole('switch').getAttribute('aria-checked') === 'true';

// The click reports 0, the other value, but the switch stays on until its owner passes `checked`
// as 0. While `mixed` is set it shows on, even over that 0.
test('a controlled switch reports its own values and waits for its owner', () => {
  const onChange = vi.fn();
  const props = { checkedValue: 1, uncheckedValue: 0, onChange };
  const { rerender } = render(<CustomSwitch {...props} checked={1} />);
  fireEvent.click(screen.getByRole('switch'));
  expect([onChange.mock.lastCall?.[0], isOn()]).toEqual([0, true]);
  rerender(<CustomSwitch {...props} checked={0} />);
  expect(isOn()).toBe(false);
  rerender(<CustomSwitch {...props} checked={0} mixed />);
  expect(isOn()).toBe(true);
});

// The last render gives neither `checked` nor `mixed`, so the switch must have kept the on state
// from the mixed render.
test('an uncontrolled switch stays on after it was mixed', () => {
  const { rerender } = render(<CustomSwitch />);
  rerender(<CustomSwitch mixed />);
  rerender(<CustomSwitch />);
  expect(isOn()).toBe(true);
});

test('a select shows what its owner accepts, and "Mixed" again for the next mixed selection', () => {
  const options = [{ value: 'Fade' }, { value: 'Wipe' }];
  // `open` draws the list from the start, so that "Wipe" can be clicked by its title.
  const { container, rerender } = render(<SelectWithSuffix open options={options} value="Fade" mixed />);
  const readShown = () => container.querySelector('.ant-select-content')?.textContent;
  expect(readShown()).toBe('Mixed');
  fireEvent.click(screen.getByTitle('Wipe'));
  // The click ends "Mixed", but the owner still gives "Fade", and a given value counts more than
  // the choice.
  expect(readShown()).toBe('Fade');
  // A render without `mixed` has to come between, or the earlier choice would still count as the
  // answer to the next mixed selection.
  rerender(<SelectWithSuffix options={options} />);
  expect(readShown()).toBe('');
  rerender(<SelectWithSuffix options={options} mixed />);
  expect(readShown()).toBe('Mixed');
});

test.each([
  ['a mode without a name', ['Off', 'HDCP 1.4'], '--'],
  ['a rate that is not offered', ['50', '60 Hz'], '7'],
])('a select shows %s in words that mean something', (_what, labels, shown) => {
  // The values are the places in the list, 0 and 1, so the 7 below matches no option.
  const options = labels.map((label, value) => ({ value, label }));
  const { container } = render(<SelectWithSuffix options={options} value={7} />);
  expect(container.querySelector('.ant-select-content')?.textContent).toBe(shown);
});

test.each([
  [0, 'horizontal'],
  [10, 'horizontal'],
  [20, 'vertical'],
  [-20, 'vertical'],
  [160, 'vertical'],
  [170, 'horizontal'],
  [-170, 'horizontal'],
  [-160, 'vertical'],
])('a swipe at %i degrees is %s', (degrees, direction) => {
  // The tolerance is 15 degrees, so 170 is horizontal because it is past 165, and -170 because it
  // is below -165. 160 and -160 fall short.
  const angle = (degrees * Math.PI) / 180;
  expect(classifySwipe(Math.cos(angle), Math.sin(angle), 15)).toBe(direction);
});

// With a tolerance of 45, (-1, 1) lies at 135 degrees and its bound is included. (-1, -1) lies at
// -135, where the comparison is strict.
test('the bounds of a horizontal swipe count, except the one towards the upper left', () => {
  expect([
    classifySwipe(1, 1, 45),
    classifySwipe(1, -1, 45),
    classifySwipe(-1, 1, 45),
    classifySwipe(-1, -1, 45),
  ]).toEqual(['horizontal', 'horizontal', 'horizontal', 'vertical']);
});

// 99.9 is cut and not rounded up, a value above 100 is held at 100, and NaN reads as zero.
test.each([
  [99.9, '99 %'],
  [140, '100 %'],
  [Number.NaN, '0 %'],
])('a progress of %d reads %s', (percent, text) => {
  expect(render(<ProgressPanel percent={percent} />).container.textContent).toBe(text);
});

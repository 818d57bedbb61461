// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { KitComponentConfigContext } from '../../config/componentConfig';
import { KitIcon } from '../iconFont';
import { KitButton, type KitButtonProps, KitCollapse } from './index';

// `screen` searches the whole document, so a button left over from an earlier test would make
// `getByRole` find two.
afterEach(cleanup);

const PENCIL = <KitIcon type="icon-bianji" />;

// Each case pairs props with a selector that must match. The last two show the size: without one
// the button takes `small` from the region, while its own `large` wins.
test.each<[KitButtonProps, string]>([
  [{ iconType: 'addLine' }, '[data-icon="icon-add-line"]'],
  [{ iconType: 'addLine', icon: PENCIL }, '[data-icon="icon-bianji"]'],
  [{ loading: true, icon: PENCIL }, '[data-icon="icon-loader-4-line"]'],
  [{}, '.ant-btn-sm'],
  [{ size: 'large' }, '.ant-btn-lg'],
])('button %# in a small region shows what its properties ask for', (props, selector) => {
  const { container } = render(
    <KitComponentConfigContext value={{ size: 'small' }}>
      <KitButton {...props} />
    </KitComponentConfigContext>,
  );
  expect(container.querySelector(selector)).not.toBeNull();
});

test('a button breathes until it is clicked, and again only when it is asked anew', () => {
  const onClick = vi.fn();
  const isBreathing = () => screen.getByRole('button').classList.contains('breathing-button-active');
  const { rerender } = render(<KitButton breathe onClick={onClick} />);
  expect(isBreathing()).toBe(true);
  fireEvent.click(screen.getByRole('button'));
  // `breathe` is still set here, so the click must be remembered across renders. The new render
  // has no handler, but the mock keeps its one call.
  rerender(<KitButton breathe />);
  expect([isBreathing(), onClick.mock.calls.length]).toEqual([false, 1]);
  // A render without `breathe` clears the remembered click, which lets the next request breathe
  // again.
  rerender(<KitButton />);
  rerender(<KitButton breathe />);
  expect(isBreathing()).toBe(true);
});

test('a disabled panel stays closed unless it says how it opens; panels without a key go by position', () => {
  const onChange = vi.fn();
  const { container } = render(
    <KitCollapse onChange={onChange} expandIconPosition="right" data-tester-id="outer">
      <KitCollapse.Panel key="crop" header="Crop" />
      <KitCollapse.Panel header="Mask" disabled />
      <KitCollapse.Panel header="Keying" disabled collapsible="header" />
    </KitCollapse>,
  );
  for (const header of ['Crop', 'Mask', 'Keying']) fireEvent.click(screen.getByText(header));
  // Crop reports its own key. Mask reports nothing. Keying is the third child, at position 2, so
  // its key is '2', and it joins 'crop' because several panels may be open at once.
  expect(onChange.mock.calls).toEqual([[['crop']], [['crop', '2']]]);
  // `right` must arrive as `end`. The class looked for is the one antd derives from the placement,
  // not the `-icon-position-` class that `KitCollapse` adds.
  expect(container.querySelector('[data-tester-id="outer"] > .ant-collapse-icon-placement-end')).not.toBeNull();
});

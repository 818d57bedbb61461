// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { PanelRadioTabs } from '../PanelRadioTabs';
import { InstructionDescriptionPanel, InstructionPopover } from './InstructionPopover';

const feature = { title: 'Feature', content: 'Joins two inputs' };

test('only the given parts are described, and an element serves as the picture', () => {
  const { container, rerender } = render(<InstructionDescriptionPanel feature={feature} />);
  // Sections without a value render nothing, so only `feature` is counted. The undefined image is
  // no picture object and is rendered as it stands, which draws no `img`.
  expect([container.querySelectorAll('section').length, container.querySelector('img')]).toEqual([1, null]);
  rerender(<InstructionDescriptionPanel image={{ src: 'a.png' }} />);
  // The picture has no `alt` of its own, so the empty one set before the spread remains.
  expect(container.querySelector('img')?.getAttribute('alt')).toBe('');
  // An element is an object too, but `isValidElement` keeps it from being spread into an `img`.
  rerender(<InstructionDescriptionPanel image={<b>drawn</b>} />);
  expect(container.querySelector('b')?.textContent).toBe('drawn');
});

test('a click on the help opens the description and does not reach the section around it', () => {
  const fold = vi.fn();
  render(
    // biome-ignore lint/a11y/noStaticElementInteractions: stands for the head of a section
    // biome-ignore lint/a11y/useKeyWithClickEvents: as above
    <div onClick={fold}>
      <InstructionPopover tooltipTitle="About mosaics" feature={feature} />
    </div>,
  );
  const icon = screen.getByRole('button', { name: 'About mosaics' });
  // The pointer has to come before the click, because the click sets the tooltip's state back to
  // closed.
  fireEvent.mouseEnter(icon);
  expect(screen.getByRole('tooltip').textContent).toBe('About mosaics');
  fireEvent.click(icon);
  expect(screen.getByText('Joins two inputs')).toBeDefined();
  // The button stops the event from bubbling, while the popover still opens, as its trigger acts
  // on the button itself.
  expect(fold).not.toHaveBeenCalled();
});

test('the owner moves the highlight of the tabs', () => {
  const onClick = vi.fn();
  const tabs = (props: { clickedIndex?: number; defaultIndex?: number }) => (
    <PanelRadioTabs tabArray={['vpu-title', 'main', 'device-detail']} onClick={onClick} {...props} />
  );
  const { rerender } = render(tabs({ defaultIndex: 1 }));
  const selected = () => screen.getAllByRole('tab').findIndex((tab) => tab.getAttribute('aria-selected') === 'true');
  fireEvent.click(screen.getAllByRole('tab')[2] as HTMLElement);
  // One call with the index 2 alone, yet the highlight is still at 1: a click only reports.
  expect([onClick.mock.calls, selected()]).toEqual([[[2]], 1]);
  rerender(tabs({ clickedIndex: 2 }));
  expect(selected()).toBe(2);
  // With neither index given, the highlight falls to the first tab.
  rerender(tabs({}));
  expect(selected()).toBe(0);
});

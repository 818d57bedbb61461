// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { configureKit } from '../../../kit/config/kitSettings';
import { PAGE_MESSAGES_EN_US } from '../../messages/dictionaries';
import { SignalState, SourceViewMode } from '../../model/enums';
import { toSignalRecord } from '../model/signalRecords';
import { SignalNode, type SignalNodeProps } from './SignalNode';

// The buttons are looked up by their English label, so the messages must be set before each
// rendering.
beforeEach(() => configureKit({ messages: PAGE_MESSAGES_EN_US }));
afterEach(cleanup);

/**
 * The two records share a name and differ in `sourceId`, so a selection made by name would mark
 * both.
 */
const toSignal = (sourceId: number) => toSignalRecord({ sourceId, name: 'Camera', state: SignalState.haveSignal });
const SIGNALS = [toSignal(1), toSignal(2)];

/** Shows two sources of the same name. */
function showNodes(props: Partial<SignalNodeProps> = {}) {
  // The list holds the selected key as an owner would, so a click on one node redraws both. The
  // given props are spread last and can replace the ones set here.
  function List() {
    const [selected, setSelected] = useState('');
    return SIGNALS.map((signal) => (
      <SignalNode
        key={signal.interfaceId}
        signal={signal}
        groupId={5}
        type={SourceViewMode.list}
        menuItems={[{ key: 'network', label: `Network ${signal.interfaceId}` }]}
        selectedSignalKey={selected}
        setSelectedSignalKey={setSelected}
        {...props}
      />
    ));
  }
  const { container } = render(<List />);
  return {
    names: screen.getAllByText('Camera'),
    buttons: screen.queryAllByRole('button', { name: 'More actions' }),
    // This is a function because it must read the nodes anew after each click. The values are
    // texts, 'true' or 'false', not booleans.
    listActive: () => [...container.querySelectorAll<HTMLElement>('.signal-node')].map(({ dataset }) => dataset.active),
  };
}

test('of two sources with one name only the one that was clicked is selected', () => {
  const onClick = vi.fn();
  const { names, listActive } = showNodes({ onClick });
  fireEvent.click(names[1] ?? expect.unreachable());
  expect([listActive(), onClick.mock.calls.length]).toEqual([['false', 'true'], 1]);
});

test('the menu selects its source without unfolding it, and its entries reach the page', async () => {
  const onSignalMenuItemClick = vi.fn();
  const { buttons, listActive } = showNodes({ onSignalMenuItemClick, children: 'its crops' });
  // Both buttons are pressed in turn, so the selection has to move from the first source to the
  // second.
  for (const button of buttons) fireEvent.click(button);
  expect([listActive(), screen.queryByText('its crops')]).toEqual([['false', 'true'], null]);
  const entry = await screen.findByText('Network 2');
  fireEvent.click(entry);
  // The menu is drawn in a portal, yet React passes its events up to the node. Had the click on
  // the entry not been stopped, it could unfold the crops, which the next check rules out.
  expect(onSignalMenuItemClick).toHaveBeenCalledExactlyOnceWith('network', SIGNALS[1]);
  expect(screen.queryByText('its crops')).toBeNull();
});

test('the menu takes the focus, and the key that chooses an entry does nothing else', async () => {
  const { buttons } = showNodes();
  fireEvent.click(buttons[0] ?? expect.unreachable());
  const entry = await screen.findByText('Network 1');
  // The focus moves only after the menu has been drawn, so it is polled for.
  await expect.poll(() => document.activeElement?.closest('[role=menu]')?.contains(entry)).toBe(true);
  // `fireEvent` returns false when a handler has called `preventDefault`, as the menu does for
  // each entry.
  const isLeftToBrowser = fireEvent.click(entry);
  expect(isLeftToBrowser).toBe(false);
});

test('a click unfolds the crops, and the next one folds them again', () => {
  const { names } = showNodes({ children: 'its crops' });
  const count = () => screen.queryAllByText('its crops').length;
  // The count is read after each click and before the next one, so the result is 1 when unfolded
  // and then 0.
  const seen = [0, 1].map(() => {
    fireEvent.click(names[0] ?? expect.unreachable());
    return count();
  });
  expect(seen).toEqual([1, 0]);
});

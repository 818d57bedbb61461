// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { configureKit } from '../../../kit/config/kitSettings';
import { PAGE_MESSAGES_EN_US } from '../../messages/dictionaries';
import { InterfaceType } from '../../model/enums';
import { SourceDisplay } from '../model/records';
import { toSourceUnit } from '../model/signalRecords';
import { SourceUnitBlock, type SourceUnitBlockProps } from './SourceUnitBlock';
import { clearSelected } from './sourceSelection';

beforeEach(() => configureKit({ messages: PAGE_MESSAGES_EN_US }));
afterEach(() => {
  cleanup();
  // The selection lives outside the components, so unmounting does not reset it, and the next test
  // would start with a card already selected.
  clearSelected();
});

const UNIT = toSourceUnit({
  sourceId: 4,
  sn: 'A',
  name: 'Camera',
  type: InterfaceType.HDMI_2_0,
  crops: [{ cropId: 7, name: 'Face' }],
});

/** Shows the same source in two groups. */
function showUnits(props: Partial<SourceUnitBlockProps> = {}) {
  // A bare mock: pressing the toggle reports a key but opens nothing, so a test has to call expand
  // itself.
  const onToggleCrops = vi.fn();
  const draw = (isExpanded: boolean) =>
    [3, 4].map((groupId) => (
      <SourceUnitBlock
        key={groupId}
        groupId={groupId}
        isExpanded={isExpanded}
        onToggleCrops={onToggleCrops}
        unit={UNIT}
        sourceDisplay={SourceDisplay.card}
        supportSelectedInterfaceType={[InterfaceType.HDMI_2_0]}
        {...props}
      />
    ));
  const { container, rerender } = render(draw(false));
  // Both groups show the same names, so the first match is the card in group 3.
  const press = (name: string) => fireEvent.click(screen.getAllByRole('button', { name })[0] ?? expect.unreachable());
  // Gives a pair of group id and name for each active card, such as ['3', 'Camera'], with the id
  // read from the nearest element around the card that carries one.
  const listActive = () =>
    [...container.querySelectorAll('.source-row-card--active')].map((card) => [
      card.closest('[data-islg-group-id]')?.getAttribute('data-islg-group-id'),
      card.querySelector('.name')?.textContent,
    ]);
  return { onToggleCrops, press, listActive, expand: (isExpanded: boolean) => rerender(draw(isExpanded)) };
}

test('a source is selected in one group, and its crop by itself', () => {
  const { onToggleCrops, press, listActive, expand } = showUnits();
  press('Camera');
  // Group 4 shows the same source but stays inactive, because a selection holds the group as well.
  expect(listActive()).toEqual([['3', 'Camera']]);
  press('expand crops');
  expect(onToggleCrops).toHaveBeenCalledExactlyOnceWith('source-3-4-2');
  expand(true);
  press('Face');
  // Choosing the crop replaces the selection of its source.
  expect(listActive()).toEqual([['3', 'Face']]);
  // Folding the crops away does not pass the selection on to the source, so no card is active.
  expand(false);
  expect([screen.queryByText('Face'), listActive()]).toEqual([null, []]);
});

test.each([false, true])('a source is selected and dragged unless its list is disabled: %s', (isDisabled) => {
  const onSignalPress = vi.fn();
  const { press, listActive } = showUnits({ inputSourceListDisabled: isDisabled, onSignalPress });
  press('Camera');
  // A simulated click sends no pointer event, so the start of a drag is fired separately.
  fireEvent.pointerDown(screen.getAllByRole('button', { name: 'Camera' })[0] ?? expect.unreachable());
  expect([listActive().length, onSignalPress.mock.calls.length]).toEqual(isDisabled ? [0, 0] : [1, 1]);
});

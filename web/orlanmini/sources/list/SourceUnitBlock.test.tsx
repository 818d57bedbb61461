// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { configureKit } from '../../../kit/config/kitSettings';
import { PAGE_MESSAGES_EN_US } from '../../messages/dictionaries';
import { InterfaceType } from '../../model/enums';
import { toSourceUnit } from '../model/signalRecords';
import { SourceUnitBlock, type SourceUnitBlockProps } from './SourceUnitBlock';
import { clearSelected } from './sourceSelection';

beforeEach(() => configureKit({ messages: PAGE_MESSAGES_EN_US }));
afterEach(() => {
  cleanup();
  clearSelected();
});

const UNIT = toSourceUnit({
  ...{ sourceId: 4, sn: 'A', name: 'Camera', type: InterfaceType.HDMI_2_0 },
  crops: [{ cropId: 7, name: 'Face' }],
});

/** Shows the same source in two groups. */
function showUnits(props: Partial<SourceUnitBlockProps> = {}) {
  const onSignalSelect = vi.fn();
  const { container } = render(
    [3, 4].map((groupId) => (
      <SourceUnitBlock
        key={groupId}
        groupId={groupId}
        unit={UNIT}
        supportSelectedInterfaceType={[InterfaceType.HDMI_2_0]}
        onSignalSelect={onSignalSelect}
        {...props}
      />
    )),
  );
  const press = (name: string) => fireEvent.click(screen.getAllByRole('button', { name })[0] ?? expect.unreachable());
  const listActive = () =>
    [...container.querySelectorAll('.source-row-card--active')].map((card) =>
      card.closest('[data-islg-group-id]')?.getAttribute('data-islg-group-id'),
    );
  return { onSignalSelect, press, listActive };
}

test('a source is selected in one group, and its crop by itself', () => {
  const { onSignalSelect, press, listActive } = showUnits();
  press('Camera');
  expect(listActive()).toEqual(['3']);
  press('expand crops');
  press('Face');
  expect(listActive()).toEqual(['3']);
  expect(onSignalSelect.mock.calls.map(([signal]) => signal.general.name)).toEqual(['Camera', 'Face']);
  press('collapse crops');
  expect([screen.queryByText('Face'), listActive()]).toEqual([null, []]);
});

test('in a disabled list a click neither selects a source nor reports it', () => {
  const { onSignalSelect, press, listActive } = showUnits({ inputSourceListDisabled: true });
  press('Camera');
  expect([listActive(), onSignalSelect.mock.calls]).toEqual([[], []]);
});

// @vitest-environment happy-dom

import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { InterfaceCategory } from '../../foundation/enums/interface';
import { LocaleId } from '../../foundation/messages/localeId';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { StInterlacedDistributionPanel } from './InterlaceSection';
import { buildInterlaceItems, changeInterlaced, keepInterlaced } from './interlaceChoice';

const { Input, MVR } = InterfaceCategory;

// Without a factory, Vitest puts mocks in place of the logger. It moves this call above the
// imports, so the panel already gets the mock.
vi.mock('../../foundation/logging/logger');

// The queries of screen search the whole document, so a panel left over from one test would add
// its buttons to those of the next.
afterEach(cleanup);

/**
 * The cast lets a record hold just the fields needed here. When the code starts to read another
 * field, the compiler will not ask for it, so it has to be added by hand.
 */
const connector = (interfaceId: number, enable = 0, workMode = 0, interfaceType = Input) =>
  ({
    interfaceId,
    slotId: 1,
    modelId: 31492,
    type: 13,
    state: 1,
    general: { name: '' },
    removeInterlace: { enable },
    interfaceIdObj: { slotId: 1, connectorId: interfaceId },
    auxiliaryInfo: { connectorInfo: { subCardModelId: 31492, workMode, interfaceType } },
  }) as InterfaceRecord;

const listOffered = (items: ReturnType<typeof buildInterlaceItems>) =>
  items.filter(({ hideInterlace }) => !hideInterlace).map(({ interfaceId }) => interfaceId);

test('no more signals are deinterlaced than the card can, and none of a multiviewer', () => {
  const connectors = [connector(1, 1), connector(2), connector(3), connector(4, 0, 2), connector(5, 0, 0, MVR)];
  const items = buildInterlaceItems(connectors, 2);
  expect(listOffered(items)).toEqual([1, 2, 3, 5]);
  const turn = (from: typeof items, id: number, isInterlace: boolean) => {
    const item = from.find(({ interfaceId }) => interfaceId === id) ?? expect.unreachable();
    return changeInterlaced(from, { ...item, isInterlace }, 2, connectors);
  };
  const full = turn(items, 2, true);
  // The count is now 2 of 2, so 3 is hidden because it is off, while 1 and 2 stay on offer so that
  // they can be turned off.
  expect(listOffered(full)).toEqual([1, 2]);
  expect(turn(full, 3, true).map(({ isInterlace }) => isInterlace)).toEqual([true, true, false, false]);
  // The count falls to 1, which brings 3 back. Connector 5 stays hidden at any count because it is
  // an MVR.
  expect(listOffered(turn(full, 1, false))).toEqual([1, 2, 3]);

  // A device may report more than its card allows.
  expect(listOffered(buildInterlaceItems([connector(1, 1), connector(2, 1), connector(3)], 1))).toEqual([1, 2]);

  const edited = turn(items, 2, true);
  const keepWith = (...reported: InterfaceRecord[]) => keepInterlaced(buildInterlaceItems(reported, 2), edited, items);
  // Connector 4 does not work and so never enters the compared facts. The edited list itself comes
  // back, hence the check by identity.
  expect(keepWith(...connectors.with(3, connector(4, 1, 2)))).toBe(edited);
  // Connector 1 was on and is now reported as off. The facts differ from those in items, so the
  // reported list replaces the edit.
  expect(keepWith(...connectors.with(0, connector(1)))).not.toBe(edited);
});

test('the inputs that were chosen for de-interlacing wait for the Apply button while another card is shown', () => {
  const draw = (slotId: number, ...connectors: InterfaceRecord[]) => (
    <StInterlacedDistributionPanel
      name={`SIM30006M ${slotId} 31492`}
      sn="SIM30006M"
      connectors={connectors}
      maxInterlaced={2}
      onAir={new Set()}
      obstacle={undefined}
    />
  );
  // Reads the pressed state of each button in the order of the connectors, then whether Apply is
  // disabled.
  const read = () => [
    ...screen.getAllByRole('button', { name: 'Deinterlace' }).map((button) => button.getAttribute('aria-pressed')),
    screen.getByRole<HTMLButtonElement>('button', { name: 'Apply' }).disabled,
  ];
  // The buttons are looked up by their English names, so the language has to be set.
  setPageLanguage(LocaleId.enUS);
  const { rerender, unmount } = render(draw(1, connector(1), connector(2)), { wrapper: PageLanguageProvider });
  fireEvent.click(screen.getAllByRole('button', { name: 'Deinterlace' })[1] ?? expect.unreachable());
  rerender(draw(2, connector(3), connector(4)));
  expect(read()).toEqual(['false', 'false', true]);
  unmount();
  const again = render(draw(1, connector(1), connector(2)), { wrapper: PageLanguageProvider });
  // The edit of connector 2 outlives the unmounted panel and comes back with its card, so Apply
  // can be clicked again.
  expect(read()).toEqual(['false', 'true', false]);
  // What the device has changed since counts.
  again.unmount();
  // Connector 1 now comes as de-interlaced, so the waiting edit of connector 2 is dropped and
  // nothing is left to apply.
  render(draw(1, connector(1, 1), connector(2)), { wrapper: PageLanguageProvider });
  expect(read()).toEqual(['true', 'false', true]);
});

// @vitest-environment happy-dom

import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { ServiceReply } from '../../../api/client/serviceReply';
import { putMediaKvmPreset } from '../../../api/endpoints/videoStation';
import { OnOff } from '../../../foundation/enums/screen';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { KvmPresetCard } from './KvmPresetCard';
import { createKvmPresetStore } from './kvmPresetStore';

vi.mock('../../../api/endpoints/videoStation');

afterEach(cleanup);

/** Shows the card of a preset without screens. Gives the function that reads what the page has of the preset. */
async function showCard() {
  await setPageLanguage(LocaleId.enUS);
  // Without this the mocked function would give undefined in place of a promise for a reply.
  vi.mocked(putMediaKvmPreset).mockResolvedValue({ code: 0, message: '', data: undefined } as ServiceReply<undefined>);
  const presets = createKvmPresetStore();
  const preset = { id: 7, name: 'Desk', source: 1, active: OnOff.on, mediaScreens: [], mainScreenIndex: 1 };
  // The store has to hold the same preset as the card, since edits are checked in the store and
  // not on the card.
  presets.store.setState({ kvmPresetList: [preset] });
  render(<KvmPresetCard preset={preset} presets={presets} onTick={() => {}} />, { wrapper: PageLanguageProvider });
  // The card is rendered once with a fixed prop, so a new name or count is visible only in the
  // store's current record.
  return () => presets.store.getState().kvmPresetList[0];
}

test('a preset without screens gets one when that is typed, and not by a visit to the field', async () => {
  const readPreset = await showCard();
  const countScreens = () => readPreset()?.mediaScreens.length;
  // The count is the first number field of the card; those for width and height come after it. The
  // default makes the test fail at once if there is none.
  const [count = expect.unreachable()] = screen.getAllByRole('spinbutton');
  act(() => count.focus());
  act(() => count.blur());
  expect(countScreens()).toBe(0);
  act(() => count.focus());
  fireEvent.change(count, { target: { value: '1' } });
  act(() => count.blur());
  expect(countScreens()).toBe(1);
});

test('a typed name is taken when its field is left, and given up with Escape', async () => {
  const readPreset = await showCard();
  function type(name: string): HTMLElement {
    fireEvent.click(screen.getByRole('button', { name: 'Edit' }));
    const field = screen.getByRole('textbox');
    fireEvent.change(field, { target: { value: name } });
    return field;
  }
  // Each call of type opens the field anew, which works because Escape and blur both close it.
  fireEvent.keyDown(type('Wrong'), { key: 'Escape' });
  expect([screen.queryByRole('textbox'), readPreset()?.name]).toEqual([null, 'Desk']);
  // A name of spaces alone counts as empty, so the old name stays.
  fireEvent.blur(type('  '));
  expect(readPreset()?.name).toBe('Desk');
  fireEvent.blur(type('Stage'));
  expect(readPreset()?.name).toBe('Stage');
});

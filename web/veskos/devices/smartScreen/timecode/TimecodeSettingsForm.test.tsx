/*
 * Drives the timecode settings form as an operator would, by focusing, typing and leaving fields.
 * The range tests put a known range and the generator as source into the page's store first, then
 * look at the store after the edit. The user bits test needs no console, as it only watches for
 * the alert.
 */
import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { TimecodeSourceKind } from '../../../foundation/enums/consoleSettings';
import { LocaleId } from '../../../foundation/messages/localeId';
import { timecodeSettingsState } from '../../../foundation/stores/timecodeAtoms';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { TimecodeSettingsForm } from './TimecodeSettingsForm';

// Takes the drawn form away after each test, or the next search for a field could find two.
afterEach(cleanup);

test('a range whose end is picked before its start is refused with a word, and never turned round', async () => {
  const { service, toasts } = await startLiveConsole();
  setPageLanguage(LocaleId.enUS);
  const range = { startTime: '01:00:00:00', endTime: '02:00:00:00' };
  timecodeSettingsState.set({ ...timecodeSettingsState.get(), ...range, selectedSource: TimecodeSourceKind.GEN });
  render(<TimecodeSettingsForm />, { wrapper: PageLanguageProvider });
  // A copy, because the service's state may change in place and would then be equal to itself.
  const before = { ...service.state.timecode };
  const field = screen.getByPlaceholderText('End Time');
  act(() => field.focus());
  fireEvent.change(field, { target: { value: '00:30:00' } });
  fireEvent.keyDown(field, { key: 'Enter' });
  // The field is left after Enter as well, and the list of toasts must still hold exactly one
  // refusal.
  act(() => field.blur());
  await expect.poll(() => toasts).toEqual(['The end time must be later than the start time.']);
  expect(timecodeSettingsState.get()).toMatchObject(range);
  expect(service.state.timecode).toEqual(before);
});

test('an end of the range that is typed in short is sent when the picker is left', async () => {
  await startLiveConsole();
  setPageLanguage(LocaleId.enUS);
  const range = { startTime: '01:00:00:00', endTime: '02:00:00:00' };
  timecodeSettingsState.set({ ...timecodeSettingsState.get(), ...range, selectedSource: TimecodeSourceKind.GEN });
  render(<TimecodeSettingsForm />, { wrapper: PageLanguageProvider });
  const end = screen.getByPlaceholderText('End Time');
  act(() => end.focus());
  // Hours and minutes are enough: 3:30 is filled up to 03:30:00:00, which lies after the start at
  // 01:00:00:00.
  fireEvent.change(end, { target: { value: '3:30' } });
  act(() => end.blur());
  expect(timecodeSettingsState.get()).toMatchObject({ startTime: '01:00:00:00', endTime: '03:30:00:00' });
});

test('user bits are called wrong once the field is left, or as soon as no further digit can make them right', () => {
  setPageLanguage(LocaleId.enUS);
  render(<TimecodeSettingsForm />, { wrapper: PageLanguageProvider });
  const field = screen.getByRole('textbox', { name: 'User Bits' });
  const type = (value: string) => fireEvent.change(field, { target: { value } });
  // Four characters may still grow into a right value such as 12ab00, so there is no alert until
  // the field is left.
  type('12ab');
  expect(screen.queryByRole('alert')).toBeNull();
  fireEvent.blur(field);
  // Throws when there is no alert, so the call is itself the check.
  screen.getByRole('alert');
  type('12ab00');
  expect(screen.queryByRole('alert')).toBeNull();
  // The x cannot be mended by typing on, so the alert comes without leaving the field again.
  type('12x');
  screen.getByRole('alert');
});

import '../../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { TimecodeSourceKind } from '../../../foundation/enums/consoleSettings';
import { LocaleId } from '../../../foundation/messages/localeId';
import { timecodeSettingsState } from '../../../foundation/stores/timecodeAtoms';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { TimecodeSettingsForm } from './TimecodeSettingsForm';

afterEach(cleanup);

test('a range whose end is picked before its start is refused with a word, and never turned round', async () => {
  const { service, toasts } = await startLiveConsole();
  setPageLanguage(LocaleId.enUS);
  const range = { startTime: '01:00:00:00', endTime: '02:00:00:00' };
  timecodeSettingsState.set({ ...timecodeSettingsState.get(), ...range, selectedSource: TimecodeSourceKind.GEN });
  render(<TimecodeSettingsForm />, { wrapper: PageLanguageProvider });
  const before = { ...service.state.timecode };
  for (const [placeholder, time] of [
    ['Start Time', '05:00:00'],
    ['End Time', '04:00:00'],
  ] as const) {
    const field = screen.getByPlaceholderText(placeholder);
    fireEvent.mouseDown(field);
    fireEvent.click(field);
    fireEvent.focus(field);
    fireEvent.change(field, { target: { value: time } });
    fireEvent.keyDown(field, { key: 'Enter' });
  }
  await expect.poll(() => toasts).toEqual(['The end time must be later than the start time.']);
  expect(timecodeSettingsState.get()).toMatchObject(range);
  expect(service.state.timecode).toEqual(before);
});

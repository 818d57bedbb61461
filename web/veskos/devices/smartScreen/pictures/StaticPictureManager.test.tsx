import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { LocaleId } from '../../../foundation/messages/localeId';
import { picturePollingState } from '../../../foundation/stores/consoleAtoms';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { StaticPictureManager } from './StaticPictureManager';

afterEach(cleanup);

test('a new picture does not take over the tick of the deleted one whose id it gets', async () => {
  await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  const { findByRole, getByRole, getAllByRole } = render(<StaticPictureManager />, { wrapper: PageLanguageProvider });
  await expect.poll(() => picturePollingState.get().pictureList.length).toBeGreaterThan(0);
  fireEvent.click(await findByRole('button', { name: 'Edit' }));
  fireEvent.click(getByRole('checkbox', { name: 'Select All' }));
  const [remove] = getAllByRole('button', { name: 'Delete' });
  expect(remove).toHaveProperty('disabled', false);
  const before = picturePollingState.get();
  act(() => picturePollingState.set({ ...before, pictureList: [] }));
  act(() => picturePollingState.set(before));
  expect(remove).toHaveProperty('disabled', true);
});

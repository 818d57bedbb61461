import '../../../../tests/support/drawnInProcess';
import { act, cleanup, render, screen } from '@testing-library/react';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { afterEach, expect, test } from 'vitest';
import { startLiveScreens } from '../../../../tests/support/liveScreens';
import { A } from '../../../../tests/support/showBench';
import { LocaleId } from '../../foundation/messages/localeId';
import { useEditGuard } from '../../foundation/ui/editGuard';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { useScreenStore } from '../stores/screenStore';
import { saveScreen, startCreateScreen } from './saveScreen';

afterEach(cleanup);

const EditedPage = () => useEditGuard(true);

test('a new screen is chosen only when the unsaved changes of the one before may be lost', async () => {
  setPageLanguage(LocaleId.enUS);
  await startLiveScreens();
  const router = createMemoryRouter([{ path: '*', element: <EditedPage /> }]);
  render(<RouterProvider router={router} />, { wrapper: PageLanguageProvider });
  const { selectedId } = useScreenStore.getState();
  startCreateScreen('screen');
  const initial = useScreenStore.getState().currentEditScreen ?? expect.unreachable();
  await act(() => saveScreen('screen', { ...initial, selectedInfo: [A] }, initial));
  expect(useScreenStore.getState().selectedId).toBe(selectedId);
  act(() => screen.getByText('Yes').click());
  expect(useScreenStore.getState().currentScreen?.name).toBe(initial.screenName);
});

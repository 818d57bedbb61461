import '../../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { PtzCameraListView } from './PtzCameraListView';

// Pictures need a real browser.
vi.mock('./ConsolePicture', () => ({ ConsolePicture: () => null }));

afterEach(cleanup);

test('what was typed for a camera does not go to the next one that gets its id', async () => {
  const { service, other } = await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  render(<PtzCameraListView />, { wrapper: PageLanguageProvider });
  const { signalId, status, ...lectern } = service.state.cameras[1] ?? expect.unreachable();
  await screen.findByText('Lectern');
  fireEvent.click(screen.getAllByRole('button', { name: /^Edit/ })[1] ?? expect.unreachable());
  fireEvent.change(screen.getByDisplayValue('Lectern'), { target: { value: 'Pulpit' } });
  other('DELETE vexhub/ptz/signal-delete', { body: [{ signalId }] });
  await expect.poll(() => screen.queryByText('Lectern')).toBeNull();
  other('POST vexhub/ptz/signal-add', { body: { ...lectern, name: 'Balcony' } });
  await screen.findByText('Balcony');
  fireEvent.click(screen.getByRole('button', { name: 'OK' }));
  await screen.findByText('Lectern no longer exists.');
  expect(service.state.cameras[1]).toMatchObject({ signalId, name: 'Balcony' });
});

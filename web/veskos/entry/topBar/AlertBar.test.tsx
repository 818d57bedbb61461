// @vitest-environment happy-dom
import { act, fireEvent, render, screen } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { LocaleId } from '../../foundation/messages/localeId';
import { toLivingMessage, useAlertStore } from '../../foundation/stores/alerts';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import { AlertBar } from './AlertBar';

// Formats a message once in English, switches the page to Chinese, and reads both the bar and the
// open popover again.
test('an alert that no view writes follows a change of language, with the names that it had', async () => {
  await showPageLanguage(LocaleId.enUS);
  const values = { layerName: 'Keynote', screenName: 'Main' };
  // The message is handed over as a function of the formatter, not as finished text. The values
  // stay in its closure, so a later language gets new words around the same two names.
  const message = toLivingMessage((format) => format({ id: 'layer-event-freeze' }, values));
  const action = { textId: 'device-clear-gray-ok', run: () => {} } as const;
  useAlertStore.getState().setAlertList({ data: { ...message, action, type: 'warning' } });
  render(
    <PageLanguageProvider>
      <MemoryRouter>
        <AlertBar />
      </MemoryRouter>
    </PageLanguageProvider>,
  );
  const readBar = () => screen.getByRole('status').textContent;
  expect(readBar()).toContain('Main, Keynote');
  fireEvent.click(screen.getByRole('button', { name: /Keynote/ }));
  // The popover's content mounts after the click, hence the wait. The node is kept to show that
  // its text changes in place.
  const button = await screen.findByRole('button', { name: 'Done' });
  await act(() => showPageLanguage(LocaleId.zhCN));
  expect(readBar()).toMatch(/\p{Script=Han}/u);
  expect(readBar()).toContain('Keynote');
  expect(button.textContent).toMatch(/\p{Script=Han}/u);
});

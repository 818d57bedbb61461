// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react';
import { expect, onTestFinished, test } from 'vitest';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import type { ViewWindow } from '../scene/canvasScene';
import { WindowStates } from './ViewWindowGUI';

test('over the moving picture of a frozen screen stands that the audience does not see it yet', async () => {
  await setPageLanguage(LocaleId.enUS);
  onTestFinished(cleanup);
  const window = { busyTips: [], offlineDevices: [], unknownDevices: [] } as Partial<ViewWindow> as ViewWindow;
  const { rerender } = render(<WindowStates window={window} />, { wrapper: PageLanguageProvider });
  expect(screen.getByRole('status').textContent).toBe('');
  rerender(<WindowStates window={{ ...window, isFrozen: true }} />);
  expect(screen.getByRole('status').textContent).toContain('This comes on release.');
});

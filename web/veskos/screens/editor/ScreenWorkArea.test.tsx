// @vitest-environment happy-dom
import { act, render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { useScreenStore } from '../stores/screenStore';
import { ScreenWorkArea } from './ScreenWorkArea';

test('asks for a first screen, but not while the screens are still being read', () => {
  // The language is fixed first, because the expected text below is English.
  setPageLanguage(LocaleId.enUS);
  useScreenStore.setState({ fetchingScreenListCount: 1 });
  const { container } = render(<ScreenWorkArea />, { wrapper: PageLanguageProvider });
  expect(container.textContent).toBe('');
  // Wrapped in act so that the new render is done before the next check. The message and the
  // button label then follow each other without a space, as textContent simply joins them.
  act(() => useScreenStore.setState({ fetchingScreenListCount: 0 }));
  expect(container.textContent).toBe('Please create a screen first.Create screen');
});

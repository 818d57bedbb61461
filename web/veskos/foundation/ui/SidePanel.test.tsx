// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { LocaleId } from '../messages/localeId';
import { PageLanguageProvider, setPageLanguage } from './PageLanguage';
import { FoldButton, SidePanel } from './SidePanel';

test('a folded panel is opened by a button that names no other panel', () => {
  setPageLanguage(LocaleId.enUS);
  render(
    <SidePanel name="presets" side="left" label="Presets">
      <FoldButton />
    </SidePanel>,
    { wrapper: PageLanguageProvider },
  );
  fireEvent.click(screen.getByRole('button', { name: 'Click to collapse' }));
  fireEvent.click(screen.getByRole('button', { name: 'Click to expand' }));
  expect(screen.getByRole('complementary').dataset.expanded).toBe('true');
});

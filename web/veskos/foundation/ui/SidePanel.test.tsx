// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { LocaleId } from '../messages/localeId';
import { PageLanguageProvider, setPageLanguage } from './PageLanguage';
import { FoldButton, SidePanel } from './SidePanel';

test('a folded panel is opened by a button that names no other panel, and that has the focus then', () => {
  setPageLanguage(LocaleId.enUS);
  render(
    <SidePanel name="presets" side="left" label="Presets">
      <FoldButton />
    </SidePanel>,
    { wrapper: PageLanguageProvider },
  );
  const getButton = (name: string) => screen.getByRole('button', { name });
  fireEvent.click(getButton('Click to collapse'));
  expect(document.activeElement).toBe(getButton('Click to expand'));
  fireEvent.click(getButton('Click to expand'));
  expect(document.activeElement).toBe(getButton('Click to collapse'));
  expect(screen.getByRole('complementary').dataset.expanded).toBe('true');
});

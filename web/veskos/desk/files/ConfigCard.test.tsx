// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { PageLanguageProvider } from '../../foundation/ui/PageLanguage';
import { ConfigCard } from './ConfigCard';

test('Escape gives a new name up, but not while an input method uses the key', () => {
  const [onNamed, onNameLeft] = [vi.fn(), vi.fn()];
  const card = { entry: { isDefault: false }, name: 'Show', isSelected: true, isRenaming: true, onNamed, onNameLeft };
  render(<ConfigCard {...card} onPress={() => {}} onEdit={() => {}} />, { wrapper: PageLanguageProvider });
  // During composition Escape belongs to the input method, for instance to close its suggestions,
  // so the field must stay open.
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Escape', isComposing: true });
  expect(onNameLeft).not.toHaveBeenCalled();
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Escape' });
  // The name was never handed over, and the end was reported once, without arguments. Each inner
  // list holds the arguments of one call.
  expect([onNamed.mock.calls, onNameLeft.mock.calls]).toEqual([[], [[]]]);
});

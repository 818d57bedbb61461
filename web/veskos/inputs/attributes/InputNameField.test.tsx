// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { PageLanguageProvider } from '../../foundation/ui/PageLanguage';
import { InputNameField } from './InputNameField';

test('the name is selected when its field is entered, and a given up one comes back', () => {
  const record = { sn: 'A', interfaceId: 1, general: { name: 'Camera 1' } } as DeviceInterface;
  render(<InputNameField record={record} />, { wrapper: PageLanguageProvider });
  const field = screen.getByRole<HTMLInputElement>('textbox');
  fireEvent.focus(field);
  expect([field.selectionStart, field.selectionEnd]).toEqual([0, 'Camera 1'.length]);
  fireEvent.change(field, { target: { value: 'Lectern' } });
  field.focus();
  fireEvent.keyDown(field, { key: 'Escape' });
  expect(field.value).toBe('Camera 1');
});

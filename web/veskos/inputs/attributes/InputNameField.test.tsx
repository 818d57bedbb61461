// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { InterfaceCategory } from '../../foundation/enums/interface';
import { PageLanguageProvider } from '../../foundation/ui/PageLanguage';
import { isResourceNameDuplicated } from '../sources/isResourceNameDuplicated';
import { InputNameField } from './InputNameField';

vi.mock('../sources/isResourceNameDuplicated');

afterEach(cleanup);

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

test('a name takes no further typing while the device is asked for it, and is asked for once', async () => {
  let answer = (_isTaken: boolean) => {};
  vi.mocked(isResourceNameDuplicated).mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const auxiliaryInfo = { connectorInfo: { interfaceType: InterfaceCategory.Input } };
  const record = { sn: 'A', interfaceId: 1, general: { name: 'Camera 1' }, auxiliaryInfo } as DeviceInterface;
  render(<InputNameField record={record} />, { wrapper: PageLanguageProvider });
  const field = screen.getByRole<HTMLInputElement>('textbox');
  fireEvent.change(field, { target: { value: 'Camera 2' } });
  fireEvent.blur(field);
  expect(field.readOnly).toBe(true);
  fireEvent.blur(field);
  expect(isResourceNameDuplicated).toHaveBeenCalledOnce();
  await act(async () => answer(true));
  expect([field.readOnly, field.value, document.activeElement]).toEqual([false, 'Camera 1', field]);
});

// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { CommandContentType } from '../../foundation/enums/ports';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { CommandSection } from './CommandSection';
import { isContentSound } from './centralCommands';

const { hex, text } = CommandContentType;

test.each([
  [hex, '0A 1b FF', true],
  [hex, '0x0A', false],
  [hex, '  ', false],
  [hex, '', false],
  [text, 'POWER ON', true],
  [text, '', false],
])('of kind %i, the content "%s" can be stored: %s', (type, content, isSound) => {
  expect(isContentSound({ type, content })).toBe(isSound);
});

test('stored and unsaved commands together are at most fifty', () => {
  setPageLanguage(LocaleId.enUS);
  const commands = Array.from({ length: 49 }, (_, id) => ({ id, name: `Command ${id}`, type: text, cmd: 'ON' }));
  render(<CommandSection sn="A" commands={commands} obstacle={undefined} />, { wrapper: PageLanguageProvider });
  const findAdd = () => screen.queryByRole('button', { name: 'New Command' });
  fireEvent.click(findAdd() ?? expect.unreachable());
  expect(findAdd()).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: 'Cancel' }));
  expect(findAdd()).not.toBeNull();
});

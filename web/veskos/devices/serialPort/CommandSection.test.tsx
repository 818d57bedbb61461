import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A } from '../../../../tests/support/showBench';
import { CommandContentType } from '../../foundation/enums/ports';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { CommandSection } from './CommandSection';
import { createUnsavedCommand, isContentSound, saveCommand } from './centralCommands';

const { hex, text } = CommandContentType;

afterEach(cleanup);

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

test('a new command is not ticked for a deleted one that had its id, and open forms leave each other alone', () => {
  setPageLanguage(LocaleId.enUS);
  const command = (id: number, name: string) => ({ id, name, type: text, cmd: 'ON' });
  const [lights, blinds, projector] = [command(1, 'Lights'), command(2, 'Blinds'), command(2, 'Projector')];
  const draw = (...commands: (typeof lights)[]) => <CommandSection sn="A" commands={commands} obstacle={undefined} />;
  const { rerender } = render(draw(lights, blinds), { wrapper: PageLanguageProvider });
  const isTicked = (name: string) => screen.getByRole<HTMLInputElement>('checkbox', { name }).checked;
  fireEvent.click(screen.getByRole('checkbox', { name: 'Blinds' }));
  expect(isTicked('Blinds')).toBe(true);
  rerender(draw(lights));
  rerender(draw(lights, projector));
  expect(isTicked('Projector')).toBe(false);

  for (const name of ['Lights', 'Projector']) {
    fireEvent.click(screen.getByRole('button', { name: new RegExp(`^${name}: `) }));
  }
  expect(screen.getAllByRole('button', { name: 'Cancel' })).toHaveLength(2);
});

test('a saved command keeps what another console has changed since its form was opened, but no kind of other content', async () => {
  setPageLanguage(LocaleId.enUS);
  const { device, other } = await startLiveConsole();
  const [command = expect.unreachable()] = device(A).centralCommands;
  const changed = { ...command, name: 'Lobby', type: command.type === hex ? text : hex, cmd: '0A' };
  for (const [label, value, saved] of [
    ['Name', 'Hall', { ...changed, name: 'Hall' }],
    ['Content', '0C', { ...command, name: 'Lobby', cmd: '0C' }],
  ] as const) {
    const draw = (now: typeof command) => <CommandSection sn={A} commands={[now]} obstacle={undefined} />;
    const { rerender, unmount } = render(draw(command), { wrapper: PageLanguageProvider });
    fireEvent.click(screen.getByRole('button', { name: new RegExp(`^${command.name}: `) }));
    other('PUT device/central-cmd', { sn: A, body: changed });
    rerender(draw(changed));
    fireEvent.change(screen.getByRole('textbox', { name: label }), { target: { value } });
    fireEvent.click(screen.getByRole('button', { name: 'Save' }));
    await expect.poll(() => device(A).centralCommands).toContainEqual(saved);
    unmount();
  }
});

test('a new command that a slow device makes after all is not made again by the next press', async () => {
  const { service, device } = await startLiveConsole();
  const written = { ...createUnsavedCommand(), name: 'Projector', type: text, content: 'POWER ON' };
  service.faults.add({ kind: 'disconnect', endpoint: 'POST device/central-cmd', times: 1 });
  expect(await saveCommand(A, written)).toMatchObject({ isInDoubt: true });
  service.happen(({ getDevice }) => {
    getDevice(A).centralCommands.push({ id: 9, name: 'Projector', type: text, cmd: 'POWER ON' });
  });
  expect(await saveCommand(A, written)).toBeUndefined();
  expect(device(A).centralCommands.filter(({ name }) => name === 'Projector')).toHaveLength(1);
});

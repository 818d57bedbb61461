import { expect, onTestFinished, test } from 'vitest';
import { ConsoleType } from '../foundation/enums/deskConfig';
import { pageStorage } from '../foundation/storage/pageStorage';
import { getConfiguredType, getConsoleType, rememberConsoleType, resolveConsoleType } from './resolveConsoleType';

test.for([
  ['PC', 'Tintaflux', 'orlan'],
  ['pc', 'vesko-ec', 'skelda'],
  ['skeldapro', 'tintaflux', 'skeldapro'],
] as const)('the runtime "%s" of the edition "%s" has the desk "%s"', ([runtime, name, type]) => {
  expect(resolveConsoleType({ runtime, name })).toBe(type);
});

test('a small console is laid out beside the desk of the show, which stays', () => {
  const config = { runtime: 'pc', name: 'vesko-ec' };
  onTestFinished(() => {
    for (const key of ['virtual-console-type-memory', 'virtual-console-live-type']) pageStorage.removeItem(key);
  });
  const readTypes = () => [getConsoleType(config), getConfiguredType(config)];
  expect(readTypes()).toEqual(['skelda', 'skelda']);
  for (const [chosen, live] of [
    [ConsoleType.orlanmini, 'skelda'],
    [ConsoleType.orlanpro, 'orlanpro'],
    [ConsoleType.orlanmini, 'orlanpro'],
    [ConsoleType.orlanmini, 'orlanpro'],
  ] as const) {
    rememberConsoleType(chosen, config);
    expect(readTypes()).toEqual([live, chosen]);
  }
});

import { expect, test } from 'vitest';
import { resolveConsoleType } from './resolveConsoleType';

test.for([
  ['PC', 'Tintaflux', 'orlan'],
  ['pc', 'vesko-ec', 'skelda'],
  ['skeldapro', 'tintaflux', 'skeldapro'],
] as const)('the runtime "%s" of the edition "%s" has the desk "%s"', ([runtime, name, type]) => {
  expect(resolveConsoleType({ runtime, name })).toBe(type);
});

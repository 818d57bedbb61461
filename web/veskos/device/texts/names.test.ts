import { expect, it } from 'vitest';
import { nextUniqueName } from './names';

it.each([
  [[], 'Look 1'],
  [['Look 1', 'Look 3', undefined], 'Look 2'],
  [['Look 3', ' look 1 ', 'LOOK 2'], 'Look 4'],
])('the next name after %j is %s', (names, next) => {
  expect(
    nextUniqueName(
      names.map((name) => ({ name })),
      'name',
      'Look',
      ' ',
    ),
  ).toBe(next);
});

import { expect, test } from 'vitest';
import { mergeEdited } from './mergeEdited';

test.each([
  ['what was not edited stays as others have left it', 'abc', 'abc', 'cbd', 'cbd'],
  ['what others have added follows the edited keys', 'ba', 'ab', 'abc', 'bac'],
  ['what others have taken out stays out', 'cba', 'ab', 'a', 'ca'],
  ['what both have added comes once', 'abc', 'ab', 'abc', 'abc'],
])('%s', (_, wanted, before, now, merged) => {
  expect(mergeEdited([...wanted], [...before], [...now])).toEqual([...merged]);
});

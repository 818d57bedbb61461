import { expect, test } from 'vitest';
import { windowStorage } from '../foundation/storage/pageStorage';
import { isDeskKnown, noteDesk, recallDesk } from './knownDesk';

test('a desk is known after a reload and in a tab that was opened again, but not at the next start of the console', () => {
  const openPage = (isNewWindow: boolean, wasAway: boolean) => {
    if (isNewWindow) windowStorage.removeItem('vesko:desk-known');
    recallDesk(wasAway);
    return isDeskKnown();
  };
  expect(openPage(true, true)).toBe(false);
  noteDesk();
  expect([openPage(false, false), openPage(true, true), openPage(true, false), openPage(true, true)]).toEqual([
    true,
    true,
    false,
    false,
  ]);
});

/*
 * Runs both checks over mixed values; each place in the expected list answers the same place in
 * the input.
 */
import { expect, test } from 'vitest';
import { isDeviceOnline, isValidId } from './devicePageState';

test('an id is a number that is not negative, or a text', () => {
  expect([0, 'a', -1, '', undefined].map(isValidId)).toEqual([true, true, false, false, false]);
});

test('a record that does not say so is not online', () => {
  // The number 1 counts as online beside `true`, but other truthy values would not.
  expect([{ online: true }, { online: 1 }, { online: 0 }, {}].map(isDeviceOnline)).toEqual([true, true, false, false]);
});

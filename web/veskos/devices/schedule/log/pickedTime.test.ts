import { expect, test, vi } from 'vitest';
import { fromPicked, toPicked } from './pickedTime';

test('a time that the clock of this computer skips in spring can be shown and picked', () => {
  vi.stubEnv('TZ', 'Europe/Berlin');
  expect(new Date('2030-03-31T02:30:00').getHours()).toBe(3);
  const time = new Date('2030-03-31T02:30:00Z');
  expect(toPicked(time).format('HH:mm')).toBe('02:30');
  expect(fromPicked(toPicked(time).minute(45))).toEqual(new Date('2030-03-31T02:45:00Z'));
  vi.unstubAllEnvs();
});

import { expect, test } from 'vitest';
import type { SmallDesk } from '../stores/miniPageStore';
import { findDeskObstacle } from './findDeskObstacle';

test.each([
  [1, 1, undefined],
  [0, 1, 'del-current-device-msg'],
  [1, 2, 'device-upgrade-status'],
  [1, 40, 'device-capacity-switch-loading-tip'],
  // A desk in a state that the page does not know is busy too.
  [1, 46, 'device-is-busy'],
  [1, undefined, 'device-is-busy'],
])('a desk with online %s and status %s', (online, status, obstacle) => {
  expect(findDeskObstacle({ online, status } as SmallDesk)).toBe(obstacle);
});

import { expect, onTestFinished, test, vi } from 'vitest';
import { wantStills } from '../../device/echo/sourceStills';
import { startStills } from './takeStills';
import { openEchoConnect } from './VideoEchoManager';

vi.mock('./VideoEchoManager', () => ({ findEchoObstacle: () => undefined, openEchoConnect: vi.fn(() => () => {}) }));

test('devices whose streams never come take turns, so that each of the others gets its own', () => {
  vi.useFakeTimers();
  vi.stubGlobal('document', { hidden: false });
  onTestFinished(() => void vi.useRealTimers().unstubAllGlobals());
  for (const sn of ['A', 'B', 'C']) onTestFinished(wantStills(sn));
  onTestFinished(startStills());
  vi.advanceTimersByTime(35_000);
  expect(vi.mocked(openEchoConnect).mock.calls.flat()).toEqual(['A', 'B', 'C', 'A']);
});

import { expect, test } from 'vitest';
import { A, B, MAIN } from '../../../../../tests/support/liveLayers';
import { startLiveScreens } from '../../../../../tests/support/liveScreens';
import { readScreen } from '../../../screens/stores/screenStore';
import { toggleWallLock } from './wallCommands';

test('a lock reaches every device of a screen, and shows only where it was taken', async () => {
  const { service, device, toasts } = await startLiveScreens();
  const held = () => [A, B].map((sn) => device(sn).screenList.find(({ guid }) => guid === MAIN)?.lock ?? 0);
  const shown = () => readScreen(MAIN)?.deviceList.map(({ screenInfo }) => screenInfo.lock ?? 0);
  expect(shown()).toEqual([0, 0]);

  await toggleWallLock({ guid: MAIN, isLocked: false });
  expect([held(), shown()]).toEqual([
    [1, 1],
    [1, 1],
  ]);
  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'PUT screen/lock', sn: B, times: 1 });
  await toggleWallLock({ guid: MAIN, isLocked: true });
  expect([held(), shown(), toasts.length]).toEqual([[0, 1], [0, 1], 1]);
});

import { expect, test } from 'vitest';
import { A, B, MAIN } from '../../../../../tests/support/liveLayers';
import { startLiveScreens } from '../../../../../tests/support/liveScreens';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { readScreen } from '../../../screens/stores/screenStore';
import { buildWallScene } from '../diagram/wallScene';
import type { OpenWall } from './useOpenWall';
import { listWallCommands, TopologyEditOperation, toggleWallLock } from './wallCommands';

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

test('a new group of cabinets does not get the name of one that is there', async () => {
  const { device } = await startLiveScreens();
  const sn = 'SIM25116A';
  const readShare = () => useLedScreenStore.getState().ledScreenList.find((one) => one.sn === sn);
  await expect.poll(readShare).toBeDefined();
  const share = readShare() ?? expect.unreachable();
  const scene = buildWallScene({ shares: [share], cabinets: new Map([[sn, device(sn).cabinetList]]) });
  const readNames = () => device(sn).cabinetGroups.map(({ name }) => name);
  function makeGroup(at: number): void {
    const wall = {
      guid: share.guid,
      sn,
      scene,
      shares: [share],
      groups: device(sn).cabinetGroups,
    } as unknown as OpenWall;
    const cabinets = scene.cabinets.slice(at, at + 1);
    const items = listWallCommands(wall, cabinets, { point: { x: 0, y: 0 }, isAdding: false }) ?? [];
    const item = items.find((one) => one?.key === TopologyEditOperation.boxCombination);
    (item as unknown as { onClick(): void }).onClick();
  }
  // A cabinet that joins another group leaves its own, which ends when it is empty.
  for (const at of [0, 1, 0, 2]) {
    makeGroup(at);
    await expect.poll(() => device(sn).cabinetGroups.at(-1)?.cabinetIDs).toEqual([scene.cabinets[at]?.cabinetID]);
  }
  expect(new Set(readNames()).size).toBe(readNames().length);
});

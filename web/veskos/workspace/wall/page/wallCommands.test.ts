import { expect, onTestFinished, test, vi } from 'vitest';
import { A, B, MAIN } from '../../../../../tests/support/liveLayers';
import { startLiveScreens } from '../../../../../tests/support/liveScreens';
import { readShare } from '../../../../../tests/support/readShare';
import { rect } from '../../../../../tests/support/rect';
import { askOperator } from '../../../api/changes/askOperator';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { CabinetDisplayMode } from '../../../foundation/enums/cabinets';
import { formatMessage } from '../../../foundation/messages/lookup';
import { readScreen } from '../../../screens/stores/screenStore';
import { buildWallScene, type WallCabinet, type WallScene } from '../diagram/wallScene';
import { emptyPlacesAtom } from '../edit/emptyPlaces';
import type { OpenWall } from './useOpenWall';
import {
  copyCabinets,
  deleteSelected,
  listWallCommands,
  pasteCabinets,
  TopologyEditOperation,
  toggleWallLock,
  toMenuPlace,
} from './wallCommands';

vi.mock('../../../api/changes/askOperator', () => ({ askOperator: vi.fn(async () => false) }));

interface Item {
  key: string;
  onClick?(): void;
  children?: Item[];
}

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

test('a new group of cabinets does not get the name of one that is there, and a joined one keeps its own', async () => {
  const { device, readSent, other } = await startLiveScreens();
  const sn = 'SIM25116A';
  const readShare = () => useLedScreenStore.getState().ledScreenList.find((one) => one.sn === sn);
  await expect.poll(readShare).toBeDefined();
  const share = readShare() ?? expect.unreachable();
  const scene = buildWallScene({ shares: [share], cabinets: new Map([[sn, device(sn).cabinetList]]) });
  const readNames = () => device(sn).cabinetGroups.map(({ name }) => name);
  function listItems(at: number) {
    const wall = {
      guid: share.guid,
      sn,
      scene,
      shares: [share],
      groups: device(sn).cabinetGroups,
    } as unknown as OpenWall;
    const cabinets = scene.cabinets.slice(at, at + 1);
    return (listWallCommands(wall, cabinets, { point: { x: 0, y: 0 } }) ?? []) as unknown as Item[];
  }
  const findItem = (at: number, key: TopologyEditOperation) =>
    listItems(at).find((one) => one.key === key) ?? expect.unreachable();
  // A cabinet that joins another group leaves its own, which ends when it is empty.
  for (const at of [0, 1, 0, 2]) {
    findItem(at, TopologyEditOperation.boxCombination).onClick?.();
    await expect.poll(() => device(sn).cabinetGroups.at(-1)?.cabinetIDs).toEqual([scene.cabinets[at]?.cabinetID]);
  }
  expect(new Set(readNames()).size).toBe(readNames().length);

  const [group = expect.unreachable()] = device(sn).cabinetGroups;
  const join = findItem(3, TopologyEditOperation.addToGroup).children?.[0] ?? expect.unreachable();
  // Another console adds a cabinet meanwhile, of which no report tells.
  const idAt = (at: number) => scene.cabinets[at]?.cabinetID ?? expect.unreachable();
  const grown = { ...group, cabinetIDs: [...group.cabinetIDs, idAt(4)] };
  other('PUT screen/cabinet-group', { sn, body: [grown] });
  const joined = { ...grown, cabinetIDs: [...grown.cabinetIDs, idAt(3)] };
  join.onClick?.();
  await expect.poll(() => device(sn).cabinetGroups[0]).toEqual(joined);
  expect(readSent('PUT screen/cabinet-group')).toEqual([[joined]]);
});

test('cabinets leave a wall that the audience sees only after a question', async () => {
  const { device, other } = await startLiveScreens();
  const sn = 'SIM25116A';
  const [share] = useLedScreenStore.getState().ledScreenList;
  if (!share) return expect.unreachable();
  const scene = buildWallScene({ shares: [share], cabinets: new Map([[sn, device(sn).cabinetList]]) });
  const countPlaced = () => device(sn).canvasList.flatMap(({ topologyList }) => topologyList).length;
  const all = countPlaced();
  const [first, second] = scene.cabinets;
  if (!first || !second) return expect.unreachable();

  await deleteSelected(share, [first]);
  expect(countPlaced()).toBe(all);
  vi.mocked(askOperator).mockResolvedValueOnce(true);
  await deleteSelected(share, [first]);
  expect([countPlaced(), vi.mocked(askOperator).mock.calls.length]).toEqual([all - 1, 2]);

  other('POST vexhub/screen/ftb', { body: { screenGuidList: [share.guid], ftb: { enable: 1, time: 0 } } });
  await expect.poll(() => readShare(readScreen(share.guid))?.ftb.enable).toBe(1);
  await deleteSelected(share, [second]);
  expect([countPlaced(), vi.mocked(askOperator).mock.calls.length]).toEqual([all - 2, 2]);
});

test('cabinets stay on a wall that another console locks while the operator is still asked', async () => {
  const { device, readSent, toasts } = await startLiveScreens();
  const sn = 'SIM25116A';
  const [share = expect.unreachable()] = useLedScreenStore.getState().ledScreenList;
  const scene = buildWallScene({ shares: [share], cabinets: new Map([[sn, device(sn).cabinetList]]) });
  const [cabinet = expect.unreachable()] = scene.cabinets;
  const wall = { guid: share.guid, sn, scene, groups: [] } as unknown as OpenWall;
  const place = { point: { x: 0, y: 0 }, cabinetKey: cabinet.key };
  const items = (listWallCommands(wall, [cabinet], place) ?? []) as unknown as Item[];
  for (const key of [TopologyEditOperation.delete, TopologyEditOperation.deleteConnection]) {
    await toggleWallLock({ guid: share.guid, isLocked: true });
    vi.mocked(askOperator).mockImplementationOnce(async () => {
      await toggleWallLock({ guid: share.guid, isLocked: false });
      return true;
    });
    const { onClick = expect.unreachable } = items.find((item) => item.key === key) ?? expect.unreachable();
    onClick();
    await expect.poll(() => toasts.splice(0), { message: key }).toEqual([expect.stringContaining('locked')]);
  }
  // A device with a part of the wall whose own lock is off would not refuse.
  expect(readSent('POST vexhub/screen/delete-topology')).toEqual([]);
});

test('a cabinet that another console hangs on another wall while the operator is still asked stays there', async () => {
  const { device, readSent } = await startLiveScreens();
  const sn = 'SIM25116A';
  const [share = expect.unreachable()] = useLedScreenStore.getState().ledScreenList;
  const scene = buildWallScene({ shares: [share], cabinets: new Map([[sn, device(sn).cabinetList]]) });
  vi.mocked(askOperator).mockImplementationOnce(async () => {
    useLedScreenStore.setState({
      ledScreenList: [
        { ...share, canvasInfoList: [] },
        { ...share, guid: 'another' },
      ],
    });
    return true;
  });
  await deleteSelected(share, scene.cabinets.slice(0, 1));
  expect(readSent('POST vexhub/screen/delete-topology')).toEqual([]);
});

test.each([
  ['the right of what hangs there', [rect(2000, 50, 100, 100)], { x: 180, y: 50 }],
  ['the corner of an empty canvas', [], { x: 0, y: 0 }],
])('copied cabinets are pasted at %s, also on a canvas beside others', async (_, cabinets, location) => {
  onTestFinished(() => emptyPlacesAtom.set([]));
  copyCabinets([rect(10, 10, 128, 128) as WallCabinet]);
  const scene = { cabinets, canvases: [{ ...rect(1920, 0, 1920, 1080), key: 'canvas' }] };
  await pasteCabinets({ guid: 'wall', scene } as unknown as OpenWall);
  expect(emptyPlacesAtom.get()).toMatchObject([{ location, size: { width: 128, height: 128 } }]);
});

test('an open menu never turns to another sub-screen or canvas, whatever comes to lie under its point', () => {
  const subScreens = [rect(0, 0, 800, 800), rect(0, 0, 200, 200)].map((area, at) => ({
    ...area,
    key: `A&${at}`,
    kind: 'subScreen',
    name: '',
  }));
  const canvases = [rect(0, 0, 800, 800), rect(800, 0, 800, 800)].map((area, at) => ({ ...area, key: `${at}` }));
  const scene = { areas: subScreens, canvases, cabinets: [], chains: [], find: () => undefined };
  const place = toMenuPlace(scene as unknown as WallScene, { point: { x: 100, y: 100 } });
  const listKeys = (change: object) =>
    listWallCommands({ groups: [], scene: { ...scene, ...change } } as unknown as OpenWall, [], place)
      ?.map((item) => item?.key)
      .filter((key) => key === 'sub-screen-delete' || key === 'swap-canvases');
  expect(listKeys({})).toEqual(['sub-screen-delete', 'swap-canvases']);
  // Another console deletes the small sub-screen, and puts two other canvases in the place of these.
  expect(listKeys({ areas: subScreens.slice(0, 1) })).toEqual(['swap-canvases']);
  expect(listKeys({ canvases: canvases.map((one) => ({ ...one, key: `new ${one.key}` })) })).toEqual([
    'sub-screen-delete',
  ]);
});

test('the cabinets of a locked wall can still be made black or frozen, as in the panel beside it', () => {
  const [cabinet] = [{ ...rect(0, 0, 100, 100), key: 'A_1', sn: 'A', cabinetID: 1 } as WallCabinet];
  const scene = { areas: [], canvases: [], cabinets: [cabinet], chains: [], find: () => cabinet };
  const wall = { sn: 'A', groups: [], scene, obstacle: 'The layout is locked.' } as unknown as OpenWall;
  const items = listWallCommands(wall, [cabinet], { point: { x: 0, y: 0 } }) as { key: string; disabled?: boolean }[];
  const isBarred = (key: string) => items.find((item) => item.key === key)?.disabled;
  expect(['black-screen', 'freeze', 'copy', 'rotate', 'delete'].map(isBarred)).toEqual([
    false,
    false,
    false,
    true,
    true,
  ]);
});

test('black cabinets can be lit from the menu while one of them is without power', () => {
  const cabinetDisplayParam = { displayMode: CabinetDisplayMode.Black };
  const [dark, gone] = [{ cabinetDisplayParam }, undefined].map(
    (record, at) => ({ ...rect(0, 0, 100, 100), key: `A_${at}`, sn: 'A', cabinetID: at, record }) as WallCabinet,
  );
  if (!dark || !gone) expect.unreachable();
  const scene = { areas: [], canvases: [], cabinets: [dark, gone], chains: [], find: () => dark };
  const wall = { sn: 'A', groups: [], scene } as unknown as OpenWall;
  const items = listWallCommands(wall, [dark, gone], { point: { x: 0, y: 0 } });
  const label = formatMessage({ id: 'wall-end-black' });
  expect(items).toContainEqual(expect.objectContaining({ key: TopologyEditOperation.blackScreen, label }));
});

test('the menu of an empty canvas begins with a command', () => {
  copyCabinets([rect(0, 0, 100, 100) as WallCabinet]);
  const scene = { areas: [], canvases: [], cabinets: [], chains: [], find: () => undefined };
  const wall = { sn: 'A', groups: [], scene } as unknown as OpenWall;
  const keys = listWallCommands(wall, [], { point: { x: 0, y: 0 } })?.map((item) => item?.key);
  expect(keys).toEqual([TopologyEditOperation.paste]);
});

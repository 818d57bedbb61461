import { expect, test, vi } from 'vitest';
import { emitReport, startLiveReports } from '../../../../../tests/support/liveReports';
import { askOperator } from '../../../api/changes/askOperator';
import type { EndpointName } from '../../../api/contract/index';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { endTerm } from '../../../api/stores/terms';
import { QuickTopologyType } from '../../../foundation/enums/cabinets';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import { OnOff } from '../../../foundation/enums/screen';
import { getCurrentProjectId } from '../../../foundation/stores/readDeviceSections';
import type { PlacedCabinet } from '../../../foundation/types/topology';
import { fetchLedScreenList } from '../../../screens/led/loadLedScreens';
import { changeScreenShares } from '../../../screens/model/changeScreenShares';
import { fillRectangle, finishSwiftLayout, listWaiting, startSwiftLayout, swiftLayoutAtom } from './swiftLayout';
import {
  type CabinetIds,
  listUnsentCanvases,
  moveWallCabinets,
  rewireCabinets,
  rotateCabinets,
  sendTopology,
  takeOffCabinets,
  unsentCanvasesAtom,
} from './wallEdits';

vi.mock('../../../api/changes/askOperator', () => ({ askOperator: vi.fn(async () => true) }));

const BOX = 'SIM25116A';
const WALL = `${BOX}-1`;

test('a refused move goes back, and what moves while the topology is sent is still to be sent', async () => {
  const { service, device } = await startLiveReports();
  const shares = () => useLedScreenStore.getState().ledScreenList.filter(({ sn }) => sn === BOX);
  await expect.poll(shares).not.toEqual([]);
  const firstOf = (canvases = shares().flatMap(({ canvasInfoList }) => canvasInfoList)) => canvases[0]?.topologyList[0];
  const before = firstOf();
  const ids = new Map([[BOX, [before?.cabinetID ?? 0]]]);

  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'POST vexhub/screen/update-topology', times: 1 });
  expect(await moveWallCabinets(WALL, ids, { x: 7, y: 0 })).toBe(false);
  expect([firstOf(), unsentCanvasesAtom.get().size]).toEqual([before, 0]);

  expect(await moveWallCabinets(WALL, ids, { x: 7, y: 0 })).toBe(true);
  expect(device(BOX).canvasList[0]?.topologyList[0]?.cabinetPosition.x).toBe((before?.cabinetPosition.x ?? 0) + 7);
  const sending = sendTopology(BOX);
  await moveWallCabinets(WALL, ids, { x: -7, y: 0 });
  expect(await sending).toBe(true);
  expect(unsentCanvasesAtom.get().size).toBe(1);
  await expect.poll(() => sendTopology(BOX)).toBe(true);
  expect(unsentCanvasesAtom.get().size).toBe(0);
});

test('a turn that was lost does not count as made because another console has moved a cabinet', async () => {
  const { service, send } = await startLiveReports();
  const listPlaces = () =>
    useLedScreenStore.getState().ledScreenList.find(({ sn }) => sn === BOX)?.canvasInfoList[0]?.topologyList ?? [];
  await expect.poll(() => listPlaces().length).toBeGreaterThan(1);
  const [first = 0, other = 0] = listPlaces().map(({ cabinetID }) => cabinetID);
  service.faults.add({ kind: 'disconnect', endpoint: 'POST vexhub/screen/cabinet-rotation', times: 1 });
  const turning = rotateCabinets(WALL, new Map([[BOX, [first]]]), 90);
  const list = [{ sn: BOX, cabinetIDs: [other], netPortIDs: [], canvasIDs: [] }];
  send(BOX, 'POST vexhub/screen/update-topology', [{ guidList: [], list, relativePosition: { x: 3, y: 0 } }]);
  expect(await turning).toBe(false);
});

test.each<[string, () => void]>([
  ['another console has locked the wall', () => changeScreenShares(BOX, (share) => ({ ...share, lock: OnOff.on }))],
  [
    'the update of its device has begun',
    () => emitReport(BOX, DeviceReportTag.BLOCK_STATUS_TAG, { sn: BOX, status: DeviceBusinessState.underUpgrade }),
  ],
])('a cabinet that is dropped after %s stays where it was', async (_, happen) => {
  const { readSent } = await startLiveReports();
  const firstOf = () =>
    useLedScreenStore.getState().ledScreenList.find(({ sn }) => sn === BOX)?.canvasInfoList[0]?.topologyList[0];
  await expect.poll(firstOf).toBeDefined();
  happen();
  expect(await moveWallCabinets(WALL, new Map([[BOX, [firstOf()?.cabinetID ?? 0]]]), { x: 7, y: 0 })).toBe(false);
  expect(readSent('POST vexhub/screen/update-topology')).toEqual([]);
});

test.each<[string, EndpointName, (ids: CabinetIds) => Promise<boolean>]>([
  ['moved', 'POST vexhub/screen/update-topology', (ids) => moveWallCabinets(WALL, ids, { x: 7, y: 0 })],
  ['turned', 'POST vexhub/screen/cabinet-rotation', (ids) => rotateCabinets(WALL, ids, 90)],
  [
    'rewired',
    'POST vexhub/screen/quick-topology',
    (ids) => rewireCabinets(WALL, ids, QuickTopologyType.bottomLeftByColumns),
  ],
  ['taken off', 'POST vexhub/screen/delete-topology', (ids) => takeOffCabinets(WALL, ids)],
])('a chosen cabinet that another console has hung on another wall since is not %s', async (_, endpoint, change) => {
  const { readSent } = await startLiveReports();
  const readShare = () => useLedScreenStore.getState().ledScreenList.find(({ sn }) => sn === BOX);
  await expect.poll(readShare).toBeDefined();
  const share = readShare() ?? expect.unreachable();
  const [canvas = expect.unreachable()] = share.canvasInfoList;
  const [left = expect.unreachable(), other = expect.unreachable()] = canvas.topologyList;
  const hang = (guid: string, topologyList: PlacedCabinet[]) => ({
    ...share,
    guid,
    canvasInfoList: [{ ...canvas, topologyList }],
  });
  useLedScreenStore.setState({ ledScreenList: [hang(WALL, [other]), hang('another', [left])] });
  const chosen = { [BOX]: [left.cabinetID, other.cabinetID], SIM25116L: [1] };
  void change(new Map(Object.entries(chosen)));
  await expect.poll(() => JSON.stringify(readSent(endpoint))).toContain(`"cabinetIDs":[${other.cabinetID}]`);
  // A device without a cabinet on this wall is not named.
  expect(JSON.stringify(readSent(endpoint))).not.toContain('SIM25116L');
});

// The empty places that were moved with the cabinets would otherwise go back without them.
test('a move that its device has taken counts as made though its project closes before the answer', async () => {
  const { service, readSent } = await startLiveReports();
  const firstOf = () =>
    useLedScreenStore.getState().ledScreenList.find(({ sn }) => sn === BOX)?.canvasInfoList[0]?.topologyList[0];
  await expect.poll(firstOf).toBeDefined();
  service.faults.add({ kind: 'delay', delayMs: 300, endpoint: 'POST vexhub/screen/update-topology', times: 1 });
  const move = moveWallCabinets(WALL, new Map([[BOX, [firstOf()?.cabinetID ?? 0]]]), { x: 7, y: 0 });
  await expect.poll(() => readSent('POST vexhub/screen/update-topology')).toHaveLength(1);
  endTerm('');
  expect(await move).toBe(true);
});

test('reading the walls does not take back a move that is still on its way', async () => {
  const { service, device } = await startLiveReports();
  const firstOf = () =>
    useLedScreenStore.getState().ledScreenList.find(({ sn }) => sn === BOX)?.canvasInfoList[0]?.topologyList[0];
  await expect.poll(firstOf).toBeDefined();
  const { cabinetID = 0, cabinetPosition: before = { x: 0, y: 0 } } = firstOf() ?? {};
  service.faults.add({ kind: 'delay', delayMs: 300, endpoint: 'POST vexhub/screen/update-topology', times: 1 });
  const move = moveWallCabinets(WALL, new Map([[BOX, [cabinetID]]]), { x: 7, y: 0 });
  await fetchLedScreenList();
  expect(device(BOX).canvasList[0]?.topologyList[0]?.cabinetPosition).toEqual(before);
  expect(firstOf()?.cabinetPosition.x).toBe(before.x + 7);
  expect(await move).toBe(true);
  await fetchLedScreenList();
  expect(firstOf()?.cabinetPosition.x).toBe(before.x + 7);
});

test('a changed canvas that is gone or of another project does not keep the others from being sent', async () => {
  const { device } = await startLiveReports();
  await expect.poll(() => useLedScreenStore.getState().ledScreenList.some(({ sn }) => sn === BOX)).toBe(true);
  const [canvas] = device(BOX).canvasList;
  const { canvasID: canvasId = 0 } = canvas ?? {};
  const projectId = getCurrentProjectId();
  const ofOther = { deviceSn: BOX, canvasId, projectId: 'another' };
  const changed = [{ ...ofOther, projectId }, { ...ofOther, projectId, canvasId: 99 }, ofOther];
  unsentCanvasesAtom.set(new Map(changed.map((one, at) => [`${at}`, one])));
  expect(await sendTopology(BOX)).toBe(true);
  expect([...unsentCanvasesAtom.get().values()]).toEqual([ofOther]);
  expect(listUnsentCanvases(unsentCanvasesAtom.get(), BOX)).toEqual([]);
});

test('a cabinet that hung turned hangs upright after a swift layout, as that has shown it', async () => {
  const { device, untilReported } = await startLiveReports();
  const readShare = () => useLedScreenStore.getState().ledScreenList.find(({ sn }) => sn === BOX);
  const readPlace = () => readShare()?.canvasInfoList[0]?.topologyList[0];
  await expect.poll(readPlace).toBeDefined();
  const { cabinetID = 0, cabinetSize } = readPlace() ?? {};
  await rotateCabinets(WALL, new Map([[BOX, [cabinetID]]]), 90);
  await expect.poll(() => readPlace()?.angle).toBe(90);
  await untilReported(BOX);

  const [share, canvasID] = [readShare() ?? expect.unreachable(), device(BOX).canvasList[0]?.canvasID ?? 0];
  startSwiftLayout(BOX, [canvasID]);
  const layout = swiftLayoutAtom.get() ?? expect.unreachable();
  const [first] = listWaiting(layout, device(BOX).cabinetList);
  expect(first?.cabinetID).toBe(cabinetID);
  swiftLayoutAtom.set(fillRectangle(layout, canvasID, { x: 0, y: 0, width: 1, height: 1 }, first ? [first] : []));
  // The other cabinets would go dark before the audience.
  const before = device(BOX).canvasList[0]?.topologyList.length ?? 0;
  vi.mocked(askOperator).mockResolvedValueOnce(false);
  expect(await finishSwiftLayout(share)).toBe(false);
  const names = [expect.stringContaining(`${before - 1}`)];
  expect(askOperator).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ names }));
  expect([device(BOX).canvasList[0]?.topologyList.length, swiftLayoutAtom.get()?.placed.length]).toEqual([before, 1]);

  expect(await finishSwiftLayout(share)).toBe(true);
  await expect
    .poll(() => device(BOX).canvasList[0]?.topologyList)
    .toMatchObject([{ cabinetID, cabinetSize, angle: 0 }]);
});

test('a cabinet that another console has hung elsewhere stays there when a swift layout is finished', async () => {
  const { service, device, send } = await startLiveReports();
  const readShare = () => useLedScreenStore.getState().ledScreenList.find(({ sn }) => sn === BOX);
  const listOn = (canvases = readShare()?.canvasInfoList) =>
    canvases?.map(({ topologyList }) => topologyList.map(({ cabinetID }) => cabinetID));
  service.happen(({ getDevice }) => {
    const { canvasList } = getDevice(BOX);
    const [canvas = expect.unreachable()] = canvasList;
    canvasList.push({ ...canvas, canvasID: 2, canvasIndex: 1, topologyList: [] });
  });
  await fetchLedScreenList();
  await expect.poll(() => listOn()?.[1]).toEqual([]);

  startSwiftLayout(BOX, [1]);
  const layout = swiftLayoutAtom.get() ?? expect.unreachable();
  const drawn = listWaiting(layout, device(BOX).cabinetList).slice(0, 2);
  swiftLayoutAtom.set(fillRectangle(layout, 1, { x: 0, y: 0, width: 384, height: 180 }, drawn));
  const [kept = 0, hung = 0] = drawn.map(({ cabinetID }) => cabinetID);
  const topologyList = [{ cabinetID: hung, cabinetPosition: { x: 0, y: 0 } }];
  send(BOX, 'POST screen/cabinets/topology', [{ sn: BOX, canvasIDs: [2], topologyList }]);
  await expect.poll(() => listOn()?.[1]).toEqual([hung]);
  expect(await finishSwiftLayout(readShare() ?? expect.unreachable())).toBe(true);
  expect(listOn(device(BOX).canvasList)).toEqual([[kept], [hung]]);
});

test('cabinets that are gone by the end of a swift layout do not keep the others from their places', async () => {
  const { service, device } = await startLiveReports();
  const readShare = () => useLedScreenStore.getState().ledScreenList.find(({ sn }) => sn === BOX);
  await expect.poll(readShare).toBeDefined();
  const finish = () => finishSwiftLayout(readShare() ?? expect.unreachable());
  startSwiftLayout(BOX, [1]);
  const layout = swiftLayoutAtom.get() ?? expect.unreachable();
  const drawn = listWaiting(layout, device(BOX).cabinetList).slice(0, 2);
  swiftLayoutAtom.set(fillRectangle(layout, 1, { x: 1000, y: 0, width: 384, height: 180 }, drawn));
  const [goneDrawn, kept] = drawn.map(({ cabinetID }) => cabinetID);
  const goneUndrawn = device(BOX).canvasList[0]?.topologyList.at(-1)?.cabinetID;
  const gone = [goneDrawn, goneUndrawn];
  service.happen(({ getDevice }) => {
    const box = getDevice(BOX);
    box.cabinetList = box.cabinetList.filter(({ cabinetID }) => !gone.includes(cabinetID));
  });
  // The device refuses them, which is how the page learns of them here.
  expect([await finish(), swiftLayoutAtom.get()?.placed.length]).toEqual([false, 2]);
  await expect.poll(finish).toBe(true);
  const places = device(BOX).canvasList[0]?.topologyList.filter(({ cabinetID }) => !gone.includes(cabinetID));
  expect(places).toMatchObject([{ cabinetID: kept, cabinetPosition: { x: 1000 + (drawn[0]?.width ?? 0) } }]);
});

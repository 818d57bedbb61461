/*
 * Checks how canvases, cabinet records and empty places are joined into one scene, and what can
 * then be asked of it: places, cables, overlaps and the sub-screen under a point. Most tests read
 * one scene that is built once from the fixtures below, so a changed number there moves several
 * expectations. The selection test also writes to the LED screen store, which is shared state.
 */
import { expect, test } from 'vitest';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { OnOff } from '../../../foundation/enums/screen';
import type { CabinetRecord } from '../../../foundation/types/cabinet';
import type { CanvasInfo, LedScreenShare, NetPortRecord } from '../../../foundation/types/topology';
import { listSelected, selectOnWall, toSelectedKeys } from '../edit/wallSelection';
import { buildWallScene, findOverlapping, findSubScreen, toCabinetKey } from './wallScene';

const place = (cabinetID: number, x: number) => ({
  cabinetID,
  cabinetPosition: { x, y: 0 },
  cabinetSize: { width: 100, height: 50 },
  angle: 0,
});

/**
 * The canvas starts at x 1000, so a scene that forgot to add the canvas position would fail.
 * Cabinet 4 spans 160 to 260 and so overlaps both cabinet 2 (100 to 200) and cabinet 3 (250 to
 * 350). Cabinet 3 also passes the right edge at 300.
 */
const canvas: CanvasInfo = {
  canvasID: 1,
  slotID: 0,
  canvasIndex: 0,
  canvasPosition: { x: 1000, y: 0 },
  isOnline: true,
  canvasSize: { canvasWidth: 300, canvasHeight: 200, maxFrameRate: 60, isCustomResolution: OnOff.off },
  realCabinetRect: { width: 0, height: 0 },
  correctCabinetRect: { x: 0, y: 0, width: 0, height: 0 },
  topologyList: [place(1, 0), place(2, 100), place(3, 250), place(4, 160)],
};
const share: LedScreenShare = {
  guid: 'wall',
  sn: 'A',
  screenId: 1,
  canvasInfoList: [canvas],
  netPortList: [],
  subScreenList: [
    {
      id: 7,
      screenGuid: 'wall',
      general: { name: 'Left' },
      window: { x: 0, y: 0, width: 10, height: 10 },
      cabinetInfo: [],
    },
  ],
};
/**
 * The cast is needed because only the fields that the scene reads are filled in.
 */
const record = (cabinetID: number, netportID: number, cabinetIndex: number) =>
  ({
    cabinetID,
    netportID,
    cabinetIndex,
    slotID: 0,
    cabinetIdObj: { slotId: 0, connectorId: netportID - 1 },
  }) as CabinetRecord;

/**
 * Cabinet 4 is placed on the canvas but gets no record here. The canvas key of the empty place
 * must equal what `toCanvasKey` gives for this device and canvas, or the place would be skipped.
 */
const scene = buildWallScene({
  shares: [share],
  cabinets: new Map([['A', [record(1, 1, 1), record(2, 1, 0), record(3, 2, 0)]]]),
  emptyPlaces: [{ key: 'free', canvasKey: 'screenA&1', x: 0, y: 100, width: 100, height: 50 }],
});

test('cabinets lie where their canvas lies, empty places behind them, and the one without a record is away', () => {
  expect(scene.cabinets.map(({ key, x, record }) => [key, x, Boolean(record)])).toEqual([
    ['free', 1000, false],
    ['A_1', 1000, true],
    ['A_2', 1100, true],
    ['A_3', 1250, true],
    ['A_4', 1160, false],
  ]);
  // At 1150 only cabinet 2 is hit, since cabinet 4 starts at 1160. Lower down, at y 120, the
  // cabinets have ended and the empty place reaches only to x 1100.
  expect(scene.index.findAt({ x: 1150, y: 10 })?.key).toBe('A_2');
  expect(scene.index.findAt({ x: 1150, y: 120 })).toBeUndefined();
  expect(scene.areas).toMatchObject([{ name: 'Left', x: 1000 }]);
});

test('a cable runs by the numbers of its cabinets, which their names tell', () => {
  // Cabinet 2 has index 0 and cabinet 1 has index 1 on the same port, so the cable order is the
  // reverse of the topology order. Cabinet 4 is in no chain, as its port is unknown.
  expect(scene.chains.map(({ cabinets }) => cabinets.map(({ key }) => key))).toEqual([['A_2', 'A_1'], ['A_3']]);
  // With a port index of 8 the name starts with 9, while without a port record the port id 1 is
  // used. Index 1 on the cable gives the 2 in both.
  const ofSecondCard = { ...share, netPortList: [{ netportID: 1, netportIndex: 8 } as NetPortRecord] };
  const [named] = buildWallScene({ shares: [ofSecondCard], cabinets: new Map([['A', [record(1, 1, 1)]]]) }).cabinets;
  expect([scene.find(toCabinetKey('A', 1))?.portPlace, named?.portPlace]).toEqual(['1-2', '9-2']);
});

test('overlaps and what reaches out of the canvas are found', () => {
  // Cabinet 1 ends at 1100, just where cabinet 2 begins, and sharing an edge is no overlap.
  expect([...findOverlapping(scene)].sort()).toEqual(['A_2', 'A_3', 'A_4']);
  expect(scene.canvases[0]?.exceeding).toEqual({ x: 1250, y: 0, width: 100, height: 50 });
});

test('chosen cabinets keep the order in which they were chosen', () => {
  selectOnWall(['A_3', 'A_1'].flatMap((key) => scene.find(key) ?? []));
  const { currentCabinetIdsMap, currentEmptyCabinetIds } = useLedScreenStore.getState();
  const selected = listSelected(scene, toSelectedKeys(currentCabinetIdsMap, currentEmptyCabinetIds));
  expect(selected.map(({ key }) => key)).toEqual(['A_3', 'A_1']);
});

test('a click on sub-screens that lie over one another means the smallest, whichever was made first', () => {
  const subScreen = (id: number, x: number, width: number) => ({
    id,
    screenGuid: 'wall',
    general: { name: `${id}` },
    cabinetInfo: [],
    window: { x, y: 0, width, height: 100 },
  });
  const subScreenList = [subScreen(1, 0, 100), subScreen(2, 20, 30), subScreen(3, 0, 200)];
  const { areas } = buildWallScene({ shares: [{ ...share, subScreenList }], cabinets: new Map() });
  // Windows are measured from the corner of the screen, hence the 1000. At 30 all three match and
  // the areas are 10000, 3000 and 20000, so the second wins.
  const findAt = (x: number) => findSubScreen({ areas }, { x: 1000 + x, y: 50 })?.name;
  expect([10, 30, 150, 250].map(findAt)).toEqual(['1', '2', '3', undefined]);
});

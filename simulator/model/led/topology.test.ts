/*
 * Drives the simulated device through its requests and checks what happens to the cabinets on a
 * wall: moving, cabling, clearing, rotating, locking, grouping and lying under a sub-screen. Most
 * cases start from the same wall of 60 cabinets, each 192 by 180, in 10 columns of 6. The ids run
 * down the columns, so 1001 is at 0,0, 1002 at 0,180 and 1007 at 192,0. The helpers ask the model
 * again at each call, so a check after a request sees the new state.
 */
import { expect, test } from 'vitest';
import { startModel } from '../../../tests/support/modelBench';
import { QuickTopologyType } from '../../../web/veskos/foundation/enums/cabinets';
import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { CABINET_WORK_MS } from './workOnCabinets';

const sn = 'SIM25116A';
const guid = `${sn}-1`;
/**
 * Builds a selection that names cabinets by id on the first device. The other ways to select, by
 * guid, port or canvas, stay empty.
 */
const select = (...cabinetIDs: number[]) => ({
  guidList: [],
  list: [{ sn, cabinetIDs, netPortIDs: [], canvasIDs: [] }],
});

function startWall() {
  const model = startModel();
  const share = () => model.send('GET vexhub/screen/topology', { query: { guids: [guid] } }).data[0];
  const canvas = () => share()?.canvasInfoList[0];
  const placed = (id: number) => canvas()?.topologyList.find(({ cabinetID }) => cabinetID === id);
  // Gives places as text such as "192,0", in the order of the ids asked for. A cabinet without a
  // place gives an empty text instead of an error.
  const placesOf = (...ids: number[]) => ids.map((id) => Object.values(placed(id)?.cabinetPosition ?? {}).join());
  // The offset is added to the present place, so two moves add up. The number 7 must come back in
  // the header of the report.
  const move = (id: number, x: number, y = 0) =>
    model.send('POST vexhub/screen/update-topology', { body: [{ ...select(id), relativePosition: { x, y } }], seq: 7 });
  return { ...model, share, canvas, placed, placesOf, move };
}

test('each box fills its screen with cabinets on twenty ports', () => {
  const { send, device } = startModel();
  const shares = send('GET vexhub/screen/topology').data;
  expect(shares.map((share) => share.sn)).toEqual([sn, 'SIM25116B']);
  for (const { sn, canvasInfoList, netPortList } of shares) {
    expect(canvasInfoList).toMatchObject([{ realCabinetRect: { width: 1920, height: 1080 } }]);
    // A set compares objects by identity, so the places are turned into text first. A size of 60
    // then proves that no two cabinets share a place.
    expect(new Set(canvasInfoList[0]?.topologyList.map((one) => JSON.stringify(one.cabinetPosition))).size).toBe(60);
    expect(netPortList.map(({ useRatio }) => useRatio)).toEqual(Array(20).fill(16));
    expect(device(sn).screenList[0]?.canvasInfoList).toEqual(canvasInfoList);
  }
});

test('a move is reported with its number and shows in the screen record and the cabinet list', () => {
  const { move, device, canvas, send } = startWall();
  // Cabinet 1060 is the last one, at 1728,900. Moved by 20 it starts at 1748 and ends at 1748 +
  // 192 = 1940, which is the new width of the canvas. The order of the reports counts too: the
  // move comes before the rectangle.
  expect(move(1060, 20).reports).toMatchObject([
    { tag: DeviceReportTag.cabinetMoveTag, header: { sn, seq: 7 }, body: [{ sn, canvasID: 1 }] },
    {
      tag: DeviceReportTag.canvasCabinetRectTag,
      body: [{ canvasId: 1, realCabinetRect: { width: 1940, height: 1080 } }],
    },
  ]);
  expect(device(sn).screenList[0]?.canvasInfoList).toEqual([canvas()]);
  expect(send('GET cabinet/info-v2', { sn }).data.at(-1)?.cabinetPosition).toEqual({ x: 1748, y: 900 });
  // This puts cabinet 1001 at x -5, left of the canvas origin, and the expected width is then
  // negative.
  move(1001, -5);
  expect(canvas()?.realCabinetRect.width).toBeLessThan(0);
});

// The places are listed for 1001, 1002, 1007 and 1008, which is the order of the cable. By rows
// from the top left it runs right along the first row, drops to 192,180 and comes back to 0,180.
test.for([
  [QuickTopologyType.topLeftByRows, ['0,0', '192,0', '192,180', '0,180']],
  [QuickTopologyType.bottomRightByRows, ['192,180', '0,180', '0,0', '192,0']],
  [QuickTopologyType.topRightByColumns, ['192,0', '192,180', '0,180', '0,0']],
] as const)('quick topology %s winds the cable through %j', ([quickTopologyType, places]) => {
  const { send, placesOf } = startWall();
  // The ids are sent out of order on purpose: the result must follow the cabinets and not the
  // order of the selection.
  send('POST vexhub/screen/quick-topology', { body: { ...select(1008, 1001, 1007, 1002), quickTopologyType } });
  expect(placesOf(1001, 1002, 1007, 1008)).toEqual(places);
});

test('a cleared wall is laid out again, by ports and one by one', () => {
  const { send, canvas, share, placesOf } = startWall();
  // A guid with an empty list selects the whole screen.
  send('POST vexhub/screen/delete-topology', { body: { guidList: [guid], list: [] } });
  expect(canvas()).toMatchObject({ topologyList: [], realCabinetRect: { width: 0, height: 0 } });

  const list = [{ sn, cabinetIDs: [], netPortIDs: [2], canvasIDs: [] }];
  // Port 2 carries three cabinets, 1004 to 1006. One row of two columns has room for two, so the
  // request fails, while two by two has room for all three.
  expect(send('POST vexhub/screen/topology-layout', { body: { list, layout: { row: 1, column: 2 } } }).code).not.toBe(
    0,
  );
  send('POST vexhub/screen/topology-layout', { body: { list, layout: { row: 2, column: 2 } } });
  expect(share()?.netPortList.slice(0, 2)).toMatchObject([{ useRatio: 0 }, { useRatio: 16 }]);
  // Cabinet 1001 has no place at this point and 1004 has one from the layout. The same request
  // must add the first and move the second, which leaves four cabinets on the canvas.
  const topologyList = [1001, 1004].map((cabinetID, index) => ({
    cabinetID,
    cabinetPosition: { x: 500, y: index * 200 },
  }));
  send('POST screen/cabinets/topology', { sn, body: [{ sn, canvasIDs: [1], topologyList }] });
  expect(placesOf(1001, 1004, 1005, 1006)).toEqual(['500,0', '500,200', '192,0', '0,180']);
  expect(canvas()?.topologyList).toHaveLength(4);
});

test('the topology of canvases is reported once for each device', () => {
  const { send } = startWall();
  // The first device is named twice with the same canvas, yet one report with one entry is
  // expected for it.
  const body = [sn, 'SIM25116B', sn].map((box) => ({ sn: box, canvasIDs: [1] }));
  expect(send('POST vexhub/screen/canvas/topology', { body }).reports).toMatchObject(
    [sn, 'SIM25116B'].map((box) => ({ tag: DeviceReportTag.cabinetMoveTag, body: [{ sn: box, canvasID: 1 }] })),
  );
});

test('a rotation holds the device, refuses a second one and ends free', () => {
  const { send, advance, device, placed } = startWall();
  const rotate = () => send('POST vexhub/screen/cabinet-rotation', { body: { ...select(1001), angle: 90 } });
  expect(rotate().reports[0]?.body).toMatchObject({ status: DeviceBusinessState.isCabinetRotate });
  // The first rotation is still running, as no time has passed in the model, so the second gets an
  // error code.
  expect(rotate().code).toBe(8257);
  advance(CABINET_WORK_MS);
  // A quarter turn swaps the sides of the cabinet, from 192 by 180 to 180 by 192.
  expect(placed(1001)).toMatchObject({ angle: 90, cabinetSize: { width: 180, height: 192 } });
  expect(device(sn).baseInfo.status).toBe(DeviceBusinessState.businessFree);
});

test('a locked screen keeps its topology', () => {
  const { send, move, canvas } = startWall();
  const before = canvas();
  // Both devices have a screen with id 1. The guid belongs to the first device, so the second must
  // refuse the request.
  expect(send('PUT screen/lock', { sn: 'SIM25116B', body: { screenId: 1, lock: 1 }, headers: { guid } }).code).not.toBe(
    0,
  );
  send('PUT screen/lock', { sn, body: { screenId: 1, lock: 1 }, headers: { guid } });
  const refused = [
    move(1001, 5),
    send('POST vexhub/screen/delete-topology', { body: select(1001) }),
    send('POST vexhub/screen/cabinet-rotation', { body: { ...select(1001), angle: 90 } }),
  ];
  // The empty list of reports matters as much as the message: a refused request must not announce
  // a change.
  expect(refused).toMatchObject(Array(3).fill({ message: 'the screen is locked', reports: [] }));
  expect(canvas()).toEqual(before);
});

test('a cabinet is in one group, and a group ends with its last cabinet', () => {
  const { send } = startWall();
  const groups = () => send('GET vexhub/screen/cabinet-group', { query: { guid } }).data;
  const group = (name: string, ...cabinetIDs: number[]) => ({ deviceSn: sn, guid, name, color: '#f00', cabinetIDs });
  // Cabinet 1002 is named in both groups. The later group gets it, and it disappears from "Left".
  send('POST screen/cabinet-group', { sn, body: [group('Left', 1001, 1002), group('Top', 1002, 1003, 1004)] });
  expect(groups()).toMatchObject([group('Left', 1001), group('Top', 1002, 1003, 1004)]);

  const groupId = groups()[1]?.groupId ?? 0;
  send('PUT screen/cabinet-group', { sn, body: [{ deviceSn: sn, guid, groupId, name: 'Header' }] });
  // Cabinet 1001 is not in this group, so naming it here must leave "Left" as it is. Only 1003
  // goes.
  send('PUT screen/cabinet-group/remove', { sn, body: [{ groupId, cabinetIDs: [1003, 1001] }] });
  expect(groups()).toMatchObject([group('Left', 1001), group('Header', 1002, 1004)]);
  // Taking 1001 off the wall empties "Left", which ends that group. The request after it deletes
  // the other one.
  send('POST vexhub/screen/delete-topology', { body: select(1001) });
  send('DELETE screen/cabinet-group', { sn, body: [{ groupId }] });
  expect(groups()).toEqual([]);
});

test('a sub-screen knows the cabinets under its window, also after they move', () => {
  const { send, share, move } = startWall();
  // The width of 193 reaches one unit into the second column, so 1007 at x 192 counts. The height
  // of 180 stops where 1002 begins. After a move by 1, cabinet 1007 starts at 193 and merely
  // touches the window.
  const window = { x: 0, y: 0, width: 193, height: 180 };
  const { reports } = send('POST screen/view/create', { sn, body: { screenGuid: guid, window } });
  expect(reports).toMatchObject([
    { tag: DeviceReportTag.subScreenWindowTag, body: [{ window, general: { name: 'Sub-screen 1' } }] },
  ]);
  expect(share()?.subScreenList[0]?.cabinetInfo).toEqual([{ cabinetID: 1001 }, { cabinetID: 1007 }]);
  move(1007, 1);
  expect(share()?.subScreenList[0]?.cabinetInfo).toEqual([{ cabinetID: 1001 }]);
  const twin = send('POST screen/view/create', { sn, body: { screenGuid: guid, window, name: 'Sub-screen 1' } });
  expect(twin.message).toMatch(/name .* already exist/);

  const id = share()?.subScreenList[0]?.id ?? 0;
  // The request names no window, so the old one must stay.
  const renamed = send('POST screen/view/general', { sn, body: { id, general: { name: 'Logo' } } });
  expect(renamed.reports).toMatchObject([{ body: [{ id, window, general: { name: 'Logo' } }] }]);
});

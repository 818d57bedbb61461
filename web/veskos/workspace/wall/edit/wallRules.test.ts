/*
 * Checks the rules of wall editing as plain functions, without drawing the wall. The tables cover
 * which port groups may be wired quickly and in what order a dragged rectangle is filled. The
 * Swift Layout tests go one step further: they place waiting cabinets in such a rectangle and work
 * out which cabinets still wait. That last rule also reads the LED screen store, so the test that
 * fills the store empties its list again when it ends.
 */
import { describe, expect, it, onTestFinished, test } from 'vitest';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { QuickTopologyType as Type } from '../../../foundation/enums/cabinets';
import type { CabinetRecord } from '../../../foundation/types/cabinet';
import type { LedScreenShare } from '../../../foundation/types/topology';
import { checkSubArraysContinuous, type PortGroupEntry } from './portGroups';
import { fillRectangle, listWaiting, type SwiftLayout } from './swiftLayout';
import { windRectangle } from './windRectangle';

/**
 * Gives a place holding a receiving card, 192 by 180. A case names just what differs from it, so
 * the reason for its result can be read from its row.
 */
const entry = (index: number, more: Partial<PortGroupEntry> = {}): PortGroupEntry => ({
  index,
  w: 192,
  h: 180,
  nodeType: 'RecvCard',
  ...more,
});

// The second value of a row is the list of groups, each a list of entries. Order within a group
// does not matter, but the indexes must follow one another: 2, 0, 1 passes, while 0, 2 fails. One
// group that fails is enough to refuse them all, and so is having no group.
test.each([
  ['in any order', [[entry(2), entry(0), entry(1)]], true],
  ['a single cabinet', [[entry(0)]], false],
  ['a gap', [[entry(0), entry(2)]], false],
  ['another size', [[entry(0), entry(1, { w: 96 })]], false],
  ['empty places', [[entry(0, { nodeType: 'EmptyRecvCard' }), entry(1, { nodeType: 'EmptyRecvCard' })]], false],
  ['one bad group of two', [[entry(0), entry(1)], [entry(4)]], false],
  ['none', [], false],
])('quick connection of cabinets: %s', (_, groups, isAllowed) => {
  expect(checkSubArraysContinuous(groups)).toBe(isAllowed);
});

test.each([
  [Type.topLeftByRows, ['0,0', '10,0', '10,5', '0,5']],
  [Type.topRightByColumns, ['10,0', '10,5', '0,5', '0,0']],
  [Type.bottomRightByRows, ['10,5', '0,5', '0,0', '10,0']],
  [Type.bottomLeftByColumns, ['0,5', '0,0', '10,0', '10,5']],
])('the cable winds through a rectangle: %s', (type, places) => {
  // The area is deliberately no exact multiple of the size: 21 / 10 rounds to 2 columns and 9 / 5
  // rounds to 2 rows. Each case therefore has four places, and the second run goes back the way
  // the first one came.
  const points = windRectangle({ x: 0, y: 0, width: 21, height: 9 }, { width: 10, height: 5 }, type);
  expect(points.map(({ x, y }) => `${x},${y}`)).toEqual(places);
});

describe('Swift Layout', () => {
  const layout: SwiftLayout = { sn: 'A', canvasIds: [1], type: Type.topLeftByRows, placed: [] };
  const cabinet = (cabinetID: number, width = 10) => ({ cabinetID, width, height: 10 }) as CabinetRecord;

  it('fills a rectangle only with cabinets of one size, and no further than they reach', () => {
    const waiting = [cabinet(1), cabinet(2), cabinet(3, 20)];
    // The rectangle has room for three cabinets 10 wide. The third waiting one is 20 wide, so the
    // filling stops after two, at x 5 and 5 + 10 = 15.
    const filled = fillRectangle(layout, 1, { x: 5, y: 0, width: 30, height: 10 }, waiting);
    expect(filled.placed.map(({ cabinetID, cabinetPosition }) => [cabinetID, cabinetPosition.x])).toEqual([
      [1, 5],
      [2, 15],
    ]);
    // With nothing waiting the very same object comes back, not an equal copy, hence toBe.
    expect(fillRectangle(layout, 1, { x: 0, y: 0, width: 10, height: 10 }, [])).toBe(layout);
  });

  it('leaves out cabinets that have not told their size', () => {
    expect(listWaiting(layout, [cabinet(1, 0), cabinet(2)])).toEqual([cabinet(2)]);
  });

  it('takes no cabinets from another screen of the device', () => {
    onTestFinished(() => useLedScreenStore.setState({ ledScreenList: [] }));
    // Builds just the fields this test needs, which is why the cast goes through unknown. The
    // canvas is 2, while the layout covers canvas 1.
    const shareOf = (guid: string, sn: string, cabinetID: number) =>
      ({ guid, sn, canvasInfoList: [{ canvasID: 2, topologyList: [{ cabinetID }] }] }) as unknown as LedScreenShare;
    // Cabinet ids count per device. Cabinet 1 is taken on the device of the layout and drops out;
    // cabinet 2 is taken on another device, so the one with the same id here still waits.
    const ledScreenList = [shareOf('other', layout.sn, 1), shareOf('other', 'another device', 2)];
    useLedScreenStore.setState({ ledScreenList });
    expect(listWaiting(layout, [cabinet(1), cabinet(2)])).toEqual([cabinet(2)]);
  });
});

/*
 * Covers what happens to a cut layer when its fill layer gets a new window or is deleted. Both
 * devices use layer ids 1 and 2, so a match by id alone would pick up layers of the wrong device.
 */
import { describe, expect, it } from 'vitest';
import { rect } from '../../../../tests/support/rect';
import { OnOff } from '../../foundation/enums/screen';
import { addCutCompanionWindows, withCutCompanions } from './cutCompanions';

describe('a cut layer', () => {
  const cutFill = { enable: OnOff.on, relative: rect(10, 10, 50, 1) };
  const layers = [
    { sn: 'A', layerId: 1, cutId: 0, fillId: 0, cutFill: { ...cutFill, enable: OnOff.off } },
    { sn: 'A', layerId: 2, cutId: 0, fillId: 0, cutFill: { ...cutFill, enable: OnOff.off } },
    { sn: 'B', layerId: 1, cutId: 2, fillId: 0, cutFill },
    { sn: 'B', layerId: 2, cutId: 0, fillId: 1, cutFill },
  ];
  const entry = (sn: string, layerId: number) => ({ sn, layerId, window: rect(10, 20, 1000, 500) });

  it('follows the window of its own fill layer unless it has an entry already', () => {
    // The relative rectangle is in percent of the fill window: x is 10 + 10% of 1000 = 110 and y
    // is 20 + 10% of 500 = 70. The height of 1% would be 5 and is raised to 64.
    expect(addCutCompanionWindows([entry('A', 1), entry('B', 1)], layers).slice(2)).toEqual([
      { sn: 'B', layerId: 2, window: rect(110, 70, 500, 64) },
    ]);
    expect(addCutCompanionWindows([entry('B', 1), entry('B', 2)], layers)).toHaveLength(2);
    // With no enable value and an empty relative rectangle, there is no window to derive, so only
    // the given entry comes back.
    const untold = { sn: 'C', layerId: 2, fillId: 1, cutFill: { relative: rect(0, 0, 0, 0) } };
    expect(addCutCompanionWindows([entry('C', 1)], [untold])).toHaveLength(1);
  });

  it('is deleted with it, once and on its own device', () => {
    const deleted = (...items: [string, number][]) =>
      withCutCompanions(
        items.map(([sn, id]) => ({ sn, id })),
        layers,
      ).map(({ sn, layerId }) => `${sn}${layerId}`);
    expect(deleted(['A', 1], ['B', 1])).toEqual(['A1', 'B1', 'B2']);
    expect(deleted(['B', 1], ['B', 2])).toEqual(['B1', 'B2']);
  });
});

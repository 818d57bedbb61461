import { beforeAll, expect, test, vi } from 'vitest';
import { createRandom } from '../../../simulator/createRandom';
import { createLots } from '../../../tests/support/randomShow';
import { atHandSpeed, isRareAccident } from '../../../tests/support/virtual/coincidences';
import { drawShow } from '../../../tests/support/virtual/drawShow';
import { playShow } from '../../../tests/support/virtual/playShow';
import type { Step } from '../../../tests/support/virtual/Stage';
import { readShow, writeShow } from '../../../tests/support/virtual/showText';

vi.mock('../foundation/logging/logger');

// The first page of a process fills caches, and so takes another way than all later ones.
beforeAll(() => playShow([]));

// Each of these has much to do, and the faults are of many kinds.
test.each([2, 10, 13, 16, 17, 19, 22, 23])('a show with seed %i goes well', async (seed) => {
  const outcome = await playShow(drawShow(seed, 40));
  expect(outcome.fault, JSON.stringify(outcome, null, 1)).toBeUndefined();
});

const EDITS = ['create', 'move', 'order', 'source', 'delete'];
const SWITCHES = ['cut', 'take', 'load', 'save'];
const OTHERS = ['undo', 'tbar', 'freeze', 'black', 'mosaic', 'createScreen', 'renameScreen', 'deleteScreen'];

/**
 * Draws a long show in which two consoles do the same things, but that only one has an undo. In most cases the operator
 * waits for a switch to end.
 */
function drawTwoConsoles(seed: number): Step[] {
  const lots = createLots(createRandom(seed));
  return Array.from({ length: 80 }, () => {
    const by = lots.below(3) ? 'own' : 'other';
    const name = lots.pick(lots.below(2) ? EDITS : [...EDITS, ...SWITCHES, ...OTHERS]) ?? '';
    const isAwaited = SWITCHES.includes(name) && lots.below(4) > 0;
    return { by, name, lot: lots.below(100), waitMs: lots.below(80) + (isAwaited ? 1000 : 0) };
  });
}

test.each([1, 2, 29])('two consoles and reports in disorder, seed %i: the show goes well', async (seed) => {
  const disorder: Step = { by: 'fault', name: 'disorder', lot: seed, waitMs: 0 };
  const outcome = await playShow([disorder, ...drawTwoConsoles(seed)]);
  expect(outcome.fault, JSON.stringify(outcome, null, 1)).toBeUndefined();
});

test('a show goes the same way each time', async () => {
  const show = drawShow(17, 40);
  expect(await playShow(show)).toEqual(await playShow(show));
});

test.each([
  ['fault.strictDevices(0) +0 | fault.slowCommand(0) +0 | own.cut(0) +0 | own.take(0) +0', false],
  ['fault.slowCommand(0) +0 | own.cut(0) +0 | own.take(0) +0 | desk.cut(0) +0', true],
  ['fault.slowCommand(0) +0 | own.cut(0) +60 | own.take(0) +60 | desk.cut(0) +0', true],
  ['fault.slowCommand(0) +0 | own.cut(0) +300 | own.take(0) +300 | desk.cut(0) +0', false],
  ['fault.slowCommand(0) +0 | other.cut(0) +0 | fault.disconnect(0) +0 | own.cut(0) +0', true],
  ['other.cut(0) +300 | other.load(0) +300 | own.cut(0) +300 | other.cut(0) +300 | own.undo(0) +0', false],
])('%s: rare is %s', (show, isRare) => {
  expect(isRareAccident(readShow(show))).toBe(isRare);
});

test.each([
  ['own.tbar(0) +0 | other.cut(0) +0 | own.move(0) +0', 'own.tbar(0) +0 | other.cut(0) +60 | own.move(0) +0'],
  ['own.cut(0) +0 | own.cut(0) +0 | desk.take(0) +0', 'own.cut(0) +0 | own.cut(0) +0 | desk.take(0) +0'],
  ['own.typeName(0) +0 | own.enter(0) +0', 'own.typeName(0) +0 | own.enter(0) +0'],
  ['fault.busyPage(0) +0 | own.tbar(0) +0 | own.move(0) +0', 'fault.busyPage(0) +0 | own.tbar(0) +0 | own.move(0) +0'],
])('%s: a hand plays it as %s', (show, played) => {
  expect(writeShow(atHandSpeed(readShow(show)))).toBe(played);
});

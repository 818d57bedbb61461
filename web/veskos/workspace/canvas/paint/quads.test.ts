import { expect, test } from 'vitest';
import { rect } from '../../../../../tests/support/rect';
import { dropCovered, fill } from './quads';

const solid = { ...fill(rect(10, 10, 50, 50), 'red'), isSolid: true };
const behind = fill(rect(20, 20, 10, 10), 'green');

test.each([
  ['one wholly behind a solid one', [behind, solid], [solid]],
  ['in front of it', [solid, behind], [solid, behind]],
  ['partly beside it', [{ ...behind, rect: rect(5, 20, 10, 10) }, solid], 'all'],
  ['behind a faded one', [behind, { ...solid, alpha: 0.9 }], 'all'],
  ['behind one that lets something through', [behind, { ...solid, isSolid: undefined }], 'all'],
])('of two quads, %s, those that can be seen are kept', (_, quads, kept) => {
  expect(dropCovered(quads)).toEqual(kept === 'all' ? quads : kept);
});

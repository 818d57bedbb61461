import { expect, test } from 'vitest';
import { rect } from '../../../../../tests/support/rect';
import { isRectContained } from '../../../../common/geometry/rectangles';
import type { Rectangle } from '../../../../common/geometry/shapes';
import { dropCovered, fill, isPlainVideo, type Picture, type Quad, showPicture, sinkVideos, WHOLE } from './quads';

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

const video = (place: Rectangle, colour = 'white'): Quad => ({
  ...showPicture(place, { videoWidth: 1920 } as Picture),
  colour,
  isSolid: true,
});

test('live pictures lie behind all else, and each pixel shows what it showed', () => {
  const quads = [
    { ...fill(rect(0, 0, 12, 12), 'screen'), isSolid: true },
    video(rect(1, 1, 6, 6), 'first'),
    fill(rect(2, 2, 7, 2), 'label', 0.5),
    video(rect(4, 0, 3, 9), 'second'),
    fill(rect(0, 3, 12, 1), 'line'),
    { ...video(rect(5, 5, 6, 6), 'faded'), alpha: 0.5 },
    video(rect(8, 8, 9, 2), 'third'),
    fill(rect(9, 9, 1, 1), 'mark'),
  ];
  /** Lists what is seen at a pixel, from the front to the first thing that lets nothing through. */
  function look(drawn: readonly Quad[], x: number, y: number): string[] {
    const hits = drawn.filter((quad) => isRectContained(rect(x, y, 1, 1), quad.rect)).reverse();
    const last = hits.findIndex(({ isSolid, alpha }) => isSolid && alpha === 1);
    return hits.slice(0, last + 1 || hits.length).map(({ colour }) => colour);
  }
  const lookAround = (drawn: readonly Quad[]) =>
    Array.from({ length: 20 * 12 }, (_, at) => look(drawn, at % 20, Math.floor(at / 20)).join());
  const sunk = sinkVideos(quads);
  expect(sunk.filter(isPlainVideo)).toEqual(sunk.slice(0, 3));
  expect(lookAround(sunk)).toEqual(lookAround(quads));
});

test.each<[string, Partial<Quad>]>([
  ['fades', { alpha: 0.5 }],
  ['is mirrored', { part: { ...WHOLE, x: 1, width: -1 } }],
  ['has other colours', { grading: {} }],
  ['may be keyed', { isSolid: false }],
  ['is from the gallery', { picture: {} as Picture }],
])('a picture that %s stays where it is', (_, change) => {
  const quads = [fill(rect(0, 0, 9, 9), 'red'), { ...video(rect(1, 1, 4, 4)), ...change }];
  expect(sinkVideos(quads)).toEqual(quads);
});

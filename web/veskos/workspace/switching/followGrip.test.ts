import { expect, test } from 'vitest';
import { followGrip } from './followGrip';

test.each<[hand: string, pointerType: string, waysPx: number[], handlePx: number[]]>([
  ['a slow finger makes the programme jump nowhere', 'touch', [14, 20, 35, 56, 90, 160], [0, 8, 28, 56, 90, 160]],
  ['a finger that goes down does neither', 'touch', [-14, -56], [0, -56]],
  ['a quick mouse is followed at once', 'mouse', [40, 160], [40, 160]],
  ['a finger that leaves to the side is followed then', 'touch', [0, 30], [0, 30]],
])('%s', (_, pointerType, waysPx, handlePx) => {
  const follow = followGrip({ pointerType, clientY: 500 });
  expect(waysPx.map((wayPx) => Math.round(follow({ clientY: 500 - wayPx })))).toEqual(handlePx);
});

/*
 * Regroups the flat preset list by connector kind and checks the size and order of each block.
 */
import { expect, test } from 'vitest';
import { resolutionPresets } from './resolutionPresets';

test('the blocks of the first two series have the usual resolutions of their connectors, rising by size', () => {
  const blocks = new Map<string, typeof resolutionPresets>();
  for (const preset of resolutionPresets) {
    const { deviceType, inputType, interfaceType, capacity, interlaced } = preset;
    const key = [deviceType, inputType, interfaceType, capacity, interlaced].join();
    blocks.set(key, [...(blocks.get(key) ?? []), preset]);
  }
  const lists = [...blocks.values()];
  // Blocks follow the descriptor rows, tavik first. Each 1 is an interlaced row and the 5 is SDI.
  expect(lists.slice(0, 23).map((list) => list.length)).toEqual([
    ...[29, 29, 28, 1, 29, 28, 1, 1, 5, 22, 21, 1, 28, 26, 1, 22, 22, 21, 1, 21, 1, 28, 26],
  ]);
  for (const list of lists) {
    // Sorts a copy, since sorting in place would compare the list with itself.
    expect(list).toEqual([...list].sort((a, b) => a.width - b.width || a.height - b.height));
  }
});

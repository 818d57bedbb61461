import type { MemorySample } from './measureMemory';

/** By how much each figure may grow after the warm-up, however long the run is. */
const GROWTH_BOUNDS: MemorySample = {
  'page heap, MB': 6,
  'thread heaps, MB': 2,
  'shell heap, MB': 3,
  // A page that was left, about 1400 nodes, is often still there for a while. Two of them would be a leak.
  nodes: 2000,
  listeners: 300,
  textures: 20,
  'WebGL contexts': 1,
  videos: 2,
};

/**
 * Judges the samples after the warm-up. A fuller show needs more memory than an empty one, and gives it back, but a
 * leak raises the least that is needed. So the least of the first fifth is compared with the least of the last.
 */
export function judgeMemory(samples: readonly MemorySample[]) {
  const fifth = Math.max(2, Math.round(samples.length / 5));
  return (Object.keys(GROWTH_BOUNDS) as (keyof MemorySample)[]).map((name) => {
    const values = samples.map((sample) => sample[name]);
    const [early, late] = [Math.min(...values.slice(0, fifth)), Math.min(...values.slice(-fifth))];
    const bound = GROWTH_BOUNDS[name];
    return { name, early, late, most: Math.max(...values), bound, isFlat: late - early <= bound };
  });
}

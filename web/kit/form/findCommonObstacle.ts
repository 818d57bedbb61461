import type { Setting } from './setting';

/** Finds what keeps the operator from changing these things together. What is away is left out as long as others are there. */
export const findCommonObstacle = <Thing, Value>(setting: Setting<Thing, Value>, things: readonly Thing[]) =>
  (setting.listMeant?.(things) ?? things).map(setting.findObstacle).find(Boolean);

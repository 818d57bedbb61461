import type { Description } from '../device/utils/xml/readers';
import type { MiniFeature } from './modelTypes';

/** Gives the few facts about a small console that the worker needs, or nothing if its description has none. */
export function reduceOrlanMiniFeature(description: Description): MiniFeature | undefined {
  const feature = description?.feature();
  const reduced: MiniFeature = {};
  for (const name of ['PageSave', 'SaveSceneSync'] as const) {
    const Support = feature?.number(`${name}.Support`);
    if (Support !== undefined) reduced[name] = { Support };
  }
  const modules = feature?.numbers('SupportModules.Enum') ?? [];
  if (modules.length > 0) reduced.SupportModules = { Enum: modules.map((Value) => ({ Value })) };
  return Object.keys(reduced).length > 0 ? reduced : undefined;
}

import { useCallback, useSyncExternalStore } from 'react';
import type { Setting } from './setting';

/**
 * Gives the obstacle to a change of a thing, for a control that is no row of a section. The view is drawn again when it
 * comes or goes.
 */
export function useObstacle<Thing, Value>(setting: Setting<Thing, Value>, thing: Thing): string | undefined {
  const name = setting.nameOf(thing);
  const watch = useCallback(
    (onChange: () => void) => setting.watch?.([thing], onChange) ?? (() => {}),
    // The record changes more often than what is watched for it.
    [setting, name],
  );
  return useSyncExternalStore(watch, () => setting.findObstacle(thing));
}

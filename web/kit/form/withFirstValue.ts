import type { Change, Setting } from './setting';

/**
 * Reads and changes a value that was never set as if it were a sensible first one. `complete` gives that, and hands back
 * all others.
 */
export function withFirstValue<Thing, Value>(
  setting: Setting<Thing, Value>,
  complete: (value: Value, thing: Thing) => Value,
): Setting<Thing, Value> {
  const onWhole =
    (change: Change<Thing, Value>): Change<Thing, Value> =>
    (value, thing) =>
      change(complete(value, thing), thing);
  return {
    ...setting,
    read: (thing) => complete(setting.read(thing), thing),
    set: (things, change) => setting.set(things, onWhole(change)),
    begin(things) {
      const gesture = setting.begin(things);
      return { ...gesture, move: (change) => gesture.move(onWhole(change)) };
    },
  };
}

import { useEffect, useMemo, useReducer } from 'react';
import type { Change, Gesture, Setting } from './setting';

/** How long the wheel, the arrow keys or a knob must rest before their gesture is over. */
export const STEP_REST_MS = 700;

/** The operator's hand on the controls of one selection. */
export interface Hand<Thing, Value> {
  readonly things: readonly Thing[];
  /** Moves the things, and begins a gesture if none is open. Gives false when the control must show the true value. */
  move(change: Change<Thing, Value>): boolean;
  /** Tells that the control was let go. After single steps the gesture stays open for a while, as more may follow. */
  release(afterSteps?: boolean): void;
  cancel(): void;
  set(change: Change<Thing, Value>): Promise<boolean>;
  /** Tells whether the controls still stand for the selection. What one hands in after that is done at once. */
  hold(isHeld: boolean): void;
}

/**
 * Gives the operator's hand on these things. Its gesture ends when other things are selected and when the view goes.
 * The view is drawn again when the operator may no longer change the things, or may again.
 */
export function useHand<Thing, Value>(setting: Setting<Thing, Value>, things: readonly Thing[]): Hand<Thing, Value> {
  const selection = JSON.stringify(things.map(setting.nameOf));
  // The hand is kept while the records change, as they do with every move: the setting finds the new ones by the old.
  const hand = useMemo(() => createHand(setting, things), [setting, selection]);
  useEffect(() => {
    hand.hold(true);
    return () => hand.hold(false);
  }, [hand]);
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  useEffect(() => setting.watch?.(hand.things, drawAgain), [setting, hand]);
  return hand;
}

export function createHand<Thing, Value>(setting: Setting<Thing, Value>, things: readonly Thing[]): Hand<Thing, Value> {
  let gesture: Gesture<Thing, Value> | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isHeld = true;
  const names = things.map(setting.nameOf);
  /** Whether the things still are those that the hand has taken. The id of one may have gone to another. */
  const areThere = () => things.every((thing, at) => setting.nameOf(thing) === names[at]);

  function take() {
    const taken = gesture;
    clearTimeout(timer);
    gesture = undefined;
    return taken;
  }

  function release(afterSteps = false): void {
    clearTimeout(timer);
    if (afterSteps && gesture) timer = setTimeout(release, STEP_REST_MS);
    else void take()?.end();
  }

  return {
    things,
    move(change) {
      clearTimeout(timer);
      if (!gesture && !areThere()) return false;
      gesture ??= setting.begin(things);
      const isMoved = gesture.move(change);
      // A take or a refusal has ended the gesture, or nothing may be changed now. The next move begins another one, if that
      // is possible. One that nobody ends would keep its device from ever being read again.
      if (!isMoved) void take()?.end();
      if (!isHeld) release();
      return isMoved;
    },
    release,
    cancel: () => take()?.cancel(),
    async set(change) {
      release();
      return areThere() && setting.set(things, change);
    },
    hold(holds) {
      isHeld = holds;
      if (!isHeld) release();
    },
  };
}

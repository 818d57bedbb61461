import { useEffect, useMemo, useReducer, useState } from 'react';
import { isEqual } from '../../common/isEqual';
import { changeField, resetField } from './changeField';
import { readFields, readSwitch } from './readFields';
import type { Field, FieldState, Section } from './section';
import { type Hand, useGestures } from './useGestures';

/** What the control of a row does. Each gives false when the control has to return to the true value. */
export interface RowActions {
  /** While the control moves. */
  move(shown: unknown): boolean;
  /** After single steps, as of arrow keys, the gesture stays open for a while. */
  release(afterSteps: boolean): void;
  /** For a control that gives its value in one go. */
  set(shown: unknown): Promise<boolean>;
  reset(): Promise<boolean>;
  cancel(): void;
}

export interface Row {
  state: FieldState;
  actions: RowActions;
}

/**
 * Gives the rows of a section for these things, and the switch of its header. Neither changes before its state does. A
 * section that draws its own view uses this, and `hand` for gestures that no row makes.
 */
export function useSection<Thing, Value>(section: Section<Thing, Value>, things: readonly Thing[]) {
  const hand = useGestures(section.setting, things);
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  useEffect(() => section.setting.watch?.(hand.things, drawAgain), [section, hand]);
  const states = useSteady(readFields(section, things));
  const switchState = useSteady(readSwitch(section, things));
  const rows = useMemo(
    () => states.map(({ field, ...state }): Row => ({ state, actions: toActions(section, field, hand) })),
    [section, states, hand],
  );
  const header = useMemo((): Row | undefined => {
    const { switchPath: path, titleId: labelId } = section;
    if (!switchState || path === undefined) return undefined;
    return { state: switchState, actions: toActions(section, { kind: 'switch', path, labelId }, hand) };
  }, [section, switchState, hand]);
  return { rows, header, hand };
}

function toActions<Thing, Value>(
  section: Section<Thing, Value>,
  field: Field<Thing, Value>,
  hand: Hand<Thing, Value>,
): RowActions {
  return {
    move(shown) {
      const change = changeField(field, shown);
      return change !== undefined && hand.move(change);
    },
    async set(shown) {
      const change = changeField(field, shown);
      return change !== undefined && hand.set(change);
    },
    release: hand.release,
    reset: () => hand.set(resetField(section, field)),
    cancel: hand.cancel,
  };
}

/** Gives the same object for as long as it says the same. */
function useSteady<Value>(value: Value): Value {
  const [steady, setSteady] = useState(value);
  if (isEqual(steady, value)) return steady;
  setSteady(value);
  return value;
}

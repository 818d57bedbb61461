import { useMemo } from 'react';
import { changeField, resetField } from './changeField';
import { useOnKnobBoard } from './knobBoard';
import { readFields, readSwitch } from './readFields';
import type { Field, FieldState, Section } from './section';
import { type Hand, useHand } from './useHand';
import { useSteady } from './useSteady';

/** What the control of a row does. Each function gives false when the control must show the true value again. */
export interface RowActions {
  /** Called while the control moves. */
  move(shown: unknown): boolean;
  /** Called when the control is let go. After single steps, as of arrow keys, the gesture stays open for a while. */
  release(afterSteps: boolean): void;
  /** Called by a control that gives its value in one go. */
  set(shown: unknown): Promise<boolean>;
  /** Called while a knob or fader turns. Each thing gets a value of its own, by its name. */
  turn(shownOf: (name: string) => unknown): boolean;
  reset(): Promise<boolean>;
  cancel(): void;
  /** Called when the control holds an entry that cannot be taken, and when it no longer does. */
  flag(isFlawed: boolean): void;
}

export interface Row {
  state: FieldState;
  actions: RowActions;
}

/**
 * Gives the rows of a section for these things, and the switch of its header. A row stays the same object until its
 * state changes. A section that draws its own view uses this, and `hand` for gestures that no row makes.
 */
export function useSection<Thing, Value>(section: Section<Thing, Value>, things: readonly Thing[]) {
  const hand = useHand(section.setting, things);
  const actions = useMemo(() => {
    const { switchPath: path, completeSwitch: complete, titleId: labelId, fields } = section;
    const ofSwitch =
      path === undefined ? undefined : toActions(section, { kind: 'switch', path, labelId, complete }, hand);
    return { ofSwitch, ofFields: new Map(fields.map((field) => [field, toActions(section, field, hand)])) };
  }, [section, hand]);

  const states = readFields(section, things).flatMap((state) => {
    const own = actions.ofFields.get(state.field);
    return own ? [{ state, actions: own }] : [];
  });
  const switchState = readSwitch(section, things);
  const [header, ...rows] = useSteady<Row | undefined>([
    switchState && actions.ofSwitch && { state: switchState, actions: actions.ofSwitch },
    ...states,
  ]);
  const present = rows.filter((row) => row !== undefined);
  useOnKnobBoard(present);
  return { rows: present, header, hand };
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
    turn(shownOf) {
      const { nameOf } = section.setting;
      const names = hand.things.map(nameOf);
      section.onTurn?.(field.knob?.unique ?? '', Object.fromEntries(names.map((name) => [name, shownOf(name)])));
      return hand.move((current, thing) => {
        const change = changeField(field, shownOf(nameOf(thing)));
        const isMoved = field.knob?.moves?.(current, thing) ?? true;
        return change && isMoved ? change(current, thing) : current;
      });
    },
    release: hand.release,
    reset: () => hand.set(resetField(section, field)),
    cancel: hand.cancel,
    flag: (isFlawed) => section.setting.flag?.(field.path, isFlawed),
  };
}

/** The kinds of a desk's controls, as its service numbers them. */
const KNOB = 1;
const FADER = 2;
const KNOB_COUNT = 4;

/** A value that one of the desk's controls moves. The desk counts its faders on from its knobs. */
export interface BoundControl {
  unique: string;
  type: number;
  index: number;
}

/** What the mark of a bound value shows. Knobs and faders are each counted from 0. */
export interface BindingMark extends BoundControl {
  /** Whether the knob or fader is moving. */
  isActive: boolean;
}

export type BindingMarks = Readonly<Record<string, BindingMark>>;

/** Gives the marks of the bound values, by their `unique`. */
export const buildFaderKnobStateMap = (controls: readonly BoundControl[] = []): BindingMarks =>
  Object.fromEntries(
    controls
      .filter(({ type }) => type === KNOB || type === FADER)
      .map((control) => {
        const index = control.type === FADER ? control.index - KNOB_COUNT : control.index;
        return [control.unique, { ...control, index, isActive: false }];
      }),
  );

export function setBindingActive(marks: BindingMarks, unique: string | undefined, isActive: boolean): BindingMarks {
  const mark = unique === undefined ? undefined : marks[unique];
  return mark ? { ...marks, [mark.unique]: { ...mark, isActive } } : marks;
}

import { useLayoutEffect, useRef, useState } from 'react';
import { commitTyping } from '../commitTyping';
import { useTrailingCall } from '../useTrailingCall';
import { limitValue, type SliderLimits, snapToMarks } from './sliderRules';

export interface SliderValueProps extends Partial<SliderLimits> {
  value?: number;
  /** Whether the slider stands for several objects whose values differ. */
  mixed?: boolean;
  /** How near the handle must come to a mark of a list to snap to it. */
  adsorptionValue?: number;
  /** Called while the handle moves, and after a commit of the number field. */
  onChange?: (value: number) => void;
  /** Called when the handle is let go, and shortly after the last commit of the number field. */
  onAfterChange?: (value: number) => void;
  onInputChange?: (value: number) => void;
}

const AFTER_COMMIT_WAIT_MS = 200;

/** Keeps the one value that the handle and the number field share. */
export function useSliderValue(props: SliderValueProps, marks: readonly number[]) {
  const { value, mixed = false, min = 0, max, adsorptionValue = 0 } = props;
  const [ownValue, setOwnValue] = useState(mixed ? undefined : value);
  const afterCommit = useTrailingCall(AFTER_COMMIT_WAIT_MS);
  const movedTo = useRef<number>(undefined);
  const isKeyboard = useRef(false);
  // Whether the operator has set a value since the values began to differ. What was shown before that is not such a
  // one.
  const isSetWhileMixed = useRef(false);

  useLayoutEffect(() => {
    // While the values differ, only the operator's own is shown: during a move, and when it is handed back.
    if (mixed && movedTo.current !== undefined) return;
    if (!mixed) isSetWhileMixed.current = false;
    const isSet = isSetWhileMixed.current;
    setOwnValue((own) => (mixed && !(isSet && value === own) ? undefined : (value ?? own)));
  }, [value, mixed]);

  const current = ownValue ?? (mixed ? min : 0);
  const isMixedShown = mixed && ownValue === undefined;

  function move(position: number) {
    // A typed value is reported first, since it would undo this move if it came later.
    afterCommit.flush();
    // The arrow keys do not snap, or they could never pull the handle off a mark.
    const next = snapToMarks(position, marks, isKeyboard.current ? 0 : adsorptionValue, { min, max });
    movedTo.current = next;
    isSetWhileMixed.current = mixed;
    setOwnValue(next);
    props.onChange?.(next);
  }

  function release() {
    // To touch a handle without moving it must not set all objects to the minimum.
    const released = movedTo.current ?? (isMixedShown ? undefined : limitValue(current, { min, max }));
    movedTo.current = undefined;
    if (released !== undefined) props.onAfterChange?.(released);
  }

  function commitNumber(typed: number) {
    // The field was left as it was. A value beyond the limits stays then too.
    if (typed === value && typed === ownValue && !mixed) return;
    const next = limitValue(typed, { min, max });
    isSetWhileMixed.current = mixed;
    setOwnValue(next);
    props.onChange?.(next);
    props.onInputChange?.(next);
    afterCommit.schedule(() => props.onAfterChange?.(next));
  }

  const trackHandlers = {
    onKeyDownCapture() {
      isKeyboard.current = true;
    },
    onPointerDownCapture() {
      isKeyboard.current = false;
      // What is being typed is committed before the move, so that the move counts.
      commitTyping();
    },
  };

  // A typed value is reported before a click on the reset button, or it would undo the reset.
  const labelHandlers = { onClickCapture: afterCommit.flush };

  return { current, isMixedShown, move, release, commitNumber, trackHandlers, labelHandlers };
}

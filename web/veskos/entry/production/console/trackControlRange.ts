export interface TrackedControl {
  unique: string;
  value: number;
  /** Whether the control has gone all the way down. `isRight` says the same of the way up. Once true, both stay so. */
  isLeft: boolean;
  isRight: boolean;
  /** The end at which the control was last. */
  startValue: number;
}

/** Notes where a control has come to. Only a way from one end to the other counts. */
export function trackControlRange(
  controls: readonly TrackedControl[],
  { unique, value }: Pick<TrackedControl, 'unique' | 'value'>,
  { min, max }: { min: number; max: number },
): TrackedControl[] {
  return controls.map((control) => {
    if (control.unique !== unique) return control;
    if (value === min && control.startValue === max) return { ...control, value, isLeft: true, startValue: min };
    if (value === max && control.startValue === min) return { ...control, value, isRight: true, startValue: max };
    return { ...control, value };
  });
}

// What a section of settings offers to change, for tests that go through all of them.
import { readFields, readSwitch } from '../../web/kit/form/readFields';
import type { Field, FieldState, Section } from '../../web/kit/form/section';

export type AnySection = Section<never, never>;
export type AnyField = Field<never, never>;

/** Gives two values for a control, other than the present one where it has as many. */
export function listValues({ kind, value, min, max, step, options = [] }: FieldState): unknown[] {
  if (kind === 'switch') return [!value, Boolean(value)];
  if (kind === 'colour') return [10, 60].map((R) => ({ R, G: 20, B: 30 }));
  if (kind === 'slider' || kind === 'number')
    return [0.2, 0.7].map((part) => Number((min + Math.round(((max - min) * part) / step) * step).toFixed(6)));
  const free = options.flatMap((one) => (one.obstacle ? [] : one.value));
  return [...free.filter((one) => one !== value), ...free.filter((one) => one === value)];
}

/** Gives what can be changed in a section now, with the switch in its header. */
export function listControls(section: AnySection, things: never[]) {
  const { switchPath: path, completeSwitch: complete } = section;
  const header = readSwitch(section, things);
  const field = { kind: 'switch', path, labelId: '', complete } as AnyField;
  return [...(header ? [{ ...header, field }] : []), ...readFields(section, things)].filter((one) => !one.obstacle);
}

import { isRecord } from '../../common/isRecord';
import { readPath, withPath } from './paths';
import { readDefault } from './readFields';
import type { Field, Section } from './section';
import type { Change } from './setting';

/** Makes the change that a row's control asks for. Gives nothing for a value without a meaning, such as no number. */
export function changeField<Thing, Value>(
  field: Field<Thing, Value>,
  shown: unknown,
): Change<Thing, Value> | undefined {
  const isNumber = field.kind === 'slider' || field.kind === 'number';
  // An empty text means that a field was cleared, but in a list it may stand for a choice of its own.
  const isCleared = shown === '' && field.kind !== 'select';
  if (shown === undefined || isCleared || (isNumber && !Number.isFinite(shown))) return undefined;
  return (current, thing) => {
    const stored = typeof shown === 'number' && field.unit?.toStored ? field.unit.toStored(shown, thing) : shown;
    return store(field, stored, current, thing);
  };
}

/** Makes the change that gives each thing the value which its description calls the default. */
export const resetField =
  <Thing, Value>(
    { feature }: Pick<Section<Thing, Value>, 'feature'>,
    field: Field<Thing, Value>,
  ): Change<Thing, Value> =>
  (current, thing) => {
    if (field.reset) return field.reset(current, thing);
    const stored = readDefault(field, feature?.(thing)?.child(field.feature ?? ''));
    return stored === undefined ? current : store(field, stored, current, thing);
  };

function store<Thing, Value>(field: Field<Thing, Value>, stored: unknown, current: Value, thing: Thing): Value {
  const next = withPath(current, field.path, fitTo(readPath(current, field.path), stored));
  return field.complete?.(next, thing) ?? next;
}

/**
 * Gives the new value the form of the old one: a switch may be stored as a number, and a colour may have more fields.
 */
function fitTo(old: unknown, next: unknown): unknown {
  if (typeof next === 'boolean' && typeof old !== 'boolean') return Number(next);
  return isRecord(old) && isRecord(next) ? { ...old, ...next } : next;
}

/** Makes the change that resets all fields of a section. */
export const resetFields =
  <Thing, Value>(section: Pick<Section<Thing, Value>, 'feature' | 'fields'>): Change<Thing, Value> =>
  (current, thing) =>
    section.fields.reduce((value, field) => resetField(section, field)(value, thing), current);

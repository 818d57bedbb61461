import { keepIfEqual } from '../../../common/isEqual';
import { isRecord } from '../../../common/isRecord';

/** Some fields of a value, at any depth. A list is always given whole. */
export type Patch<Value> = Value extends readonly unknown[]
  ? Value
  : Value extends object
    ? { [Field in keyof Value]?: Patch<Value[Field]> }
    : Value;

const kindOf = (value: unknown) => (Array.isArray(value) ? 'list' : typeof value);

/**
 * Gives a value with the reported fields in place of the old ones. Whatever does not change keeps its identity. A field
 * that is reported with another type than it had is ignored, because every reader relies on the type.
 */
export function mergeReported<Value>(old: Value, patch: NoInfer<Patch<Value>>): Value {
  if (patch === undefined || patch === null) return old;
  if (old === undefined || old === null) return patch as Value;
  if (kindOf(old) !== kindOf(patch)) return old;
  if (!isRecord(old)) return keepIfEqual(old, patch as Value);

  let merged = old;
  for (const [field, reported] of Object.entries(patch)) {
    const value = mergeReported<unknown>(old[field], reported);
    if (value !== old[field]) merged = { ...merged, [field]: value };
  }
  return merged;
}

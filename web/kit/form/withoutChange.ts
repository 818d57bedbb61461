import { isEqual } from '../../common/isEqual';
import { isRecord } from '../../common/isRecord';

/**
 * Takes the step from `before` to `after` back out of a value. What others have changed since stays, down to single
 * fields of a record.
 */
export function withoutChange<Value>(current: Value, before: Value, after: Value): Value {
  if (isEqual(before, after)) return current;
  if (!isRecord(current) || !isRecord(before) || !isRecord(after)) return before;
  const names = Object.keys({ ...before, ...after });
  const restored = names.map((name) => [name, withoutChange(current[name], before[name], after[name])]);
  return { ...current, ...Object.fromEntries(restored) };
}

import { isRecord } from '../../web/common/isRecord';

/** The value with these changes, at any depth. What they leave out stays as it was. */
export function withChanges<Value>(before: Value, changes: unknown): Value {
  if (!isRecord(before) || !isRecord(changes)) return (changes ?? before) as Value;
  const changed = Object.entries(changes).map(([name, change]) => [name, withChanges(before[name], change)]);
  return { ...before, ...Object.fromEntries(changed) };
}

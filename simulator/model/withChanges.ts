import { isRecord } from '../../web/common/isRecord';

/** What a change leaves out stays as it was, at any depth. */
export function withChanges<Value>(before: Value, changes: unknown): Value {
  if (!isRecord(before) || !isRecord(changes)) return (changes ?? before) as Value;
  const changed = Object.entries(changes).map(([name, change]) => [name, withChanges(before[name], change)]);
  return { ...before, ...Object.fromEntries(changed) };
}

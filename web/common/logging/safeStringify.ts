import { isObject } from '../isRecord';
import { describeError, toPlainValue } from './plainValue';

/** JSON text of anything; it never throws. Whatever is met a second time, also outside a cycle, is "[circular]". */
export function safeStringify(value: unknown): string {
  const met = new Set<object>();

  // The value comes from its holder, because JSON has already applied `toJSON` to the one that it hands over.
  function replace(this: Record<string, unknown>, key: string, converted: unknown): unknown {
    const original = this[key];
    if (!isObject(original) || !isObject(converted)) return converted;
    if (met.has(original)) return '[circular]';
    met.add(original);
    return original instanceof Error ? describeError(original) : toPlainValue(original);
  }

  try {
    return JSON.stringify(value, replace) ?? String(value);
  } catch {
    return '[unserializable]';
  }
}

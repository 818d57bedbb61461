import { isObject } from '../../../common/isRecord';
import { toPlainValue } from '../../../common/logging/plainValue';

const MAX_DEPTH = 5;
const MAX_ARRAY_LENGTH = 20;
const MAX_STRING_LENGTH = 2048;
const DROPPED_KEYS = new Set(['authorization', 'token', 'password', 'pwd', 'secret', 'cookie', 'set-cookie']);
const TOO_DEEP = { omitted: true, reason: 'max-depth' };

/** Copies a value for the log, with limited depth and length, and without the fields that hold credentials. */
export const sanitizeForLog = (value: unknown): unknown => copyBounded(value, 0, new Set());

function copyBounded(value: unknown, depth: number, met: Set<object>): unknown {
  if (typeof value === 'string' && value.length > MAX_STRING_LENGTH) {
    return `${value.slice(0, MAX_STRING_LENGTH)}...[truncated:${value.length}]`;
  }
  if (!isObject(value)) return value;

  const plain = toPlainValue(value);
  if (!isObject(plain)) return copyBounded(plain, depth, met);
  if (depth >= MAX_DEPTH) return Array.isArray(plain) ? { ...TOO_DEEP, length: plain.length } : { ...TOO_DEEP };
  if (met.has(value)) return '[circular]';
  met.add(value);

  if (Array.isArray(plain)) {
    const items = plain.slice(0, MAX_ARRAY_LENGTH).map((member) => copyBounded(member, depth + 1, met));
    return plain.length > MAX_ARRAY_LENGTH ? { items, truncated: true, totalLength: plain.length } : items;
  }
  const copy: Record<string, unknown> = {};
  for (const [key, field] of Object.entries(plain)) {
    if (!DROPPED_KEYS.has(key.toLowerCase())) copy[key] = copyBounded(field, depth + 1, met);
  }
  return copy;
}

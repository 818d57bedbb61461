import { isObject } from '../isRecord';
import { toPlainValue } from './plainValue';
import { type Redaction, redactText } from './redactText';
import { remembered } from './remembered';

/** The words for secrets. They also count at the end of a longer key: `newPassword`, `deviceToken`. */
const CREDENTIAL_WORDS = ['password', 'passwd', 'pwd', 'token'];

/** A key without its spelling: the same for "access_token", "Access-Token" and "accessToken". */
export const normalizeRedactKey = (key: string) => key.toLowerCase().replace(/[^a-z0-9]/g, '');

const secretTestOf = remembered((keyList) => {
  const keys = new Set(keyList.split(',').map(normalizeRedactKey).filter(Boolean));
  const endings = CREDENTIAL_WORDS.filter((word) => keys.has(word));
  return remembered((key) => {
    const name = normalizeRedactKey(key);
    return keys.has(name) || endings.some((ending) => name.endsWith(ending));
  });
});

/** A copy without the values of the given keys, wherever they stand: in records, lists, errors and inside texts. */
export function redactLogValue(value: unknown, keys: readonly string[], replacement: string): unknown {
  if (keys.length === 0) return value;
  return copyRedacted(value, { isSecret: secretTestOf(keys.join()), replacement }, new Set());
}

function copyRedacted(value: unknown, redaction: Redaction, met: Set<object>): unknown {
  if (typeof value === 'string') return redactText(value, redaction);
  // JSON refuses big integers, and with them the whole record.
  if (typeof value === 'bigint') return String(value);
  if (!isObject(value)) return value;

  const plain = toPlainValue(value);
  if (!isObject(plain)) return copyRedacted(plain, redaction, met);
  if (met.has(value)) return '[Circular]';
  met.add(value);

  if (Array.isArray(plain)) return plain.map((member) => copyRedacted(member, redaction, met));
  const copy: Record<string, unknown> = {};
  for (const [key, field] of Object.entries(plain)) {
    // A copied `toJSON` could hand the original to whoever writes the line.
    if (key === 'toJSON') continue;
    copy[key] = redaction.isSecret(key) ? redaction.replacement : copyRedacted(field, redaction, met);
  }
  return copy;
}

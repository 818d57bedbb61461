import { isObject } from '../isRecord';

export function isPlainRecord(value: unknown): value is Record<string, unknown> {
  if (!isObject(value)) return false;
  const prototype = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
}

export const describeError = ({ name, message, stack }: Error) => ({ name, message, stack });

/** An error as a record, with what was added to it, such as a code. */
export const serializeError = (error: Error): Record<string, unknown> => ({ ...describeError(error), ...error });

/** What a log shows of an object, one level deep: a record, a list or a text. Bytes are only described. */
export function toPlainValue(value: object): unknown {
  if (Array.isArray(value) || isPlainRecord(value)) return value;
  if (value instanceof Error) {
    return { ...serializeError(value), ...(value.cause !== undefined && { cause: value.cause }) };
  }
  if (value instanceof Blob) {
    const { size, type } = value;
    return 'name' in value ? { name: value.name, size, type } : { type, size };
  }
  if (value instanceof ArrayBuffer) return { byteLength: value.byteLength };
  if (ArrayBuffer.isView(value)) return { type: value.constructor.name, byteLength: value.byteLength };
  if (value instanceof FormData) return Object.fromEntries([...value.keys()].map((name) => [name, value.getAll(name)]));
  if (value instanceof Map || value instanceof Headers || value instanceof URLSearchParams) {
    return Object.fromEntries(value);
  }
  if (value instanceof Set) return [...value];
  return 'toJSON' in value && typeof value.toJSON === 'function' ? value.toJSON() : value;
}

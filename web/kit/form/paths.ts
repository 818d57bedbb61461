/*
 * Reads or replaces the value at a dotted path, where an empty path stands for the whole value.
 */
import { isRecord } from '../../common/isRecord';

export const readPath = (value: unknown, path: string): unknown =>
  path === '' ? value : path.split('.').reduce((part, name) => (isRecord(part) ? part[name] : undefined), value);

/** Makes a copy with another value in one field. */
export function withPath<Value>(value: Value, path: string, next: unknown): Value {
  if (path === '') return next as Value;
  const [name = '', ...below] = path.split('.');
  // Whatever isRecord rejects is replaced by an empty record, so missing levels of the path are
  // created.
  const record: Record<string, unknown> = isRecord(value) ? value : {};
  return { ...record, [name]: withPath(record[name], below.join('.'), next) } as Value;
}

import { isEqual } from '../../../../web/common/isEqual';

const toPlain = (value: unknown) => JSON.parse(JSON.stringify(value ?? null));

/** The places in which two values differ, the first few of them. */
export const listDifferences = (shown: unknown, real: unknown) => compare(toPlain(shown), toPlain(real), '', []);

function compare(shown: unknown, real: unknown, path: string, found: string[]): string[] {
  if (found.length > 8 || isEqual(shown, real)) return found;
  if (shown && real && typeof shown === 'object' && typeof real === 'object') {
    const [a, b] = [shown, real] as Record<string, unknown>[];
    for (const key of new Set([...Object.keys(shown), ...Object.keys(real)])) {
      compare(a?.[key], b?.[key], `${path}.${key}`, found);
    }
  } else found.push(`${path}: ${JSON.stringify(shown)?.slice(0, 200)}, really ${JSON.stringify(real)?.slice(0, 200)}`);
  return found;
}

import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';

const WEB = join(import.meta.dirname, '../..');

test('fixed texts keep their exact wording', () => {
  const tables = readdirSync(WEB, { recursive: true, encoding: 'utf8' })
    .filter((path) => path.endsWith('.json'))
    .map((path) => readFileSync(join(WEB, path), 'utf8'))
    .filter((content) => content.includes('🔒'))
    .map((content): Record<string, (string | null)[]> => JSON.parse(content));
  const fixed = tables.flatMap((table) =>
    Object.entries(table).flatMap(([id, texts]) =>
      texts.flatMap((text, column) => (text?.startsWith('🔒') ? [`${id} ${column} ${text}`] : [])),
    ),
  );
  const digest = createHash('sha256').update(fixed.sort().join('\n')).digest('hex').slice(0, 16);
  expect(digest, 'A text with 🔒 has changed. Put it back, unless it was fixed only now').toBe('1411b3258756da65');
});

import { runnerImport } from 'vite';
import { expect, test } from 'vitest';
import type { Endpoint } from '../web/veskos/api/contract/endpoint';
import { ENDPOINTS } from '../web/veskos/api/contract/index';
import { withoutSchemas } from './withoutSchemas.mjs';

test('the table without schemas sends every request as before', async () => {
  const { module } = await runnerImport<{ ENDPOINTS: object }>('./web/veskos/api/contract/index.ts', {
    plugins: [{ ...withoutSchemas(), apply: 'serve' }],
  });
  const howSent = (table: object) =>
    Object.entries<Endpoint>(table as Record<string, Endpoint>).map(([name, { query, body, reply, ...others }]) => ({
      ...others,
      name,
      hasQuery: Boolean(query),
      isFile: reply?.isFile,
      hasShape: Boolean(reply?.shape),
    }));
  expect(howSent(module.ENDPOINTS)).toEqual(howSent(ENDPOINTS));
  expect(JSON.stringify(module.ENDPOINTS)).not.toContain('"kind":"schema"');
});

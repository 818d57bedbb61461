/*
 * Compares the digest committed with the plug-in against one taken from its present sources, so
 * stale builds fail.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { digestPluginSources, PLUGIN_DIGEST_FILE } from '../../scripts/setup/pluginSources.mjs';

test('the committed plug-in was compiled from these sources; `npm run plugin` compiles it anew', () => {
  expect(readFileSync(PLUGIN_DIGEST_FILE, 'utf8').trim()).toBe(digestPluginSources());
});

import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { digestPluginSources, PLUGIN_DIGEST_FILE } from '../../scripts/setup/pluginSources.mjs';

test('the committed plug-ins were compiled from these sources; `npm run plugin` compiles them anew', () => {
  expect(readFileSync(PLUGIN_DIGEST_FILE, 'utf8').trim()).toBe(digestPluginSources());
});

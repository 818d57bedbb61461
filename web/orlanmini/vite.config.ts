import { join } from 'node:path';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { markLogCalls, PAGE_VARIABLES } from '../../scripts/markLogCalls.mjs';
import { oneLanguage } from '../../scripts/oneLanguage.mjs';
import { withoutSchemas } from '../../scripts/withoutSchemas.mjs';

/** Builds the page of the small device. */
export default defineConfig(({ command }) => ({
  root: import.meta.dirname,
  base: command === 'build' ? '/web/orlanmini/' : '/',
  cacheDir: '../../node_modules/.vite/orlanmini',
  plugins: [markLogCalls(join(import.meta.dirname, '../..')), react(), oneLanguage(), withoutSchemas()],
  envPrefix: PAGE_VARIABLES,
  logLevel: 'warn',
  build: {
    outDir: '../../dist/resources/app/web/orlanmini',
    emptyOutDir: true,
    chunkSizeWarningLimit: 3000,
  },
}));

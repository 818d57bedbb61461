import react from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vite';
import { directImports } from './scripts/directImports.mjs';
import { entryPages, listEntryPages } from './scripts/entryPages.mjs';
import { markLogCalls, PAGE_VARIABLES } from './scripts/markLogCalls.mjs';
import { oneLanguage } from './scripts/oneLanguage.mjs';
import { userManual } from './scripts/userManual.mjs';
import { withoutSchemas } from './scripts/withoutSchemas.mjs';

/** Has the browser read the libraries beside the console's own code, since it reads each script by itself. */
const codeSplitting = {
  groups: [
    { name: 'libraries', test: /node_modules/, tags: ['$initial' as const], priority: 1 },
    { name: 'console', tags: ['$initial' as const] },
  ],
};

/**
 * Leaves the types to the bundler. Only that sees all files at once, so it can write the value of an enum's member where
 * its name stands, and leave the name out.
 */
const plainEnums: Plugin = { name: 'plain-enums', apply: 'build', enforce: 'post', config: () => ({ oxc: false }) };

/**
 * The console page and the pages of the other windows. The mode "windows" builds the latter, apart from the console
 * page: shared files would change what that loads first.
 */
export default defineConfig(({ command, mode }) => ({
  root: 'web/veskos',
  base: command === 'build' ? '/web/veskos/' : '/',
  plugins: [
    markLogCalls(import.meta.dirname),
    directImports(),
    withoutSchemas(),
    react(),
    plainEnums,
    oneLanguage(),
    userManual(import.meta.dirname),
    entryPages(import.meta.dirname),
  ],
  worker: { plugins: () => [markLogCalls(import.meta.dirname), withoutSchemas()] },
  envPrefix: PAGE_VARIABLES,
  logLevel: 'warn',
  publicDir: mode === 'windows' ? false : 'public',
  build: {
    outDir: '../../dist/resources/app/web/veskos',
    emptyOutDir: mode !== 'windows',
    // The page comes from this computer's memory. The usual limit is meant for downloads.
    chunkSizeWarningLimit: 3000,
    rolldownOptions: {
      ...(mode === 'windows' ? { input: listEntryPages(import.meta.dirname) } : { output: { codeSplitting } }),
      // The parts of the control library don't say so themselves, and each field would bring all that forms need.
      treeshake: { moduleSideEffects: [{ test: /\/@rc-component\//, sideEffects: false }] },
    },
  },
}));

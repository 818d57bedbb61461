import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { markLogCalls } from './scripts/markLogCalls.mjs';
import { oneLanguage } from './scripts/oneLanguage.mjs';

export default defineConfig(({ command }) => ({
  root: 'web/veskos',
  base: command === 'build' ? '/web/veskos/' : '/',
  plugins: [markLogCalls(import.meta.dirname), react(), oneLanguage()],
  worker: { plugins: () => [markLogCalls(import.meta.dirname)] },
  envPrefix: ['VITE_', 'LOG_'],
  logLevel: 'warn',
  build: {
    outDir: '../../dist/resources/app/web/veskos',
    emptyOutDir: true,
    // The page comes from this computer's memory. The usual limit is meant for downloads.
    chunkSizeWarningLimit: 3000,
  },
}));

import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { oneLanguage } from './scripts/oneLanguage.mjs';

export default defineConfig(({ command }) => ({
  root: 'web/veskos',
  base: command === 'build' ? '/web/veskos/' : '/',
  plugins: [react(), oneLanguage()],
  envPrefix: ['VITE_', 'LOG_'],
  logLevel: 'warn',
  build: {
    outDir: '../../dist/resources/app/web/veskos',
    emptyOutDir: true,
    // The page comes from this computer's memory. The usual limit is meant for downloads.
    chunkSizeWarningLimit: 3000,
  },
}));

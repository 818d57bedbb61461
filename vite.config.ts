import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';

export default defineConfig(({ command }) => ({
  root: 'web/veskos',
  base: command === 'build' ? '/web/veskos/' : '/',
  plugins: [react()],
  logLevel: 'warn',
  build: { outDir: '../../dist/resources/app/web/veskos', emptyOutDir: true },
}));

import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';

// The kit page is for developers and tests; the product's build does not know it.
export default defineConfig({
  root: import.meta.dirname,
  cacheDir: '../../../node_modules/.vite/kit',
  plugins: [react()],
  logLevel: 'warn',
  server: { host: '127.0.0.1' },
});

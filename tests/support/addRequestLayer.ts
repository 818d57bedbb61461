import { resolve } from 'node:path';
import { build } from 'esbuild';
import type { Page } from 'puppeteer-core';

declare global {
  var requestLayer: typeof import('./requestLayer');
}

/** Gives a page of the running console the global `requestLayer`, built as the product is. */
export async function addRequestLayer(page: Page): Promise<void> {
  const { outputFiles } = await build({
    entryPoints: [resolve(import.meta.dirname, 'requestLayer.ts')],
    bundle: true,
    write: false,
    globalName: 'globalThis.requestLayer',
    define: { 'import.meta.env': '{"PROD":true,"MODE":"production"}' },
  });
  await page.evaluate(outputFiles[0]?.text ?? '');
}

import { buildSync } from 'esbuild';
import { onTestFinished } from 'vitest';
import { launchBrowser } from './launchBrowser';
import type { ListStyle } from './sourceLists';

/** Opens a page with the long source lists of the small desk's window, without any device. */
export async function openSourceLists() {
  const browser = await launchBrowser();
  onTestFinished(() => browser.close());
  const page = await browser.newPage();
  await page.setViewport({ width: 1600, height: 1000 });
  const { outputFiles } = buildSync({
    entryPoints: ['tests/support/sourceLists.tsx'],
    bundle: true,
    minify: true,
    write: false,
    outdir: '.',
    logLevel: 'error',
    jsx: 'automatic',
    define: { 'process.env.NODE_ENV': '"production"' },
  });
  for (const { path, text } of outputFiles) {
    if (path.endsWith('.css')) await page.addStyleTag({ content: text });
    else await page.evaluate(text);
  }
  return {
    page,
    async show(style: ListStyle, isBare = false) {
      await page.evaluate((...list) => window.showSources(...list), style, isBare);
      await page.waitForSelector('[data-virtuoso-scroller] [data-row-key]');
    },
  };
}

import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import type { Browser, Page } from 'puppeteer-core';
import { build, preview } from 'vite';
import { afterAll, beforeAll, expect, onTestFinished } from 'vitest';
import { type Choices, writeChoices } from '../../web/kit/showcase/choices';
import { launchBrowser } from './launchBrowser';

/** Opens a section of the kit page, or all of them when none is named. */
export type OpenKitSection = (section?: string, choices?: Omit<Choices, 'section'>) => Promise<Page>;

const CONFIG_FILE = resolve(import.meta.dirname, '../../web/kit/showcase/vite.config.ts');

/**
 * Serves the kit page to the tests of one file; call it at the top of that file. Each opened section has storage of
 * its own and closes with its test, which fails if the page threw or logged an error.
 */
export function serveKitPage(): OpenKitSection {
  const cleanUps: (() => unknown)[] = [];
  let browser: Browser;
  let address: string;

  beforeAll(async () => {
    browser = await launchBrowser();
    cleanUps.push(() => browser.close());
    // The page is built once for each test file. Unlike a dev server, this shares no cache and never reloads it.
    const outDir = mkdtempSync(join(tmpdir(), 'vesko-kit-'));
    cleanUps.push(() => rmSync(outDir, { recursive: true, force: true }));
    const config = {
      configFile: CONFIG_FILE,
      logLevel: 'error',
      // Only with "development" do the ready-made controls report misuse. With "test" they behave unlike themselves.
      define: { 'process.env.NODE_ENV': '"development"' },
      build: { outDir, minify: false, reportCompressedSize: false },
    } as const;
    await build(config);
    const server = await preview({ ...config, preview: { port: 0 } });
    cleanUps.push(() => server.close());
    address = server.resolvedUrls?.local[0] ?? '';
  });

  afterAll(async () => {
    for (const cleanUp of cleanUps.reverse()) await cleanUp();
  });

  return async (section, choices = {}) => {
    const context = await browser.createBrowserContext();
    const page = await context.newPage();
    const errors: string[] = [];
    page.on('pageerror', (error) => errors.push(String(error)));
    page.on('console', (message) => message.type() === 'error' && errors.push(message.text()));
    onTestFinished(async () => {
      await context.close();
      expect(errors, 'errors of the kit page').toEqual([]);
    });

    await page.setViewport({ width: 1440, height: 1080, hasTouch: choices.touch ?? false });
    await page.goto(address + writeChoices({ section, locale: 'en-US', ...choices }));
    await page.waitForSelector('[data-section]');
    return page;
  };
}

/*
 * Runs axe inside the page and returns one line per offending element, limited to serious and
 * critical violations.
 */
import axe from 'axe-core';
import type { Page } from 'puppeteer-core';

declare global {
  interface Window {
    axe: typeof axe;
  }
}

/** What keeps people from using the page by keyboard or by ear. */
export async function listAccessFaults(page: Page): Promise<string[]> {
  // A navigation discards the injected script, so its presence is checked on each call.
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source);
  const { violations } = await page.evaluate(() =>
    window.axe.run({ resultTypes: ['violations'], rules: { 'label-content-name-mismatch': { enabled: true } } }),
  );
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html.slice(0, 120)}`));
}

// Finds faults of any page: in its layout, in its words, and in how it serves those who cannot see or point.
import axe from 'axe-core';
import type { Page } from 'puppeteer-core';
import { findLayoutFaults } from './findLayoutFaults';

declare global {
  interface Window {
    axe: typeof axe;
  }
}

/** The smallest display that the windows are made for, and a common one. */
const SIZES = [
  { width: 1280, height: 720 },
  { width: 1920, height: 1080 },
];

type Texts = Readonly<Record<string, string>>;

/**
 * Lists bad layout, and words that are not in the language whose texts are given. Names that come from the devices may
 * be English words too.
 */
export async function listLayoutFaults(
  page: Page,
  texts: Texts,
  { english, devicesOwnWords = '' }: { english: Texts; devicesOwnWords?: string },
): Promise<string[]> {
  const found = await page.evaluate(findLayoutFaults, 'body');
  const translations = new Set(Object.values(texts));
  // A single letter, such as the W of a width, is a symbol.
  const untranslated = new Set(Object.values(english).filter((text) => text.length > 1 && !translations.has(text)));
  const isRaw = (text: string) => (/[-.]/.test(text) && text in english) || /\{\w+\}|undefined|NaN/.test(text);
  const isEnglish = (text: string) => untranslated.has(text) && !devicesOwnWords.includes(`"${text}"`);
  return [
    ...found.faults,
    ...found.texts.filter((text) => isRaw(text) || isEnglish(text)).map((text) => `not translated: ${text}`),
  ];
}

/**
 * Lists what keeps people from using the page by keyboard or by ear. With `hasSilentMarks` a control need not be called
 * by what is written over its picture and hidden from screen readers, as on the keys of a desk.
 */
export async function listAccessFaults(page: Page, hasSilentMarks = false): Promise<string[]> {
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source);
  return page.evaluate(async (mayBeSilent) => {
    const { violations } = await window.axe.run({
      resultTypes: ['violations'],
      elementRef: true,
      rules: { 'label-content-name-mismatch': { enabled: true } },
    });
    const toLetters = (text: string | null) => text?.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '') ?? '';
    function isNamedByLabel(element: Element): boolean {
      const label = element.cloneNode(true) as Element;
      for (const silent of label.querySelectorAll('[aria-hidden=true]')) silent.remove();
      return toLetters(element.ariaLabel).includes(toLetters(label.textContent));
    }
    return violations
      .filter(({ impact }) => impact === 'serious' || impact === 'critical')
      .flatMap(({ id, nodes }) =>
        nodes
          .filter(
            ({ element }) =>
              !(mayBeSilent && id === 'label-content-name-mismatch' && element && isNamedByLabel(element)),
          )
          .map(({ html }) => `${id}: ${html.slice(0, 120)}`),
      );
  }, hasSilentMarks);
}

interface WindowLanguage {
  texts: Texts;
  english: Texts;
}

const SETTLING_MS = 3000;

/**
 * Looks at windows, and gathers all that is wrong with them by place and width, so that one run of a test tells
 * everything. With SHOTS in the environment it leaves a picture of each in that folder.
 */
export function inspectWindows(devicesOwnWords: string) {
  const faults: Record<string, string[]> = {};

  async function inspect(page: Page, place: string, { texts, english }: WindowLanguage, sizes = SIZES): Promise<void> {
    const list = async () => [
      ...(await listLayoutFaults(page, texts, { english, devicesOwnWords })),
      ...(await listAccessFaults(page, true)),
    ];
    for (const size of sizes) {
      await page.setViewport(size);
      const name = `${place}, ${size.width}`;
      const settledAt = Date.now() + SETTLING_MS;
      let found = await list();
      while (found.length > 0 && Date.now() < settledAt) found = await list();
      if (found.length > 0) faults[name] = found;
      if (process.env.SHOTS) await page.screenshot({ path: `${process.env.SHOTS}/${name}.png` });
    }
  }
  return { faults, inspect };
}

import { setTimeout as sleep } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { openSourceLists } from '../support/openSourceLists';
import type { ListStyle } from '../support/sourceLists';
import { compare } from './measure';

const REPORTS_PER_SECOND = 200;
const FRAMES = 120;
const SCROLLED_PX = 40;
const ROUNDS = 5;
const SETTLE_MS = 1500;
const QUIET_MS = 3000;
/** The first source of those that flicker out of sight: far below the screen, and far from the end. */
const FIRST_HIDDEN_SOURCE = 500;

async function openLists() {
  const { page, show: open } = await openSourceLists();
  async function show(...list: Parameters<typeof open>): Promise<void> {
    await open(...list);
    await sleep(SETTLE_MS);
  }
  const readBusyMs = async () => ((await page.metrics()).TaskDuration ?? Number.NaN) * 1000;

  /** Scrolls through the list, and gives what a frame costs. */
  async function scroll(style: ListStyle, isBare: boolean): Promise<number> {
    await show(style, isBare);
    const startMs = await readBusyMs();
    await page.evaluate(
      async (perSecond, frames, px) => {
        const scroller = document.querySelector('[data-virtuoso-scroller]');
        const endReports = perSecond > 0 ? window.flickerSignals(1, perSecond) : () => {};
        for (let frame = 0; frame < frames; frame++) {
          scroller?.scrollBy(0, px);
          await new Promise(requestAnimationFrame);
        }
        endReports();
      },
      isBare ? 0 : REPORTS_PER_SECOND,
      FRAMES,
      SCROLLED_PX,
    );
    return ((await readBusyMs()) - startMs) / FRAMES;
  }

  /** Counts the sources that are drawn for changes of others out of sight. */
  async function countNeedless(style: ListStyle) {
    await show(style, false);
    return page.evaluate(
      async (first, perSecond, quietMs) => {
        const before = window.drawnSources;
        const endReports = window.flickerSignals(first, perSecond);
        await new Promise((resolve) => setTimeout(resolve, quietMs));
        return { reports: endReports(), drawn: window.drawnSources - before };
      },
      FIRST_HIDDEN_SOURCE,
      REPORTS_PER_SECOND,
      QUIET_MS,
    );
  }
  return { scroll, countNeedless };
}

test.for([
  ['the tree of sources', 'default'],
  ['the sources in two columns', 'big'],
] as const)("5,000 sources in 1,000 groups of the small desk's window: %s", async ([name, style]) => {
  const { scroll, countNeedless } = await openLists();
  await compare(
    `a frame of scrolling ${name} under ${REPORTS_PER_SECOND} signal reports a second, against a bare virtual list of its rows`,
    ROUNDS,
    () => scroll(style, false),
    () => scroll(style, true),
  );
  const { reports, drawn } = await countNeedless(style);
  expect(reports).toBeGreaterThan(REPORTS_PER_SECOND);
  console.log(`sources drawn anew in ${name} for ${reports} changes off the screen: ${drawn}`);
});

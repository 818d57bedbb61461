// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import {
  createScrollSyncScheduler,
  findListScrollContainer,
  measureVisibleListKeys,
  restoreScrollTop,
} from './listViewport';

afterEach(() => {
  vi.useRealTimers();
  document.body.replaceChildren();
});

/** Gives an element its place between two heights on the screen. */
function place(element: Element, top: number, bottom: number) {
  element.getBoundingClientRect = () => ({ top, bottom }) as DOMRect;
  return element;
}

test('elements up to 48 px beyond the edge count as visible, and crops never', () => {
  document.body.innerHTML = `<main>
    <p data-islg-tree-row data-bottom="52"><b data-islg-group-id="1"></b></p>
    <p data-islg-tree-row data-bottom="51"><b data-islg-group-id="2"></b></p>
    <p data-islg-tree-row data-bottom="150"><b data-islg-group-id="1" data-islg-source-key="4-2"></b></p>
    <p data-islg-tree-row data-bottom="150"><b data-islg-source-key="5-2" data-islg-crop="1"></b></p>
    <div class="source-group-double-row__group" data-islg-group-id="3" data-bottom="150"></div>
    <i data-islg-source-key="6-2" data-bottom="150"></i>
    <i data-islg-source-key="6-2#crop-1" data-bottom="150"></i>
  </main>`;
  for (const element of document.querySelectorAll('[data-bottom]')) {
    const bottom = Number(element.getAttribute('data-bottom'));
    place(element, bottom - 10, bottom);
  }
  const view = place(document.createElement('div'), 100, 200);
  expect(measureVisibleListKeys(view, document.querySelector('main'))).toEqual({
    groupIds: [1, 3],
    sourceKeys: ['4-2', '6-2'],
  });
  expect(measureVisibleListKeys(view, null)).toEqual({ groupIds: [], sourceKeys: [] });
});

test('a scrolled list reports at most every 100 ms, and once more at rest', () => {
  vi.useFakeTimers();
  const at: number[] = [];
  const start = performance.now();
  const scheduler = createScrollSyncScheduler(() => at.push(performance.now() - start));
  for (let frame = 0; frame < 20; frame += 1) {
    scheduler.scheduleScrollSync();
    scheduler.scheduleScrollSync();
    vi.advanceTimersByTime(16);
  }
  vi.advanceTimersByTime(1000);
  const waits = at.slice(1).map((time, index) => time - (at[index] ?? 0));
  expect(waits.length).toBeGreaterThan(2);
  expect(Math.min(...waits)).toBeGreaterThanOrEqual(100);
  expect(at.at(-1)).toBe(320 + 150);

  scheduler.scheduleScrollSync();
  scheduler.dispose();
  vi.advanceTimersByTime(1000);
  expect(at).toHaveLength(waits.length + 1);
});

test.for([
  [900, 300],
  [-5, 0],
  [120, 120],
] as const)('scrolling to %i ends at %i', ([offset, expected]) => {
  const element = { scrollTop: 50, scrollHeight: 400, clientHeight: 100 } as HTMLElement;
  expect([restoreScrollTop(element, offset), element.scrollTop]).toEqual([expected, expected]);
});

test('the scroller is the page around, the list itself, or what the caller has', () => {
  document.body.innerHTML = `<div class="source-list-container video-source-list"><section>
    <ul data-virtuoso-scroller="true" style="overflow-y: auto"></ul></section></div>`;
  const section = document.querySelector('section');
  const list = document.querySelector('ul');
  const current = document.createElement('div');
  expect(findListScrollContainer(section, { current }, true)).toBe(document.querySelector('.video-source-list'));
  expect(findListScrollContainer(section, { current })).toBe(list);
  list?.remove();
  expect(findListScrollContainer(section, { current })).toBe(current);
  expect(findListScrollContainer(section, undefined)).toBeUndefined();
});

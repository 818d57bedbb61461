import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { SWIPE_WINDOW_MS } from '../../web/kit/controls/smallControls/swipeGesture';
import { ThemeId } from '../../web/kit/theme/tokens';
import { serveKitPage } from '../support/kitPage';

const open = serveKitPage();

const OPEN_LIST = '.ant-select-dropdown:not(.ant-select-dropdown-hidden)';

const specimen = (label: string) => `[data-specimen="${label}"] > :nth-child(2)`;
const readText = (page: Page, selector: string) => page.$eval(selector, (element) => element.textContent);
const readReports = (page: Page) => readText(page, 'main output');
const readStyle = (page: Page, selector: string, property: string) =>
  page.$eval(selector, (element, name) => getComputedStyle(element).getPropertyValue(name), property);
const findCentre = (page: Page, selector: string) =>
  page.$eval(selector, (element): [number, number] => {
    const { x, y, width, height } = element.getBoundingClientRect();
    return [x + width / 2, y + height / 2];
  });

/** Waits until whatever is opening or closing has come to rest. */
const untilStill = (page: Page) =>
  page.waitForFunction(() => !document.querySelector('[class*="-appear"], [class*="-enter"], [class*="-leave"]'));

async function click(page: Page, selector: string, count = 1): Promise<void> {
  await page.waitForSelector(selector, { visible: true });
  await untilStill(page);
  await page.click(selector, { count });
}

async function choose(page: Page, select: string, title: string): Promise<void> {
  await click(page, select);
  await click(page, `${OPEN_LIST} [title="${title}"]`);
}

test('theme and language switch at once, reach dialogs opened from code and survive a reload', async () => {
  const page = await open('dialogs');
  expect(await readStyle(page, 'header', 'background-color')).toBe('rgb(24, 29, 39)');
  await choose(page, '[aria-label="Theme"]', '1 blue');
  await choose(page, '[aria-label="Language"]', '한국어 ko-KR');

  for (const step of ['switched', 'reloaded']) {
    if (step === 'reloaded') await page.reload();
    await click(page, specimen('from code'));
    await page.waitForSelector('.fenn-confirm-modal');
    expect(await readStyle(page, 'header', 'background-color'), step).toBe('rgb(19, 35, 83)');
    expect(await readStyle(page, '.ant-modal-container', 'background-color'), step).toBe('rgb(26, 46, 110)');
    expect(await readText(page, '.ant-modal-confirm-btns'), step).toBe('취소확인');
  }
});

test('a question outlasts Escape and a click beside it, keeps the focus and is answered once', async () => {
  const page = await open('dialogs');
  for (const [dialog, answers] of [
    ['confirm hook', 'ok'],
    ['warning', 'ok · ok'],
  ] as const) {
    await click(page, specimen(dialog));
    await click(page, '.modal-content');
    await page.keyboard.press('Escape');
    await page.mouse.click(...(await findCentre(page, specimen('modal'))));
    await click(page, '.modal-content');
    for (let presses = 0; presses < 5; presses++) await page.keyboard.press('Tab');
    expect(await page.$('#root :focus')).toBeNull();

    await click(page, '.ant-modal-ok-btn', 2);
    await page.waitForSelector('.ant-modal-wrap', { hidden: true });
    expect(await readReports(page)).toBe(answers);
  }
});

test('a dialog opens with the focus in its first field, where Enter does not close it', async () => {
  const page = await open('dialogs');
  await click(page, specimen('modal'));
  await page.waitForSelector('.ant-modal [role=spinbutton]:focus');
  await page.keyboard.press('Enter');
  await click(page, '.ant-modal-footer .ant-btn-primary');
  await expect.poll(() => readReports(page)).toBe('saving · saved');
  await page.waitForSelector(`${specimen('modal')}:focus`);
});

test('a promise dialog gives its answer, or none when it is closed', async () => {
  const page = await open('dialogs');
  for (const button of ['.modal-panel-footer button', '.ant-modal-close']) {
    await click(page, specimen('promise'));
    await click(page, button);
    await page.waitForSelector('.ant-modal-wrap', { hidden: true });
  }
  await expect.poll(() => readReports(page)).toBe('PVW · no answer');
});

test('mixed selects report only real values', async () => {
  const page = await open('smallControls');
  const choices = { 'mixed select': '50', 'mixed tags': '60', 'mixed tree': 'Slides', 'mixed checks': 'Camera 2' };
  for (const [label, title] of Object.entries(choices)) {
    expect(await readText(page, specimen(label))).toContain('Mixed');
    await choose(page, specimen(label), title);
    await page.click('h2');
    await page.waitForSelector(OPEN_LIST, { hidden: true });
    expect(await readText(page, specimen(label))).not.toContain('Mixed');
  }
  expect(await readReports(page)).toBe('"50" · ["60"] · "Slides" · ["Camera 2"]');
});

test('tabs answer once to a tap, not at all when disabled, and to the keyboard with a visible focus', async () => {
  const page = await open('smallControls', { touch: true });
  await page.tap(`${specimen('disabled tabs')} > :nth-child(2)`);
  await page.tap(`${specimen('tabs')} > :nth-child(2)`);
  await expect.poll(() => readReports(page)).toBe('tab 1');
  for (const key of ['ArrowRight', 'ArrowRight', 'Enter'] as const) await page.keyboard.press(key);
  expect(await readReports(page)).toBe('tab 1 · tab 0');
  expect(await readStyle(page, ':focus', 'outline-style')).toBe('solid');
});

test('the whole page draws without an error, and on a touch console even small controls answer within 44 px', async () => {
  const page = await open(undefined, { touch: true, size: 'small', theme: ThemeId.white, locale: 'zh-CN' });
  const pressables =
    'main :is(.ant-btn, .ant-switch, .ant-select, .ant-picker, .ant-collapse-header, .panel-radio-item, .ant-tabs-tab, .ant-alert-close-icon)';
  await untilStill(page);
  const missed = await page.$$eval(pressables, (controls) =>
    controls.map((control) => {
      control.scrollIntoView({ block: 'center' });
      const { x, y, width, height } = control.getBoundingClientRect();
      const hits = (dx: number, dy: number) =>
        control.contains(document.elementFromPoint(x + width / 2 + dx, y + height / 2 + dy));
      return hits(-21, 0) && hits(21, 0) && hits(0, -21) && hits(0, 21) ? '' : control.className;
    }),
  );
  expect(new Set(missed)).toEqual(new Set(['']));
});

test('a drag shows where it is welcome, drops only there, and Escape calls it off', async () => {
  const page = await open('gestures', { theme: ThemeId.gray });
  const [green, red] = ['rgb(23, 207, 42)', 'rgb(228, 50, 50)'];
  const moveTo = async (label: string) => page.mouse.move(...(await findCentre(page, specimen(label))));
  async function drag(...stations: [label: string, color: string][]): Promise<void> {
    await moveTo('drag me');
    await page.mouse.down();
    for (const [label, color] of stations) {
      await moveTo(label);
      await expect.poll(() => readStyle(page, '.kit-drag-box', 'border-top-color')).toBe(color);
    }
  }

  await drag(['free fader', green], ['locked fader', red]);
  await page.mouse.up();
  await drag(['free fader', green]);
  await page.keyboard.press('Escape');
  await page.mouse.up();
  await drag(['spare fader', green], ['swipe', red], ['spare fader', green], ['free fader', green]);
  await page.mouse.up();
  await expect.poll(() => readReports(page)).toBe('Opacity on free fader');
});

test('a finger drags and swipes; one that has rested does not swipe', async () => {
  const page = await open('gestures', { touch: true });
  const { touchscreen } = page;
  await touchscreen.touchStart(...(await findCentre(page, specimen('drag me'))));
  await touchscreen.touchMove(...(await findCentre(page, specimen('spare fader'))));
  await touchscreen.touchEnd();
  await expect.poll(() => readReports(page)).toBe('Opacity on spare fader');

  const [x, y] = await findCentre(page, specimen('swipe'));
  const input = await page.createCDPSession();
  // Swipes over a control. The events carry their own times, so that a busy machine does not turn a swipe into a rest.
  async function swipe(dx: number, dy: number, restMs: number): Promise<string | null> {
    const startS = Date.now() / 1000;
    const timestamp = startS + restMs / 1000;
    await input.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }], timestamp: startS });
    await input.send('Input.dispatchTouchEvent', {
      type: 'touchMove',
      touchPoints: [{ x: x + dx, y: y + dy }],
      timestamp,
    });
    await input.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp });
    await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve))));
    return readText(page, specimen('swipe'));
  }
  expect(await swipe(60, 5, 20)).toBe('horizontal');
  expect(await swipe(40, 40, 20)).toBe('vertical');
  expect(await swipe(60, 5, SWIPE_WINDOW_MS + 50)).toBe('vertical');
});

test('two fingers pinch what is made for it, and never zoom the page', async () => {
  const page = await open('gestures', { touch: true });
  const input = await page.createCDPSession();
  async function pinch(selector: string, reachPx: number): Promise<void> {
    const [x, y] = await findCentre(page, selector);
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: number[]) =>
      input.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: places.map((place, id) => ({ x: x + place, y, id })),
      });
    await touch('touchStart', -reachPx);
    await touch('touchStart', -reachPx, reachPx);
    for (const times of [1.1, 2, 7]) await touch('touchMove', -reachPx, reachPx * times);
    await touch('touchEnd');
  }
  await pinch(specimen('pinch'), 10);
  await expect.poll(() => readText(page, specimen('pinch'))).toContain('2.00');
  // The browser takes no notice of two fingers that are close together.
  await pinch('header', 60);
  await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve))));
  expect(await page.evaluate(() => visualViewport?.scale)).toBe(1);
});

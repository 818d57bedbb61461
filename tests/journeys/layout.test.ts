import { PNG } from 'pngjs';
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import type { Dictionary } from '../../web/kit/locale/dictionary';
import { EN_MESSAGES, ZH_CN_MESSAGES, ZH_TW_MESSAGES } from '../../web/veskos/foundation/messages/dictionaries';
import { openPage } from '../support/operator';
import { createOtherConsole } from '../support/otherConsole';
import { listAccessFaults, listLayoutFaults } from '../support/pageFaults';
import { A, B } from '../support/showBench';

const LANGUAGES = { 中文: ZH_CN_MESSAGES, 繁體中文: ZH_TW_MESSAGES, English: EN_MESSAGES };
const SMALLEST = { width: 1280, height: 720 };
const WINDOWS = [{ width: 2560, height: 1440 }, { width: 1920, height: 1080 }, SMALLEST];
/** For each page, a part that comes last. The page is complete once it is there. */
const LAST_PARTS: Record<string, string | undefined> = {
  '/device': '.cards li',
  '/screen': '.connector-chip',
  '/screen-led': '.port-backup',
  '/editor': '.source-tile',
  '/mvr': '.mvr-templates button',
  '/monitor': '.counts',
  '/audio-matrix': '.audio-matrix-grid canvas',
  '/device-upgrade': 'tbody tr',
  '/plan': '.plan-calendar .day',
};

/** The pages behind the settings menu, by their rows there, each with a part that comes last. */
const MENU_PAGES = { uniformControl: '.relations li', linkSetting: '.link-sources.local li' };

/** What spoils the operating page, and the fault that must then be found. */
const DAMAGES: [style: string, fault: string][] = [
  ['body { width: 101vw }', 'the page overflows'],
  ['[data-key=take] { translate: 0 40px }', 'control cut off: TAKE'],
  ['[data-key=take] { translate: -100% }', 'control covered: CUT'],
  ['.source-tile .name { width: 30px; text-overflow: clip !important }', 'text cut off: Camera 2'],
  ['.position-fields input { max-width: 12px }', 'number cut off: X'],
  ['.layer-canvas canvas { visibility: hidden }', 'the canvas is blank'],
];
const BAD_LABELS: [label: string, fault: string][] = [
  ['', 'no label'],
  ['switching-match', 'not translated: switching-match'],
  ['Target: {names}', 'not translated: Target: {names}'],
];

/** Whether the canvas is still blank. Without streams the layers are hatched in greys brighter than all behind them. */
async function isCanvasBlank(page: Page): Promise<boolean> {
  const box = await (await page.$('.view-window[data-scene=PGM]'))?.boundingBox();
  if (!box) return true;
  const clip = { x: box.x + 8, y: box.y + box.height / 2, width: box.width - 16, height: 1 };
  const { data, width } = PNG.sync.read(Buffer.from(await page.screenshot({ clip, captureBeyondViewport: false })));
  const pixels = Array.from({ length: width }, (_, at) => data.subarray(at * 4, at * 4 + 3));
  return pixels.filter((pixel) => Math.min(...pixel) > 52).length < width / 2;
}

async function openPages() {
  const operator = await openPage('/device');
  const { page, service, goTo } = operator;
  const routes = await page.$$eval('nav [data-route]', (links) => links.map((link) => link.getAttribute('data-route')));
  expect(routes).toEqual(expect.arrayContaining(Object.keys(LAST_PARTS)));
  // The streams are refused, because moving pictures would only slow the large windows down.
  service.faults.add({ kind: 'streamRefusal' });
  const { other } = createOtherConsole(service);
  other('PUT node/link/group', { sn: A, body: { linkId: 'L', name: 'Stage', list: [{ sn: A }, { sn: B }] } });
  other('PUT interface/link-share', { sn: A, body: [{ interfaceId: 1 }] });
  other('PUT interface/general', {
    sn: A,
    body: [{ interfaceId: 1, general: { name: 'Camera 1 beside the mixing desk' } }],
  });
  other('PUT node/general', { sn: A, body: { general: { name: 'Stage left, in the rack behind the mixing desk' } } });
  const advanceCtrl = [{ modelId: 30006, enable: 1, masterDevice: A }];
  other('PUT vexhub/project/union-switch', { sn: A, body: { projectId: 'PRJ1', advanceCtrl } });
  service.cause(B, 'cascade', { previousSn: A });
  const devicesOwnWords = JSON.stringify(service.state);

  async function listFaults(messages: Dictionary): Promise<string[]> {
    const faults = await listLayoutFaults(page, messages, { english: EN_MESSAGES, devicesOwnWords });
    const isBlank = page.url().endsWith('/editor') && (await isCanvasBlank(page));
    return [...faults, ...(isBlank ? ['the canvas is blank'] : [])];
  }

  /** Opens all pages in turn, some also with a layer or an input selected. */
  async function onEachPage(check: (route: string) => Promise<void>): Promise<void> {
    for (const route of routes.flatMap((one) => one ?? [])) {
      await goTo(route);
      await page.waitForSelector(LAST_PARTS[route] ?? 'main *:not(.fallback-loading, .fallback-loading *)');
      if (route === '/editor') await operator.click('.scene-layers button');
      await check(route);
      if (route !== '/device') continue;
      await operator.click('[data-tester--id=device-home-inputs]');
      await operator.click('.interface-card');
      await check('the settings of an input');
      await operator.click('[data-tester--id=device-home-outputs]');
      await operator.click('.interface-card');
      await operator.click('.attribute-panel [data-tester--id=device-attribute-effect]');
      await check('the picture of an output');
    }
    for (const [row, lastPart] of Object.entries(MENU_PAGES)) {
      await operator.click('#settings');
      await operator.click(`[data-menu-id$="-${row}"]`);
      await page.waitForSelector(lastPart);
      await check(row);
    }
  }

  return { ...operator, listFaults, onEachPage };
}

// Each check reads the whole page, which takes long on a busy machine.
test.each(Object.entries(LANGUAGES))(
  'every page holds in every width: %s',
  { timeout: 180_000 },
  async (language, messages) => {
    const { page, chooseFromMenu, listFaults, onEachPage } = await openPages();
    await chooseFromMenu('#language', language);
    await onEachPage(async (route) => {
      for (const size of WINDOWS) {
        await page.setViewport(size);
        const message = `${route}, ${size.width}`;
        await expect.poll(() => listFaults(messages), { message }).toEqual([]);
        await expect.poll(() => listAccessFaults(page), { message }).toEqual([]);
      }
    });
  },
);

test('a finger has room on every control', async () => {
  const { page, click, goTo, listFaults, onEachPage } = await openPages();
  await page.setViewport(SMALLEST);
  const session = await page.createCDPSession();
  await session.send('Emulation.setTouchEmulationEnabled', { enabled: true });
  const check = (message: string) => expect.poll(() => listFaults(EN_MESSAGES), { message }).toEqual([]);
  await onEachPage(async (route) => {
    await check(route);
    if (route !== '/plan') return;
    // The whole day answers, and its number stays clear of the plans below.
    const readTop = (selector: string) =>
      page.$eval(selector, (element) => {
        const words = document.createRange();
        words.selectNodeContents(element);
        return words.getBoundingClientRect().top;
      });
    expect(await readTop('.plan-calendar .day')).toBeLessThan((await readTop('.plan-calendar .day + *')) - 12);
  });
  await goTo('/editor');
  await click('.scene-layers button');
  for (const tabs of ['.layer-attr-tab .panel-radio', '.attribute-side > .panel-radio']) {
    await page.waitForSelector(tabs);
    for (const place of await page.$$eval(`${tabs} > *`, (found) => found.map((_, at) => at + 1))) {
      await click(`${tabs} > :nth-child(${place})`);
      await check(`${tabs} ${place}`);
    }
  }
  await page.addStyleTag({ content: '[data-key=take] { height: 30px; min-height: 0 !important }' });
  await expect.poll(() => listFaults(EN_MESSAGES)).toContain('too small to touch: TAKE');
});

// One rule is enough to spoil it: `:has(…) > *`, or any other whose last part behind `:has()` names no class or element.
test('with the styles of all pages, a new part has the browser style nothing else', async () => {
  const { page, goTo, onEachPage } = await openPages();
  await onEachPage(async () => {});
  await goTo('/editor');
  await page.waitForSelector('.source-tile');

  /** The share of the page that is styled for a part that comes and goes. */
  async function measureShare(tag: string): Promise<number> {
    await page.tracing.start({ categories: ['devtools.timeline'] });
    const size = await page.$eval(
      '.scene-layers',
      (list, name) => {
        const part = document.createElement(name);
        list.append(part);
        getComputedStyle(part).color;
        part.remove();
        getComputedStyle(list).color;
        return document.querySelectorAll('*').length;
      },
      tag,
    );
    const { traceEvents } = JSON.parse(new TextDecoder().decode(await page.tracing.stop()));
    const styled = traceEvents.flatMap((event: { args?: { elementCount?: number } }) => event.args?.elementCount ?? []);
    expect(styled).not.toEqual([]);
    return Math.max(...styled) / size;
  }
  for (const tag of ['button', 'input', 'li', 'svg']) {
    await expect.poll(() => measureShare(tag), { message: tag }).toBeLessThan(0.2);
  }
});

test('a spoilt page is found out', async () => {
  const { page, service, click, goTo, listFaults } = await openPages();
  await page.setViewport(SMALLEST);
  await goTo('/editor');
  await page.waitForSelector('.source-tile');
  await click('.scene-layers button');
  await expect.poll(() => listFaults(EN_MESSAGES)).toEqual([]);

  // The menu button of a card shows only when it is wanted.
  for (const card of ['.preset-item', '.source-tile']) {
    const readOpacity = () => page.$eval(`${card} .more`, (button) => getComputedStyle(button).opacity);
    expect(await readOpacity(), card).toBe('0');
    await page.hover(card);
    await expect.poll(readOpacity).toBe('1');
  }

  for (const [content, fault] of DAMAGES) {
    const style = await page.addStyleTag({ content });
    expect(await listFaults(EN_MESSAGES)).toContain(fault);
    await style.evaluate((element) => element.remove());
  }
  for (const [label, fault] of BAD_LABELS) {
    await page.$eval('[data-key=match]', (key, textContent) => Object.assign(key, { textContent }), label);
    expect((await listFaults(EN_MESSAGES)).join()).toContain(fault);
  }
  expect(await listFaults(ZH_CN_MESSAGES)).toContain('not translated: Operate');

  // A refusal is shown below the top bar and away from the keys.
  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'POST vexhub/preset/apply', times: 1 });
  await click('.preset-item .load');
  const message = await page.waitForSelector('.toast');
  const [told, keys] = await Promise.all([message?.boundingBox(), (await page.$('.switching-block'))?.boundingBox()]);
  expect(told?.y).toBe(60);
  expect(told && told.x + told.width).toBeLessThanOrEqual(keys?.x ?? 0);
});

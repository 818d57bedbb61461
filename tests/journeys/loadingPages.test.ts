import { expect, test } from 'vitest';
import { openPage } from '../support/operator';

const WAITING = '#Fallback_Loading .ant-spin';

test('a page that is slow to load says so, and what must stay in reach is never covered', async () => {
  const { page, goTo, untilGone } = await openPage('/device');
  const files = await page.createCDPSession();
  await files.send('Fetch.enable', { patterns: [{ urlPattern: '*ScreenEditPage*.js' }] });
  const held = new Promise<string>((resolve) =>
    files.once('Fetch.requestPaused', ({ requestId }) => resolve(requestId)),
  );
  await goTo('/screen');
  const requestId = await held;
  await page.waitForSelector(WAITING, { visible: true });
  await files.send('Fetch.continueRequest', { requestId });
  await files.send('Fetch.disable');
  await page.waitForSelector('.connector-chip');
  await untilGone(WAITING);

  await goTo('/editor');
  await page.waitForSelector('.source-tile');
  const covered = await page.evaluate(() => {
    // Another element of the same class stands in for the page's overlay, which appears only for slow requests.
    const overlay = Object.assign(document.createElement('div'), { className: 'global-loading' });
    document.body.append(overlay);
    const isCovered = (selector: string) => {
      const { x = 0, y = 0, width = 0, height = 0 } = document.querySelector(selector)?.getBoundingClientRect() ?? {};
      return document.elementFromPoint(x + width / 2, y + height / 2) === overlay;
    };
    return ['.source-tile', '.layer-canvas', '.side-navigation a', '.top-bar button', '[data-key=take]'].filter(
      isCovered,
    );
  });
  expect(covered).toEqual(['.source-tile', '.layer-canvas']);
});

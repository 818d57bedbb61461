import { expect, test } from 'vitest';
import { ROUTES } from '../../web/veskos/foundation/config/routes';
import { openCanvasPage } from '../support/canvasPage';
import { openPage } from '../support/operator';
import { MAIN } from '../support/showBench';

const SN = 'SIM30006A';
const WALL = { width: 3840, height: 1080 };

test.runIf(process.platform === 'linux')('a tile shows its source live, and never a picture that stands', async () => {
  const { page, service, click, text } = await openPage(ROUTES.editor);
  await page.waitForSelector('.source-tile canvas');
  const readColour = () =>
    page.$eval('.source-tile canvas', (canvas) => {
      const [red = 0, green = 0, blue = 0, alpha] = canvas.getContext('2d')?.getImageData(6, 6, 1, 1).data ?? [];
      if (alpha === 0) return 'stand-in';
      return green > 150 && green > 2 * red && green > blue ? 'green' : green < 30 ? 'dark' : 'other';
    });
  const picture = () => expect.poll(readColour);
  const setSignal = (signal: 'none' | 'good') => service.cause(SN, 'signal', { interfaceId: 1, signal });
  await picture().toBe('green');

  // With its new size the picture goes on at once, long before a stall would count as one.
  service.faults.add({ kind: 'streamResize', sn: SN, times: 1 });
  await new Promise((resolve) => setTimeout(resolve, 1500));
  setSignal('none');
  await expect.poll(readColour, { timeout: 8000 }).toBe('dark');
  setSignal('good');
  await picture().toBe('green');

  // The new picture can only come by a new connection.
  service.faults.add({ kind: 'streamGap', sn: SN, times: 1 });
  service.faults.add({ kind: 'streamRefusal', sn: SN, times: 1 });
  await picture().toBe('stand-in');
  setSignal('none');
  await picture().toBe('dark');

  service.faults.add({ kind: 'streamStall', sn: SN, durationMs: 6000, times: 1 });
  await picture().toBe('stand-in');
  setSignal('good');
  await picture().toBe('green');

  // The first call at the new address fails, or the picture would be back before anyone has seen it go.
  service.faults.add({ kind: 'streamRefusal', sn: SN, times: 1 });
  service.cause(SN, 'streamAddress', { path: '/echo/1' });
  await picture().toBe('stand-in');
  await picture().toBe('green');
  await click('[aria-label="Input View Settings"]');
  await click('.input-view-settings [aria-label="Stage left"]');
  await click('.action-dialog .ant-btn-primary');
  await text('.source-tile small').toBe('Input view turned off');
  await picture().toBe('stand-in');
});

test.runIf(process.platform === 'linux')('layers show their sources live, also while they fade', async () => {
  const { service, locateWindow, readColour, holdTBar } = await openCanvasPage();
  // Here both looks show a source, and nothing of its picture moves.
  const [x, y] = [3200, 560];
  const preview = (await locateWindow(MAIN, 'PVW', WALL))(x, y);
  const programme = (await locateWindow(MAIN, 'PGM', WALL))(x, y);
  const standIns = [await readColour(preview), await readColour(programme)];
  service.faults.clear();
  await expect.poll(() => readColour(preview)).not.toEqual(standIns[0]);
  await expect.poll(() => readColour(programme)).not.toEqual(standIns[1]);

  const [next, old] = [await readColour(preview), await readColour(programme)];
  await holdTBar(50);
  const readDistance = async () =>
    Math.hypot(...(await readColour(programme)).map((value, at) => value - ((next[at] ?? 0) + (old[at] ?? 0)) / 2));
  expect(Math.hypot(...next.map((value, at) => value - (old[at] ?? 0)))).toBeGreaterThan(50);
  await expect.poll(readDistance).toBeLessThan(4);
});

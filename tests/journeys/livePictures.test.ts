import { expect, test } from 'vitest';
import { ROUTES } from '../../web/veskos/foundation/config/routes';
import { openPage } from '../support/operator';

const SN = 'SIM30006A';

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

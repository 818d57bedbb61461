import { expect, test, vi } from 'vitest';
import { LayerTypeBit, RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { LayerSourceType } from '../../web/veskos/foundation/enums/source';
import { openCanvasPage } from '../support/canvasPage';
import { rect } from '../support/rect';
import { A, MAIN } from '../support/showBench';

const MAIN_SIZE = { width: 3840, height: 1080 };

/** Two places between the seeded layers of the preview, on the card of the first device. */
const [FREE_CORNER, FREE_EDGE] = [
  [60, 40],
  [1850, 40],
] as const;

test('the page knows by itself when a card is full, and without a sound plug-in the device says the same', async () => {
  const operator = await openCanvasPage({ widthPx: 1600, heightPx: 1000 });
  const { page, service, device, send, locateWindow, holdSource, dropSource, text } = operator;
  const answer = vi.spyOn(service, 'answer');
  const countAssessments = () => answer.mock.calls.filter(([{ name }]) => name.includes('/assess/layers-')).length;
  const countLayers = () => device(A).layerList.length;
  const readReason = () => page.$eval('.drag-box', (box) => box.textContent);
  const readPlugin = () =>
    page.evaluate((sn) => {
      const bridge = Reflect.get(window, '__RESOURCE_ASSESS_DEBUG__');
      const known: { deviceSn: string; pluginEnable: boolean; md5: string }[] = bridge?.listDevices() ?? [];
      return known.find(({ deviceSn }) => deviceSn === sn);
    }, A);
  const isJudgedHere = async () => (await readPlugin())?.pluginEnable ?? false;

  /** The device comes back with another plug-in. */
  async function exchangePlugin(fault: 'throwing' | 'altered'): Promise<void> {
    const before = await readPlugin();
    service.cause(A, 'assessPlugin', { fault });
    service.cause(A, 'condition', { online: 0 });
    await page.waitForSelector('.view-window .offline');
    service.cause(A, 'condition', { online: 1 });
    await expect.poll(readPlugin).not.toEqual(before);
  }

  await expect.poll(isJudgedHere).toBe(true);

  const general = { sourceId: 1, sourceType: LayerSourceType.input };
  const layerIdObj = { type: LayerTypeBit.normal, sceneType: RegionFlag.PVW, attachScreenId: 1 };
  const windows = [0, 1, 2].map((at) => rect(0, 1000 - at * 70, 64, 64));
  send(
    A,
    'PUT layers/create',
    windows.map((window) => ({ layerIdObj, window, source: { general } })),
  );
  const preview = await locateWindow(MAIN, 'PVW', MAIN_SIZE);
  await text(`.view-window[data-guid="${MAIN}"][data-scene=PVW] .resources`).toContain('6/');
  const full = countLayers() + 1;
  await dropSource(A, 'Camera 2', preview(...FREE_CORNER));
  await expect.poll(countLayers).toBe(full);

  await holdSource(A, 'Camera 1', preview(...FREE_EDGE), false);
  const reason = await readReason();
  expect(reason).toContain('main layer limit');
  await page.mouse.up();
  expect([countLayers(), countAssessments()]).toEqual([full, 0]);

  await exchangePlugin('throwing');
  await exchangePlugin('altered');
  await expect.poll(isJudgedHere).toBe(false);
  await holdSource(A, 'Camera 1', preview(...FREE_EDGE), false);
  expect(await readReason()).toBe(reason);
  await page.mouse.up();
  expect([countLayers(), countAssessments()]).toEqual([full, 1]);
});

import { PNG } from 'pngjs';
import { expect, test } from 'vitest';
import { LayerTypeBit, RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { LayerSourceType } from '../../web/veskos/foundation/enums/source';
import { findLayoutFaults } from '../support/findLayoutFaults';
import { readText, startHosted } from '../support/hostedConsole';
import { verbsOn } from '../support/show/verbs';

const M = 'SIM30006M';
const WALL = `${M}-1`;
const MONITOR = `${M}-6`;
const MONITOR_SIZE = { width: 1920, height: 1080 };
const WALL_SIZE = { width: 3840, height: 2160 };
const LIVE_TAB = ['.source-library [role=tab][title=BKG]', '.background-tab [role=tab][title="Live BKG"]'] as const;
/** How long the mouse must rest on a card before it can be dragged. */
const HOLD_MS = 400;

/** Opens the operating page of the third project, with its screen of four outputs. */
async function openWall() {
  const { openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  await page.setViewport({ width: 1600, height: 1000 });
  const hands = verbsOn(page);
  const text = (selector: string) => expect.poll(() => readText(page, selector));
  await text('[data-sn=SIM30006A] .device-activity').toBe('Online');
  await hands.chooseFromMenu('#project', 'Open project');
  await hands.tick('PRJ3');
  await hands.click('[role=dialog] .ant-btn-primary');
  await hands.untilGone('[role=dialog]');
  await text(`[data-sn=${M}] .device-activity`).toBe('Online');
  await hands.enter(M);
  await hands.goTo('/editor');
  await hands.chooseScreens(WALL);
  return { ...hands, text, service: simulator.service };
}

const isRed = ([red = 0, , blue = 0]: Uint8Array) => red > blue + 60;

test('a live background is built from two inputs, taken to air, and watched on the multiviewer', async () => {
  const operator = await openWall();
  const { page, service, goTo, click, until, untilGone, text, hold, pointAt, locateWindow, dropSource, take } =
    operator;
  const device = () => service.state.devices[M];
  /** The input that a stored background shows on each output. */
  const readStored = (serial: number) => {
    const item = device()?.liveBkgSourceList.find((one) => one.serial === serial);
    return item && Object.fromEntries(item.sourceList.map(({ id, outputId }) => [outputId, id]));
  };

  await click(LIVE_TAB[0]);
  await click(LIVE_TAB[1]);
  await click('.live-bkg-operates ::-p-text(Edit)');
  await click('.livebkg-slot-list-container [data-serial="2"] button');
  await text('.toolbar').toContain('Live BKG-02');
  await click('.source-library [role=tab][title=Input]');
  const wall = await locateWindow(WALL, 'live', WALL_SIZE);
  await dropSource(M, 'Slides', wall(300, 300));
  await dropSource(M, 'Camera right', wall(2200, 300));
  await dropSource(M, 'Camera left', wall(300, 300));
  await dropSource(M, 'Notes', wall(300, 1500));
  await expect.poll(async () => (await page.evaluate(findLayoutFaults, 'body')).faults).toEqual([]);
  await page.mouse.click(...wall(300, 1500));
  await page.keyboard.press('Delete');
  await untilGone('[aria-label="Delete: Notes"]');

  // A refused save keeps the edit, so that the operator can try again.
  service.faults.add({ kind: 'refusal', code: 8311, endpoint: 'POST interface/live-bkg/create', times: 1 });
  await click('.toolbar ::-p-text(Save)');
  await text('.toast').toContain('Live BKG abnormal');
  for (const way of ['.toolbar ::-p-text(Back)', '.livebkg-slot-list-container [data-serial="3"] button']) {
    await click(way);
    await text('[role=dialog]').toContain('discard changes');
    await click('[role=dialog] ::-p-text(No)');
    await untilGone('[role=dialog]');
  }
  await click('.toolbar ::-p-text(Save)');
  await expect.poll(() => readStored(2)).toEqual({ 101: 21, 102: 22 });

  await click('.toolbar ::-p-text(Back)');
  await click(LIVE_TAB[0]);
  await click(LIVE_TAB[1]);
  const preview = await locateWindow(WALL, 'PVW', WALL_SIZE);
  await page.mouse.move(...(await pointAt('.live-bkg-card[data-serial="2"] > .grip')));
  await page.mouse.down();
  // The page counts the time, which begins later on a busy machine.
  await page.evaluate((ms) => new Promise((resolve) => setTimeout(resolve, ms)), HOLD_MS);
  await page.mouse.move(...preview(1900, 1000), { steps: 4 });
  await until('.drag-box[data-allowed=true]');
  await page.mouse.up();
  await until('.live-bkg-card[data-serial="2"][data-pvw=true]');
  await take();
  await until('.live-bkg-card[data-serial="2"][data-pgm=true]');
  const onAir = device()?.layerList.find(
    ({ enable, layerIdObj }) =>
      enable &&
      layerIdObj.type === LayerTypeBit.bkg &&
      layerIdObj.sceneType === RegionFlag.PGM &&
      layerIdObj.screenGuid === WALL,
  );
  expect(onAir?.source.general).toMatchObject({ sourceType: LayerSourceType.liveBKG, sourceName: 'Live BKG-02' });

  // The multiviewer takes a layout, and shows that programme in one of its windows.
  await goTo('/mvr');
  await click('.mvr-screens ::-p-text(Room monitor)');
  await click('[aria-label="Apply layout 2×2"]');
  await click('.source-library [role=tab][title=Screen]');
  const monitor = await locateWindow(MONITOR, 'PGM', MONITOR_SIZE);
  await hold(await pointAt(`.source-library [data-source="${LayerSourceType.PGM}-1"] > .grip`), monitor(300, 200));
  await until('.drag-box[data-allowed=true]');
  await page.mouse.up();
  await untilGone('.drag-box');

  /** The pixels along the lower edge of the left camera, where a dot runs. */
  async function readCamera(): Promise<Uint8Array> {
    const [[x, y], [right, bottom]] = [monitor(10, 235), monitor(470, 265)];
    const clip = { x, y, width: right - x, height: bottom - y };
    return PNG.sync.read(Buffer.from(await page.screenshot({ clip, captureBeyondViewport: false }))).data;
  }
  await expect.poll(async () => isRed(await readCamera())).toBe(true);
  const before = await readCamera();
  await expect.poll(async () => Buffer.compare(before, await readCamera())).not.toBe(0);
});

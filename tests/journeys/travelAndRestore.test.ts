import { expect, test } from 'vitest';
import { LayerBorderType } from '../../web/veskos/foundation/enums/layer';
import { OnOff } from '../../web/veskos/foundation/enums/screen';
import { openCanvasPage } from '../support/canvasPage';
import { rect } from '../support/rect';
import { presetTool } from '../support/show/presetVerbs';
import { DIALOG } from '../support/show/screenVerbs';
import { A, MAIN } from '../support/showBench';

const WALL = { width: 3840, height: 1080 };
/** A layer in the preview, 480 by 270 pixels. */
const PRESENTER = 98305;
/** The serial of the preset that is saved here. */
const SIZES = 7;

test('a layer travels to air, and a preset brings back only the parts that it was saved with', async () => {
  const { page, click, untilGone, drag, service, ...operator } = await openCanvasPage({
    widthPx: 1600,
    heightPx: 1000,
  });
  const readWindow = () => service.state.devices[A]?.layerList.find(({ layerId }) => layerId === PRESENTER)?.window;
  const preview = await operator.locateWindow(MAIN, 'PVW', WALL);

  // The layer has a red border, and passes a point where neither look is red. A mere fade would not show red there.
  const [color, size] = [
    { R: 255, G: 0, B: 0 },
    { hWidth: 240, vWidth: 135 },
  ];
  const border = { enable: OnOff.on, type: LayerBorderType.HARD_INNER, color, size };
  operator.other('PUT layers/border', { sn: A, body: [{ layerId: PRESENTER, border }] });
  const programme = await operator.locateWindow(MAIN, 'PGM', WALL);
  const readRed = async () => (await operator.readColour(programme(1400, 600)))[0] ?? 0;
  const limit = (await readRed()) + 15;
  await operator.setTakeDuration(5);
  await operator.take();
  await expect.poll(readRed, { timeout: 5000 }).toBeGreaterThan(limit);
  await operator.untilSwitchable();
  expect(await readRed()).toBeLessThan(limit);
  // With swap, this brings the layer back into the preview.
  await operator.cut();
  await expect.poll(readWindow).toEqual(rect(1240, 680, 480, 270));

  await click(presetTool('Save preset'));
  const option = (title: string) => `${DIALOG} .preset-params .ant-tree-treenode:has([title="${title}"])`;
  await click(`${option('Layer')} .ant-tree-switcher`);
  await click(`${option('Position')} .ant-tree-checkbox`);
  await page.locator('#preset-name').fill('Sizes');
  await click(`${DIALOG} .ant-btn-primary`);
  await untilGone(DIALOG);

  // The layer snaps into the corner, and its size to half the screen.
  await drag(preview(1400, 800), preview(168, 128));
  await expect.poll(readWindow).toEqual(rect(0, 0, 480, 270));
  await drag(preview(480, 270), preview(955, 535));
  await expect.poll(readWindow).toEqual(rect(0, 0, 960, 540));
  await operator.loadPreset(SIZES);
  await expect.poll(readWindow).toEqual(rect(0, 0, 480, 270));
});

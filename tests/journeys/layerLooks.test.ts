import { expect, test } from 'vitest';
import { factoryCutout } from '../../simulator/model/interfaces/factorySettings';
import type { Rectangle } from '../../web/common/geometry/shapes';
import { AudioMuteState, AudioSourceKind } from '../../web/veskos/foundation/enums/audio';
import { ThreeDSourceFormat } from '../../web/veskos/foundation/enums/colour';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { CutoutType } from '../../web/veskos/foundation/enums/layer';
import { OnOff } from '../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../web/veskos/foundation/enums/source';
import type { LayerRecord } from '../../web/veskos/foundation/types/layer';
import { openCanvasPage, SLIDES_COLOUR } from '../support/canvasPage';
import { rect } from '../support/rect';
import { A, MAIN } from '../support/showBench';

const { on, off } = OnOff;
const WALL = { width: 3840, height: 1080 };
const [SLIDES, INSET] = [98304, 98305];
const EMPTY_SCREEN = [33, 38, 48];
/** The colours of the guest's picture, and those of the matte's halves. */
const [GREEN, JACKET, WHITE, BLACK] = [
  [26, 204, 51],
  [38, 51, 128],
  [255, 255, 255],
  [0, 0, 0],
];
const [GUEST, MATTE] = [10, 6];

test.runIf(process.platform === 'linux')('the canvas shows the look of a layer as it will air', async () => {
  const { service, page, other, locateWindow, readColour, text } = await openCanvasPage({
    widthPx: 1600,
    heightPx: 900,
  });
  service.faults.clear();
  const preview = await locateWindow(MAIN, 'PVW', WALL);
  const places = {
    /** A place of the inset, on the right below its label, where the guest's wall is. */
    wall: preview(1680, 830),
    jacket: preview(1390, 897),
    /** A place of the inset, at its lower left. */
    edge: preview(1300, 937),
    /** A place of the slides behind the inset. */
    left: preview(400, 400),
    right: preview(1600, 400),
  };
  const distance = async (place: keyof typeof places, colour: number[]) =>
    Math.hypot(...(await readColour(places[place])).map((value, at) => value - (colour[at] ?? 0)));
  const see = (place: keyof typeof places, colour: number[] | undefined, message: string) =>
    expect.poll(() => distance(place, colour ?? []), { message: `${message}: ${place}` }).toBeLessThan(14);
  const show = (layerId: number, sourceId: number) =>
    other('PUT layers/source', {
      sn: A,
      body: [{ layerId, source: { general: { sourceId, sourceType: LayerSourceType.input } } }],
    });
  const key = (cutout: object) =>
    other('PUT layers/cutout', { sn: A, body: [{ layerId: INSET, cutout: { ...factoryCutout(), ...cutout } }] });

  const source = { id: 1, type: AudioSourceKind.follow, sceneType: RegionFlag.PGM };
  other('POST vexhub/screen/audio', {
    body: [{ screenGuid: MAIN, audio: { volume: 50, isMute: AudioMuteState.normal, source: [source] } }],
  });
  await text('[data-scene=PGM] .programme-audio').toBe('IN 1-1(Embedded)');

  show(INSET, GUEST);
  await see('wall', GREEN, 'live');
  await see('jacket', JACKET, 'live');
  await see('right', SLIDES_COLOUR, 'live');

  other('PUT layers/inverse', { sn: A, body: [{ layerId: INSET, isInverse: on }] });
  await see('wall', [229, 51, 204], 'inverse');
  other('PUT layers/inverse', { sn: A, body: [{ layerId: INSET, isInverse: off }] });
  other('PUT layers/monochrome', { sn: A, body: [{ layerId: INSET, isMonochrome: on }] });
  await see('wall', [155, 155, 155], 'monochrome');
  other('PUT layers/monochrome', { sn: A, body: [{ layerId: INSET, isMonochrome: off }] });
  await see('wall', GREEN, 'untouched again');

  const picked = { color: { R: 26, G: 204, B: 51 } };
  for (const type of [CutoutType.color, CutoutType.intelligent]) {
    const { hue, intelligence } = factoryCutout();
    key({ enable: on, type, hue: { ...hue, ...picked }, intelligence: { ...intelligence, ...picked } });
    await see('wall', SLIDES_COLOUR, `keyed by type ${type}`);
    await see('jacket', JACKET, `keyed by type ${type}`);
    key({ enable: off });
    await see('wall', GREEN, 'not keyed');
  }

  // The matte's white half stays, in the foreground colour.
  show(INSET, MATTE);
  await see('jacket', WHITE, 'matte');
  await see('wall', BLACK, 'matte');
  const foregroundColor = { enable: on, R: 255, G: 0, B: 0 };
  key({ enable: on, type: CutoutType.brightness, brightness: { threshold: 20, gain: 50, foregroundColor } });
  await see('jacket', [255, 0, 0], 'keyed by brightness');
  await see('wall', SLIDES_COLOUR, 'keyed by brightness');

  // A layer with a screen in it is keyed as a whole.
  const backdrop = service.state.devices[A]?.layerList.find(({ general }) => general.name === 'Backdrop left');
  show(backdrop?.layerId ?? expect.unreachable(), MATTE);
  other('PUT layers/source', {
    sn: A,
    body: [{ layerId: INSET, source: { general: { sourceId: 1, sourceType: LayerSourceType.PGM } } }],
  });
  await see('edge', [255, 0, 0], 'a keyed screen');
  await see('jacket', SLIDES_COLOUR, 'a keyed screen');
  key({ enable: off });
  await see('edge', WHITE, 'a screen');
  await see('jacket', BLACK, 'a screen');

  // Each eye gets one half of the matte, and the first is white.
  show(INSET, MATTE);
  await see('wall', BLACK, 'flat');
  const threeD = { presetSource: { sourceFormat: ThreeDSourceFormat.sideBySide } };
  other('PUT interface/three-d', { sn: A, body: [{ interfaceId: MATTE, threeD }] });
  other('PUT screen/three-d', { sn: A, body: [{ screenId: 1, threeDEnable: on }] });
  await see('wall', WHITE, 'one half of a 3D source');
  other('PUT screen/three-d', { sn: A, body: [{ screenId: 1, threeDEnable: off }] });
  await see('wall', BLACK, 'flat again');
  other('PUT layers/switch', { sn: A, body: [{ layerId: INSET, enable: off }] });

  // The cut lets the left half of the slides through, and then the right one.
  other('PUT layers/cut-fill-switch', { sn: A, body: [{ layerId: SLIDES, cutFill: { enable: on } }] });
  const cut = service.state.devices[A]?.layerList.find(({ fillId }) => fillId === SLIDES) ?? expect.unreachable();
  show(cut.layerId, MATTE);
  await see('right', EMPTY_SCREEN, 'cut');
  await see('left', SLIDES_COLOUR, 'cut');
  other('PUT layers/inverse', { sn: A, body: [{ layerId: cut.layerId, isInverse: on }] });
  await see('left', EMPTY_SCREEN, 'cut inversely');
  await see('right', SLIDES_COLOUR, 'cut inversely');

  await page.$eval('.layer-canvas canvas', (canvas) => {
    canvas.dataset.lost = '';
    canvas.getContext('webgl2')?.getExtension('WEBGL_lose_context')?.loseContext();
  });
  await page.waitForSelector('.layer-canvas canvas:not([data-lost])');
  await see('right', SLIDES_COLOUR, 'after a lost context');
  await see('left', EMPTY_SCREEN, 'after a lost context');
});

test('a cut is dragged on the canvas while its settings are open', async () => {
  const { service, page, other, locateWindow, click, drag } = await openCanvasPage({ widthPx: 1600, heightPx: 900 });
  other('PUT layers/cut-fill-switch', { sn: A, body: [{ layerId: SLIDES, cutFill: { enable: on } }] });
  const preview = await locateWindow(MAIN, 'PVW', WALL);
  const read = (isWanted: (layer: LayerRecord) => boolean) =>
    expect.poll(() => service.state.devices[A]?.layerList.find(isWanted));
  const seeCut = (relative: Rectangle) =>
    read(({ fillId }) => fillId === SLIDES).toMatchObject({ cutFill: { relative } });

  await page.mouse.click(...preview(1200, 600));
  await click('.layer-attr-tab button:nth-child(3)');
  await page.waitForSelector('[data-field="relative.width"]');
  await drag(preview(1760, 540), preview(960, 540));
  await seeCut(rect(0, 0, 50, 100));
  await drag(preview(500, 300), preview(900, 300));
  await seeCut(rect(25, 0, 50, 100));
  await read(({ layerId }) => layerId === SLIDES).toMatchObject({ window: rect(160, 90, 1600, 900) });

  // The last source in the list is a built-in shape, which the console first sends to the device.
  await page.focus('[aria-label="Cut source"]');
  await page.keyboard.press('Enter');
  await page.waitForSelector('.ant-select-item-option-active');
  for (const key of ['ArrowUp', 'Enter'] as const) await page.keyboard.press(key);
  const source = { general: { sourceName: 'Five-pointed star' } };
  await read(({ fillId }) => fillId === SLIDES).toMatchObject({ source });

  // Any other tab of the panel is about the layer itself again.
  await click('.layer-attr-tab button:nth-child(1)');
  await drag(preview(900, 300), preview(900, 205));
  await read(({ layerId }) => layerId === SLIDES).toMatchObject({ window: { y: 0 } });
});

import { expect, test, vi } from 'vitest';
import { factoryCutout } from '../../../../../simulator/model/interfaces/factorySettings';
import { makeLayer } from '../../../../../simulator/model/layers/makeLayer';
import { rect } from '../../../../../tests/support/rect';
import { A, startShow } from '../../../../../tests/support/showBench';
import type { Rectangle } from '../../../../common/geometry/shapes';
import { mergeReported, type Patch } from '../../../device/reports/mergeReported';
import { LayerResourceDisplayState, RegionFlag } from '../../../foundation/enums/deviceData';
import { LayerBorderType, LayerCopyType } from '../../../foundation/enums/layer';
import { OnOff } from '../../../foundation/enums/screen';
import { LayerSourceType } from '../../../foundation/enums/source';
import type { LayerRecord } from '../../../foundation/types/layer';
import type { CanvasLayer } from '../scene/canvasScene';
import { toCanvasLayer } from '../scene/toCanvasLayer';
import type { CanvasText } from '../scene/toCanvasTexts';
import { paintUmdTitles } from './MvrUmdOverlay';
import type { Palette } from './Palette';
import { paintLayer } from './paintLayer';
import { type Picture, WHOLE } from './quads';

const [SOURCE, LABEL] = [{ id: 'source' }, { id: 'label' }] as [Picture, Picture];
const palette: Palette = {
  colours: {} as Palette['colours'],
  findSourcePicture: () => ({ picture: SOURCE, part: WHOLE, isStandIn: false }),
  getTextPicture: () => ({ picture: SOURCE, size: { width: 1, height: 1 } }),
  getTitlePicture: ({ text, marks, isNameShort }) => ({
    picture: LABEL,
    size: { width: (isNameShort ? 25 : 10 * text.length) + 30 * marks.length, height: 18 },
  }),
  getLabelPicture: ({ serial, name, isNameShort, isLost }) => ({
    picture: LABEL,
    size: { width: (serial ? 20 : 0) + (name ? (isNameShort ? 20 : 40) : 0) + (isLost ? 30 : 0), height: 18 },
  }),
};
/** Maps to half the size, from a screen that does not begin at zero. */
const mapping = { from: rect(1000, 0, 800, 400), to: rect(0, 0, 400, 200) };
const enable = OnOff.on;

function layerWith(changes: Patch<LayerRecord>): CanvasLayer {
  const [screen] = startShow().device(A).screenList;
  if (!screen) throw new Error('The device has no screen.');
  const source = { general: { sourceType: LayerSourceType.input, sourceId: 1, sourceName: 'Camera' } };
  const plain = mergeReported(makeLayer(screen, RegionFlag.PVW, 0), { window: rect(1000, 0, 400, 200), source });
  return toCanvasLayer({ ...mergeReported(plain, changes), sn: A });
}

const output = (sn: string, layout: Rectangle) => ({
  id: sn,
  sn,
  layout,
  name: '',
  deviceName: '',
  seam: undefined,
  isOverResource: false,
  isUnknown: false,
});
const paint = (layer: CanvasLayer, outputs = [output(A, mapping.from)]) => paintLayer(layer, outputs, mapping, palette);
const find = (picture: Picture, ...painted: Parameters<typeof paint>) =>
  paint(...painted).filter((quad) => quad.picture === picture);

const crop = { enable, xRatio: 25_000, yRatio: 50_000, widthRatio: 50_000, heightRatio: 25_000 };
const general = { flipType: LayerCopyType.horizontal };
const halfOutside = rect(800, 0, 400, 200);

test.each<[string, Patch<LayerRecord>, Rectangle, Rectangle]>([
  ['half outside', { window: halfOutside }, rect(0, 0, 100, 100), rect(0.5, 0, 0.5, 1)],
  ['cropped', { crop }, rect(0, 0, 200, 100), rect(0.25, 0.5, 0.5, 0.25)],
  [
    'cropped, flipped and half outside',
    { crop, general, window: halfOutside },
    rect(0, 0, 100, 100),
    rect(0.5, 0.5, -0.25, 0.25),
  ],
  [
    'masked',
    { mask: { enable, leftRatio: 25_000, buttomRatio: 50_000 } },
    rect(50, 0, 150, 50),
    rect(0.25, 0, 0.75, 0.5),
  ],
])('a layer that is %s shows that part of its source', (_, changes, place, part) => {
  expect(find(SOURCE, layerWith(changes))).toMatchObject([{ rect: place, part }]);
});

test('no picture is drawn that the wall does not show', () => {
  expect(paint(layerWith({ window: rect(0, 0, 400, 200) }))).toEqual([]);
  expect(find(SOURCE, layerWith({ general: { resource: LayerResourceDisplayState.noResource } }))).toEqual([]);
  const shared = [output(A, rect(1000, 0, 100, 400)), output('B', rect(1100, 0, 700, 400))];
  expect(find(SOURCE, layerWith({}), shared)).toMatchObject([{ alpha: 0.25 }, { alpha: 1, rect: rect(0, 0, 50, 100) }]);
});

test('a text where another device puts out is as faint as a layer there', () => {
  vi.stubGlobal('devicePixelRatio', 1);
  const shared = [output(A, rect(1000, 0, 400, 400)), output('B', rect(1400, 0, 400, 400))];
  const paintText = (window: Rectangle) => {
    const text = { componentId: 1, window, box: { background: '' }, family: '', lacksFont: false, movedPx: 0 };
    const content = { kind: 'texts', texts: [text as unknown as CanvasText] } as const;
    return find(SOURCE, { ...layerWith({ window: rect(1000, 0, 400, 400) }), content }, shared);
  };
  expect(paintText(rect(1100, 0, 200, 100))).toMatchObject([{ alpha: 1 }]);
  expect(paintText(rect(1500, 0, 200, 100))).toMatchObject([{ alpha: 0.25 }]);
});

test.each([
  ['above them', rect(1100, 100, 200, 100), 29],
  ['below those at the upper edge', rect(1100, 0, 200, 100), 53],
  ['over those that leave no room', rect(1100, 0, 200, 400), 3],
])('the label of texts lies %s', (_, window, y) => {
  vi.stubGlobal('devicePixelRatio', 1);
  const text = { componentId: 1, window, box: { background: '' }, family: '', lacksFont: false, movedPx: 0 };
  const content = { kind: 'texts', texts: [text as unknown as CanvasText] } as const;
  expect(find(LABEL, { ...layerWith({ window }), content })).toMatchObject([{ rect: { x: 53, y } }]);
});

test('shadow and border lie under and over the picture and fade with it, while the label does not', () => {
  const border = { enable, type: LayerBorderType.HARD_OUT, size: { hWidth: 20, vWidth: 10 } };
  const shadow = { general: { enable, feather: 0 }, window: rect(10, 10, 100, 100), color: { opacity: 50 } };
  const quads = paint(layerWith({ window: rect(1100, 100, 400, 200), border, shadow, opacity: 50 }));
  expect([...quads.slice(0, 3), quads.at(-1)]).toMatchObject([
    { rect: rect(70, 60, 200, 100), alpha: 0.25 },
    { picture: SOURCE, alpha: 0.5 },
    { rect: rect(40, 45, 220, 5), alpha: 0.5 },
    { picture: LABEL, alpha: 1 },
  ]);
});

test('the label stays on the screen, and gives up the end of its name, then all of it, and its number last', () => {
  const labelAt = (x: number) => find(LABEL, layerWith({ window: rect(x, 0, 400, 200) })).map((quad) => quad.rect);
  const widths = [60, 40, 20];
  expect([800, 700, 660, 620].map(labelAt)).toEqual([...widths.map((width) => [rect(3, 3, width, 18)]), []]);
});

test('the title of a multiviewer window gives up the end of its name, then all of it but the marks', () => {
  const umd = { left: '', right: 'Camera', colour: 'white', isBlack: true, isFrozen: false };
  const titleIn = (width: number) => paintUmdTitles(umd, rect(0, 0, width, 40), palette).map(({ rect }) => rect.width);
  expect([96, 90, 40, 30].map(titleIn)).toEqual([[90], [55], [30], []]);
});

test('a screen inside a flipped layer is mirrored as a whole', () => {
  const look = { bounds: mapping.from, layers: [layerWith({})] };
  const outer: CanvasLayer = {
    ...layerWith({ general }),
    content: { kind: 'screen', screenId: 1, sceneType: RegionFlag.PGM, look },
  };
  expect(find(SOURCE, outer)).toMatchObject([{ rect: rect(100, 0, 100, 50), part: rect(1, 0, -1, 1) }]);
});

test('a source without a signal shows no picture, and says so until the layer is too narrow', () => {
  const lose = (layer: CanvasLayer) => ({ ...layer, label: { ...layer.label, isLost: true } });
  expect([find(SOURCE, lose(layerWith({}))), find(LABEL, lose(layerWith({}))).length]).toEqual([[], 1]);
  const readWidths = (x: number) =>
    find(LABEL, lose(layerWith({ window: rect(x, 0, 400, 200) }))).map(({ rect }) => rect.width);
  expect([800, 700, 650].map(readWidths)).toEqual([[90], [30], [20]]);
});

test('a screen inside a layer gets the colours of both, and a stand-in is not keyed', () => {
  const isMonochrome = { general: { isMonochrome: enable } };
  const inner = layerWith({ general: { isInverse: enable } });
  const outer: CanvasLayer = {
    ...layerWith(isMonochrome),
    content: {
      kind: 'screen',
      screenId: 1,
      sceneType: RegionFlag.PGM,
      look: { bounds: mapping.from, layers: [inner] },
    },
  };
  const [row] = find(SOURCE, outer)[0]?.grading?.colours ?? [];
  expect(row).toEqual([-0.2126, -0.7152, -0.0722, expect.closeTo(1)]);

  const keyed = { ...layerWith({}), key: { ...factoryCutout(), enable } };
  const [isLive, isStandIn] = [false, true].map((isStandIn) => {
    const findSourcePicture = () => ({ picture: SOURCE, part: WHOLE, isStandIn });
    const quads = paintLayer(keyed, [output(A, mapping.from)], mapping, { ...palette, findSourcePicture });
    return quads.find(({ picture }) => picture === SOURCE);
  });
  expect(isLive).toMatchObject({ isSolid: false, grading: { key: { enable } } });
  expect(isStandIn).toMatchObject({ isSolid: true, grading: undefined });
});

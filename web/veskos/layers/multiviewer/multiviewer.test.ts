import { expect, test } from 'vitest';
import { A, drag, MAIN, select, shown, startLiveLayers, untilSent } from '../../../../tests/support/liveLayers';
import { rect } from '../../../../tests/support/rect';
import type { SourceItem } from '../../device/sources/sourceItems';
import { EditTargetKind, LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { LayerTemplateType } from '../../foundation/enums/layer';
import { LayerSourceType } from '../../foundation/enums/source';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { activateScreen } from '../actions/activateScreen';
import { commitLayerWindows } from '../actions/layerWindows';
import { dropSourceOnScreen } from '../drop/dropSource';
import { useEditorStore } from '../layerEditorStore';
import { applyLayerLayoutTemplate } from '../layouts/applyLayerLayoutTemplate';
import { mvrTemplates } from '../layouts/layoutLibrary';
import { readScreenLayers } from '../screenLayers';
import { placeMvrWindow } from './dropRules';
import { activeScreenGuidAtom, editMultiviewer } from './editedMultiviewer';

const MULTIVIEWER = `${A}-4`;
const { input, PGM, PVW } = LayerSourceType;

const source = (sourceType: LayerSourceType, sourceId: number): SourceItem => ({
  sn: A,
  sourceType,
  sourceId,
  name: '',
  width: 1920,
  height: 1080,
});

async function start() {
  const page = await startLiveLayers();
  const leave = editMultiviewer(MULTIVIEWER);
  return {
    ...page,
    leave,
    put: (dropped: SourceItem, x: number, y: number) => {
      const layer = readScreenLayers(MULTIVIEWER).find(({ window }) => window.x === x && window.y === y);
      const place = { guid: MULTIVIEWER, sceneType: RegionFlag.PGM, point: { x: x + 1, y: y + 1 } };
      return dropSourceOnScreen(dropped, { ...place, layer: layer && { sn: A, id: layer.layerId } });
    },
  };
}

test('windows move anywhere but over each other, out of the screen, or below the least size', async () => {
  const { held, toasts, leave } = await start();
  select('Window 1');
  drag(['Window 1'], 300, 'move');
  expect(shown('Window 1').window.x).toBe(300);
  drag(['Window 1'], 300);
  await untilSent();
  expect([shown('Window 1').window.x, held('Window 1')?.window.x]).toEqual([0, 0]);
  expect(toasts).toEqual([expect.stringContaining('overlapped')]);

  const place = (window: ReturnType<typeof rect>) =>
    commitLayerWindows([{ sn: A, layerId: shown('Window 1').layerId, window }]);
  expect(await place(rect(0, 810, 480, 270))).toBe(true);
  expect(await place(rect(0, 811, 480, 270))).toBe(false);
  expect(await place(rect(0, 810, 480, 63))).toBe(false);
  expect(held('Window 1')?.window).toEqual(rect(0, 810, 480, 270));
  expect(toasts.slice(1)).toEqual([expect.stringContaining('screen bounds'), expect.stringContaining('64px')]);

  leave();
  expect([activeScreenGuidAtom.get(), useEditorStore.getState().activatedScreen?.guid]).toEqual([undefined, MAIN]);
});

test('a programme gets a window of its own, and a window that was made for inputs takes only those', async () => {
  const { put, send, device, readSent } = await start();
  await mvrTemplates.load(A);
  expect(await put(source(PGM, 2), 0, 0)).toBe(true);
  expect(shown('Preview').source.general).toMatchObject({ sourceType: PGM, sourceId: 2 });

  const cells = [input, PGM].map((sourceType, column) => ({ row: 0, column, rowSpan: 1, columnSpan: 1, sourceType }));
  const [grid] = device(A).mvrTemplateList;
  const draft = {
    ...(grid ?? expect.unreachable()),
    layout: [{ type: LayerTemplateType.ALL, row: 1, column: 2 }],
    cells,
  };
  expect(await mvrTemplates.create({ sn: A, draft })).toBeUndefined();
  await expect.poll(() => mvrTemplates.atom.get().templates).toHaveLength(6);
  const template = { templateId: 6, templateType: LayerTemplateType.CUSTOMER, moduleType: EditTargetKind.MVR };
  send(A, 'PUT layers/template/select', { ...template, guid: MULTIVIEWER, sceneType: RegionFlag.PGM });
  await expect.poll(() => readScreenLayers(MULTIVIEWER)).toHaveLength(2);

  expect(await put(source(PVW, 1), 0, 0)).toBe(false);
  expect(await put(source(input, 6), 0, 0)).toBe(true);
  expect(await put(source(input, 6), 960, 0)).toBe(false);
  const layers = readScreenLayers(MULTIVIEWER).toSorted((a, b) => a.window.x - b.window.x);
  expect(layers.map((layer) => layer.source.general.sourceType)).toEqual([input, PGM]);

  const [first] = layers;
  send(A, 'DELETE layers', [{ layerId: first?.layerId ?? 0 }]);
  await expect.poll(() => readScreenLayers(MULTIVIEWER)).toHaveLength(1);
  expect(await put(source(input, 2), 0, 0)).toBe(true);
  expect(device(A).layerList.at(-1)).toMatchObject({
    window: rect(0, 0, 960, 1080),
    layerIdObj: { type: LayerTypeBit.mvr },
  });

  // The desk can turn to a screen that the page of the multiviewer does not show.
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  const [offered] = mvrTemplates.atom.get().templates ?? [];
  expect(await applyLayerLayoutTemplate(offered ?? expect.unreachable())).toBe(true);
  expect(readSent('PUT layers/template/select').at(-1)).toMatchObject({ guid: MULTIVIEWER, sceneType: RegionFlag.PGM });
});

test.for([
  [1920, 1080, rect(100, 100, 480, 270)],
  [7680, 540, rect(100, 100, 910, 64)],
  [540, 7680, rect(100, 100, 64, 910)],
] as const)('the picture of a screen of %i×%i gets a window that can be made', ([width, height, window]) => {
  const screen = {
    guid: 'mvr',
    sn: A,
    deviceList: [],
    mosaic: { window: rect(0, 0, 1920, 1080) },
  } as unknown as ScreenRecord;
  expect(placeMvrWindow({ ...source(PGM, 1), width, height }, screen, { x: 100, y: 100 })).toEqual(window);
});

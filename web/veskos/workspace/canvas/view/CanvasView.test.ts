import { expect, onTestFinished, test, vi } from 'vitest';
import { startLiveReports } from '../../../../../tests/support/liveReports';
import { rect } from '../../../../../tests/support/rect';
import { A, B, LEFT_WING, MAIN } from '../../../../../tests/support/showBench';
import { isRectIntersecting } from '../../../../common/geometry/rectangles';
import type { Rectangle } from '../../../../common/geometry/shapes';
import { isEqual } from '../../../../common/isEqual';
import { LayerTypeBit, RegionFlag } from '../../../foundation/enums/deviceData';
import { OsdType } from '../../../foundation/enums/layer';
import { OnOff } from '../../../foundation/enums/screen';
import { LayerSourceType } from '../../../foundation/enums/source';
import { changeLayerModel } from '../../../layers/changeLayers';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { getDeviceOsdLayer } from '../../../layers/osd/dropOsd';
import { setErrMsgVisible } from '../../../layers/resourceNotices';
import { selectScreensForEdit } from '../../../screens/model/screenSelection';
import type { CanvasLayers } from '../scene/canvasScene';
import { setFullscreenScreen } from '../scene/screenPaging';
import { CanvasView } from './CanvasView';
import { findDropTarget, findLayerAt, getSelectionFrame } from './hitTest';
import { mapRect } from './windowPlacement';

vi.mock('../../../foundation/logging/logger');

const { PVW, PGM } = RegionFlag;
const LED = 'SIM25116A-1';
const SIZE = { width: 1200, height: 700 };

async function startView(guids: string[]) {
  const page = await startLiveReports();
  await expect
    .poll(() => useEditorStore.getState().screenListModel.map(({ guid }) => guid))
    .toEqual(expect.arrayContaining(guids));
  selectScreensForEdit(guids);
  const view = new CanvasView(() => {});
  onTestFinished(view.stop);
  view.resize(SIZE);

  function sceneOf(guid: string, sceneType: RegionFlag) {
    const scene = view.find({ guid, sceneType });
    if (!scene) throw new Error(`${guid} is not drawn.`);
    return scene;
  }
  await expect.poll(() => sceneOf(MAIN, PGM).layers).toHaveLength(9);
  const pointAt = (guid: string, sceneType: RegionFlag, x: number, y: number) =>
    mapRect(sceneOf(guid, sceneType).mapping, rect(x, y, 0, 0));
  return { ...page, view, sceneOf, pointAt };
}

test('a moved layer is the only record that is new, and its namesake on the other device stays', async () => {
  const { view, sceneOf } = await startView([MAIN, LEFT_WING]);
  const before = view.read();
  changeLayerModel([{ sn: B, layerId: 98304, window: rect(2000, 0, 640, 360) }]);
  const after = view.read();

  const renewed = after.flatMap(({ layers }, at) => layers.filter((layer) => !before[at]?.layers.includes(layer)));
  expect(renewed).toMatchObject([{ sn: B, layerId: 98304, window: { x: 2000 } }]);
  expect(
    after.filter(({ window, mapping }, at) => window !== before[at]?.window || mapping !== before[at]?.mapping),
  ).toEqual([]);

  const [output] = useEditorStore.getState().activatedScreenData?.mosaic.outputs.filter(({ sn }) => sn === B) ?? [];
  const target = { guid: MAIN, screenScene: PVW };
  setErrMsgVisible({ msg: 'Full', overResourceOutputs: [{ sn: B, id: output?.interfaceId ?? 0 }] }, target);
  onTestFinished(() => setErrMsgVisible(undefined, target));
  expect(sceneOf(MAIN, PVW).window.outputs.filter(({ isOverResource }) => isOverResource)).toMatchObject([{ sn: B }]);
  expect(sceneOf(MAIN, PGM).window).toBe(before[1]?.window);
});

test('a layer that a device keeps for its own monitoring is neither drawn nor picked', async () => {
  const { sceneOf } = await startView([MAIN]);
  const layer = useEditorStore.getState().layerList.find(({ general }) => general.name === 'Keynote');
  if (!layer) throw new Error('There is no layer "Keynote".');
  const isDrawn = () => sceneOf(MAIN, PVW).layers.some(({ sn, layerId }) => sn === A && layerId === layer.layerId);
  expect(isDrawn()).toBe(true);
  changeLayerModel([{ ...layer, layerIdObj: { ...layer.layerIdObj, type: LayerTypeBit.echo } }]);
  expect(isDrawn()).toBe(false);
});

test('a drop finds the layer that the wall shows there, at any zoom, and nothing outside the view', async () => {
  const { view, pointAt } = await startView([MAIN, LED]);
  expect(view.read().map(({ window }) => [window.guid, window.sceneType, window.row])).toEqual([
    [MAIN, PVW, 0],
    [MAIN, PGM, 1],
    [LED, PGM, 1],
  ]);

  const about = pointAt(MAIN, PGM, 2000, 500);
  view.zoom(4, about);
  expect(pointAt(MAIN, PGM, 2000, 500)).toMatchObject({
    x: expect.closeTo(about.x, -0.7),
    y: expect.closeTo(about.y, -0.7),
  });
  // Each device has a layer over the seam, and the place decides which one is found.
  const dropAt = (x: number) => findDropTarget(view, pointAt(MAIN, PGM, x, 500));
  expect(dropAt(1800)).toMatchObject({
    guid: MAIN,
    sceneType: PGM,
    point: { x: 1800, y: 500 },
    layer: { sn: A, id: 65540 },
  });
  expect(dropAt(2000)?.layer).toEqual({ sn: B, id: 65539 });
  expect(dropAt(10)).toBeUndefined();
});

test('a source that is dropped on the very edge of a screen is seen there', async () => {
  const { view, sceneOf } = await startView([MAIN]);
  const { mapping, window } = sceneOf(MAIN, PVW);
  const { x, y, width, height } = mapping.to;
  const target = findDropTarget(view, { x: x + width, y: y + height }) ?? expect.unreachable();
  expect(isRectIntersecting({ ...target.point, width: 64, height: 64 }, window.bounds)).toBe(true);
});

test('the selection can be fitted, and a screen that is shown alone gives way to one that is activated', async () => {
  const { view, sceneOf } = await startView([MAIN, LEFT_WING]);
  const { setSelectedLayerIdData, setActivatedScreen } = useEditorStore.getState();
  setActivatedScreen({ guid: LEFT_WING, sceneType: PGM });
  view.zoom(4);
  const { viewport } = view;
  view.fitSelection();
  expect(view.viewport).toBe(viewport);
  setSelectedLayerIdData([{ sn: A, id: 131072 }]);
  view.fitSelection();
  expect(getSelectionFrame(sceneOf(LEFT_WING, PGM))).toEqual(rect(49, 40, 1102, 620));

  setFullscreenScreen(LEFT_WING);
  expect(view.read()).toHaveLength(2);
  setActivatedScreen({ guid: MAIN, sceneType: PVW });
  expect(view.read()).toHaveLength(4);
});

test('screens that show one another are drawn once inside, and no further', async () => {
  const { sceneOf } = await startView([MAIN, LEFT_WING]);
  const showing = (sourceId: number) => {
    const primary = { sourceId, sourceType: LayerSourceType.PGM };
    return { general: { ...primary, sourceName: 'Wall' }, primary };
  };
  changeLayerModel([
    { sn: A, layerId: 65536, source: showing(2) },
    { sn: A, layerId: 131072, source: showing(1) },
  ]);
  const inside = (layers: CanvasLayers = []) =>
    layers.flatMap(({ content }) => (content.kind === 'screen' && content.look?.layers) || []);
  const { layers } = sceneOf(LEFT_WING, PGM);
  expect(layers[0]?.label.name).toBe('Main-PGM');
  expect(inside(layers)).toHaveLength(9);
  expect(inside(inside(layers))).toEqual([]);
});

test('many screens stand in tiers that fill the view, and stay in place while the operator is zoomed in', async () => {
  const { view } = await startView([MAIN, LEFT_WING, LED, `${A}-3`, `${B}-2`]);
  const readRows = () => view.read().map(({ window }) => [window.guid, window.row]);
  const windows = view.read().map(({ mapping }) => mapping.to);
  const areApart = (a: Rectangle, b: Rectangle) =>
    a.x + a.width <= b.x || b.x + b.width <= a.x || a.y + a.height <= b.y || b.y + b.height <= a.y;
  expect(windows.every((one, at) => windows.slice(at + 1).every((other) => areApart(one, other)))).toBe(true);
  expect(Math.max(...windows.map(({ y, height }) => y + height))).toBeGreaterThan(SIZE.height * 0.8);

  const wide = { width: 2400, height: 350 };
  const rows = readRows();
  expect(new Set(rows.map(([, row]) => row)).size).toBe(4);
  view.zoom(2);
  view.resize(wide);
  expect(readRows()).toEqual(rows);
  view.fitAll();
  expect(new Set(readRows().map(([, row]) => row)).size).toBe(2);
});

test.each([true, false])(
  'a layout that was held and given up fills the view again, if it did: %s',
  async (isFitted) => {
    const { view } = await startView([MAIN]);
    const readPlaces = () => view.read().map(({ mapping }) => mapping.to);
    if (!isFitted) view.zoom(2);
    const release = view.hold();
    release();
    const before = readPlaces();
    view.resize({ width: 600, height: 350 });
    expect(isEqual(readPlaces(), before)).toBe(!isFitted);
  },
);

test('a background that is switched off can be picked where nothing lies over it, the one of the device there', async () => {
  const { view, pointAt } = await startView([MAIN]);
  const pick = (x: number) => {
    const point = pointAt(MAIN, PVW, x, 20);
    const scene = view.findAt(point);
    return scene && findLayerAt(scene, point);
  };
  expect([pick(20), pick(3800)]).toMatchObject([
    { sn: A, type: LayerTypeBit.bkg },
    { sn: B, type: LayerTypeBit.bkg },
  ]);
});

test('an OSD layer without texts is picked by its label, and leaves the rest to the layers behind it', async () => {
  const { view, pointAt } = await startView([MAIN]);
  const osd = getDeviceOsdLayer(A) ?? expect.unreachable();
  const content = { osdType: OsdType.TEXT, osdInfo: { text: { components: [] } } };
  changeLayerModel([{ sn: A, layerId: osd.layerId, enable: OnOff.on, osd: content }]);
  const pick = (x: number, y: number) => {
    const point = pointAt(MAIN, PGM, x, y);
    const scene = view.findAt(point);
    return scene && findLayerAt(scene, point)?.layerId;
  };
  expect([pick(5, 5), pick(1800, 500)]).toEqual([osd.layerId, 65540]);
});

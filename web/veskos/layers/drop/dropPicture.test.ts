import { expect, onTestFinished, test } from 'vitest';
import { startLiveReports } from '../../../../tests/support/liveReports';
import { A, B, MAIN } from '../../../../tests/support/showBench';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { type PictureTab, toPictureSource } from '../../device/sources/pictureTabs';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType, LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { readDevicePictureList } from '../../foundation/stores/readDeviceSections';
import { changeScreenShares } from '../../screens/model/changeScreenShares';
import { clearRegion } from '../actions/deleteLayers';
import { redoLayerEdit, undoLayerEdit } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { layerLayouts } from '../layouts/layoutLibrary';
import { resourceNoticesAtom } from '../resourceNotices';
import { dropSourceOnScreen } from './dropSource';

const { PVW, PGM } = RegionFlag;
const { on, off } = OnOff;

async function start() {
  const page = await startLiveReports();
  onTestFinished(() => resourceNoticesAtom.set([]));
  function drop(sn: string, name: string, tab: PictureTab, x = 200, sceneType = PVW) {
    const picture = readDevicePictureList(sn).find(({ general }) => general.name === name);
    if (!picture) throw new Error(`There is no picture ${name}.`);
    return dropSourceOnScreen(toPictureSource(sn, picture, tab), { guid: MAIN, sceneType, point: { x, y: 100 } });
  }
  /** Gives what the devices hold, and what the page shows, which must be the same. */
  function read(type: LayerTypeBit, sceneType = PVW) {
    const pick = (sn: string) => (layers: ReturnType<typeof page.device>['layerList']) =>
      getScreenLayers(MAIN, layers, [sceneType])
        .filter(({ layerIdObj }) => layerIdObj.type === type)
        .map(({ enable, source, window: { x, width, height } }) => [
          sn,
          enable,
          source.general.sourceName,
          ...(type === LayerTypeBit.logo ? [x, width, height] : []),
        ]);
    const held = [A, B].flatMap((sn) => pick(sn)(page.device(sn).layerList));
    const { layerList } = useEditorStore.getState();
    expect([A, B].flatMap((sn) => pick(sn)(layerList.filter((layer) => layer.sn === sn)))).toEqual(held);
    return held;
  }
  return { ...page, drop, read };
}

test('a background replaces that of its own device and is switched on, in one step of the history', async () => {
  const { drop, read } = await start();
  const before = read(LayerTypeBit.bkg);
  expect(await drop(B, 'Dusk', Tab.Bkg)).toBe(true);
  expect(await drop(B, 'Aurora', Tab.Bkg)).toBe(true);
  expect(read(LayerTypeBit.bkg)).toEqual([before[0], [B, on, 'Aurora']]);
  expect(await drop(B, 'Aurora', Tab.Bkg)).toBe(false);

  await undoLayerEdit();
  expect(read(LayerTypeBit.bkg)).toEqual([before[0], [B, on, 'Dusk']]);
  await undoLayerEdit();
  expect(read(LayerTypeBit.bkg)).toEqual(before);
  await redoLayerEdit();
  expect(read(LayerTypeBit.bkg)).toEqual([before[0], [B, on, 'Dusk']]);
});

test('a background keeps its picture if the drop of another one is refused halfway', async () => {
  const { drop, read, service } = await start();
  const before = read(LayerTypeBit.bkg);
  service.faults.add({ kind: 'refusal', code: 77, endpoint: 'PUT layers/switch', times: 1 });
  expect(await drop(B, 'Dusk', Tab.Bkg)).toBe(false);
  expect(read(LayerTypeBit.bkg)).toEqual(before);
});

test('a background that is dropped while a CLEAR is under way is on', async () => {
  const { drop, read } = await start();
  expect(await drop(B, 'Dusk', Tab.Bkg)).toBe(true);
  const cleared = clearRegion({ guid: MAIN, sceneType: PVW });
  expect(await Promise.all([cleared, drop(B, 'Aurora', Tab.Bkg)])).toEqual([true, true]);
  expect(read(LayerTypeBit.bkg)).toContainEqual([B, on, 'Aurora']);
});

test('a region has one logo, as large as its picture, whichever device it comes from', async () => {
  const { drop, read } = await start();
  // The cells of a layout are for other layers.
  changeScreenShares(A, (share) => ({ ...share, template: { ...share.template, id: 4, type: 0 } }));
  await layerLayouts.load(A);
  expect(await drop(A, 'Emblem', Tab.LogoPicture, 300)).toBe(true);
  expect(read(LayerTypeBit.logo)).toEqual([[A, on, 'Emblem', 300, 256, 256]]);
  expect(await drop(B, 'Emblem', Tab.LogoPicture, 2500)).toBe(true);
  expect(read(LayerTypeBit.logo)).toEqual([[B, on, 'Emblem', 2500, 256, 256]]);
  expect(useEditorStore.getState().selectedLayerData).toMatchObject([
    { sn: B, layerIdObj: { type: LayerTypeBit.logo } },
  ]);
  await undoLayerEdit();
  expect(read(LayerTypeBit.logo)).toEqual([[A, on, 'Emblem', 300, 256, 256]]);
});

test('an input falls through a logo to the layer below, which is then selected', async () => {
  const { drop } = await start();
  const { layerList } = useEditorStore.getState();
  const below = getScreenLayers(MAIN, layerList, [PVW]).find(({ general }) => general.name === 'Keynote');
  expect(await drop(A, 'Emblem', Tab.LogoPicture, below?.window.x)).toBe(true);
  const [logo] = useEditorStore.getState().selectedLayerData;
  if (!logo || !below) throw new Error('There are no two layers in one place.');

  const input = { sn: A, sourceId: 6, sourceType: LayerSourceType.input, name: '', width: 1920, height: 1080 };
  const place = { guid: MAIN, sceneType: PVW, point: logo.window, layer: { sn: A, id: logo.layerId } };
  expect(await dropSourceOnScreen(input, place)).toBe(true);
  expect(useEditorStore.getState().selectedLayerData).toMatchObject([
    { sn: A, layerId: below.layerId, source: { general: { sourceId: 6 } } },
  ]);
});

test('a picture from the gallery becomes an ordinary layer', async () => {
  const { drop } = await start();
  expect(await drop(A, 'Dusk', Tab.Gallery)).toBe(true);
  expect(useEditorStore.getState().selectedLayerData).toMatchObject([
    {
      layerIdObj: { type: LayerTypeBit.normal },
      source: { general: { sourceType: LayerSourceType.BKG } },
      general: { name: expect.stringMatching(/^Image /) },
    },
  ]);
});

test('nothing reaches the programme without PGM EDIT', async () => {
  const { drop, read } = await start();
  for (const [name, tab] of [
    ['Dusk', Tab.Bkg],
    ['Emblem', Tab.LogoPicture],
    ['Dusk', Tab.Gallery],
  ] as const) {
    expect(await drop(A, name, tab, 200, PGM)).toBe(false);
  }
  expect(read(LayerTypeBit.bkg, PGM).map(([, enable]) => enable)).toEqual([off, off]);
});

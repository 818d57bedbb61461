import { expect, test } from 'vitest';
import { readDocuments, toListing } from '../../../../../simulator/featureDescriptions';
import { A, MAIN, select, shown, startLiveLayers } from '../../../../../tests/support/liveLayers';
import { deviceManager } from '../../../device/core/DeviceManager';
import { resizeWindow } from '../../../device/geometry/positionFields';
import { parseDeviceConfigFiles } from '../../../device/utils/xml/parseListing';
import { DeviceXmlConsumeReader } from '../../../device/utils/xml/readers';
import { ScreenControlMode } from '../../../foundation/enums/device';
import { LayerTypeBit, RegionFlag } from '../../../foundation/enums/deviceData';
import { AspectLock, LayerAspectRatio } from '../../../foundation/enums/layer';
import { ScreenType } from '../../../foundation/enums/screen';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { DeviceScreenInfo } from '../../../foundation/types/screen';
import type { ScreenRecord } from '../../../foundation/types/screenRecord';
import { toFormLayer } from '../../../layers/attributes/formLayers';
import { changeLayerModel } from '../../../layers/changeLayers';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { findScreenOfLayer } from '../../../layers/placement/placeLayers';
import { findToolObstacles } from '../../../layers/placement/toolbarState';
import type { PlacedScene } from '../view/CanvasView';
import { editWindows, isSelectionMovable, isSelectionResizable } from './editWindows';
import { resizeWindows } from './resizeWindows';

const readScene = () =>
  ({
    window: { guid: MAIN, sceneType: RegionFlag.PVW, options: { dragLayerEnabled: true } },
    selected: useEditorStore.getState().selectedLayerIdData.map(({ sn, id }) => ({ sn, layerId: id })),
  }) as unknown as PlacedScene;

function changeMain(change: Partial<ScreenRecord>): void {
  const { screenListModel } = useEditorStore.getState();
  useEditorStore.setState({
    screenListModel: screenListModel.map((one) => (one.guid === MAIN ? { ...one, ...change } : one)),
  });
}

function changeType(type: LayerTypeBit): void {
  const { sn, layerId, layerIdObj } = shown('Keynote');
  changeLayerModel([{ sn, layerId, layerIdObj: { ...layerIdObj, type } }]);
}

/** Gives the device the description of another model, on which backgrounds can be moved. */
function changeToMovableBackground(): void {
  const documents = Object.assign({}, ...(['shared', 'largeProcessor', 'simpleSwitcher'] as const).map(readDocuments));
  const description = new DeviceXmlConsumeReader(parseDeviceConfigFiles(toListing(documents)));
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.xml, description);
  changeType(LayerTypeBit.bkg);
}

const driveIndependently = (told: Partial<DeviceScreenInfo>) => () => {
  const main = useEditorStore.getState().screenListModel.find(({ guid }) => guid === MAIN);
  changeMain({
    type: ScreenType.LED,
    deviceList: main?.deviceList.map((one) => ({ ...one, screenInfo: { ...one.screenInfo, ...told } })),
    canvasInfoList: [{}] as unknown as ScreenRecord['canvasInfoList'],
  });
};
const mode = ScreenControlMode.INDEPENDENT_CTRL;

test.each([
  ['a normal layer', () => {}, true, true],
  ['a logo', () => changeType(LayerTypeBit.logo), true, false],
  ['a background', () => changeType(LayerTypeBit.bkg), false, false],
  ['a background that its device lets move', changeToMovableBackground, true, true],
  ['a layer of an independently driven screen', driveIndependently({ ledScreenBaseInfo: { mode } }), false, false],
  ['a layer of one without base data', driveIndependently({ screenWorkMode: mode }), false, false],
])('%s moves and resizes on the canvas just as in the panel', async (_, arrange, moves, resizes) => {
  const { toasts } = await startLiveLayers();
  select('Keynote');
  arrange();
  const scene = readScene();
  const { move, resize } = findToolObstacles();
  expect([isSelectionMovable(scene), isSelectionResizable(scene)]).toEqual([moves, resizes]);
  expect([!move, !resize]).toEqual([moves, resizes]);
  expect(editWindows(scene) !== undefined).toBe(moves);
  expect(toasts).toHaveLength(moves ? 0 : 1);
});

test.each([
  ['the ratio of its source', LayerAspectRatio.OriginalRatio, { width: 1, height: 1 }],
  ['a ratio in physical units', LayerAspectRatio.OneToOne, { width: 2, height: 1 }],
])('a handle gives a locked layer the same shape as the field does: %s', async (_, aspectRatio, scale) => {
  await startLiveLayers();
  const window = { x: 100, y: 100, width: 400, height: 400 };
  changeLayerModel([
    { sn: A, layerId: shown('Keynote').layerId, window, aspectRatio: { aspectRatio, locked: AspectLock.lock } },
  ]);
  select('Keynote');
  changeMain({ physicalSize: { enable: 1, scale } as ScreenRecord['physicalSize'] });

  const layer = shown('Keynote');
  const screen = findScreenOfLayer(layer) as ScreenRecord;
  const typed = resizeWindow(toFormLayer(layer, screen), screen, 'width', 800 * scale.width);
  const held = editWindows(readScene())?.layers ?? [];
  const around = { bounds: screen.mosaic.window, snapTargets: [], snapReach: 0 };
  expect(resizeWindows(held, { x: 1, y: 0 }, { x: 400, y: 0 }, around).data).toMatchObject([{ window: typed }]);
  expect(typed.width).toBe(800);
  expect(typed.height).not.toBe(800);
});

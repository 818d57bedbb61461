import { expect, onTestFinished, test } from 'vitest';
import { emitReport, startLiveReports } from '../../../tests/support/liveReports';
import { LayerTypeBit } from '../foundation/enums/deviceData';
import { DeviceReportTag } from '../foundation/enums/reportTags';
import { OnOff } from '../foundation/enums/screen';
import { LayerSourceType } from '../foundation/enums/source';
import { readDeviceLayerList, readDeviceScreenList } from '../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../foundation/types/screenRecord';
import { useScreenStore } from '../screens/stores/screenStore';
import { changeLayerModel } from './changeLayers';
import type { EditorLayer } from './editorTypes';
import { fitLiveBkgLayerToScreen } from './fitLiveBkgLayerToScreen';
import { useEditorStore } from './layerEditorStore';
import { findCutLayer } from './lookups/layerPicture';
import { getOSDLayerList, restoreOSDLayerLists, updateAllOSDLayerList } from './osd/textOsdLayers';

const sn = 'SIM30006A';
const editor = useEditorStore.getState;

test.each([
  ['a pair', LayerTypeBit.cut, 1, 2, true],
  ['no cut layer', LayerTypeBit.normal, 1, 2, false],
  ['a cut layer of another fill layer', LayerTypeBit.cut, 9, 2, false],
  ['a cut layer that is gone', LayerTypeBit.cut, 1, 3, false],
])('the cut layer of a fill layer: %s', (_, type, fillId, cutId, isFound) => {
  const cut = { sn, layerId: 2, fillId, layerIdObj: { type } } as EditorLayer;
  const fill = { sn, layerId: 1, cutId, cutFill: { enable: OnOff.on } } as EditorLayer;
  expect(findCutLayer(fill, [cut, fill])).toBe(isFound ? cut : undefined);
});

test('only a live background takes the window of its screen', () => {
  const window = { x: 1920, y: 0, width: 3840, height: 1080 };
  const layer = { window: { x: 0, y: 0, width: 1, height: 1 } };
  useScreenStore.setState({ allScreen: [{ guid: 'wall', mosaic: { window } } as ScreenRecord] });
  onTestFinished(() => useScreenStore.setState({ allScreen: [] }));
  expect(fitLiveBkgLayerToScreen(layer, 'wall', LayerSourceType.liveBKG)).toEqual({ window });
  expect(fitLiveBkgLayerToScreen(layer, 'wall', LayerSourceType.BKG)).toBe(layer);
  expect(fitLiveBkgLayerToScreen(layer, 'gone', LayerSourceType.liveBKG)).toBe(layer);
});

test('a layer that is selected from its reply gets its record when it is reported', async () => {
  const { send, untilReported } = await startLiveReports();
  editor().setSelectedLayerIdData([{ sn, id: 0x18002 }]);
  changeLayerModel([{ sn, layerId: 0x18000, opacity: 1 }]);
  send(sn, 'PUT layers/copy', [{ layerId: 0x18000, flipType: 0, window: { x: 0, y: 0, width: 99, height: 99 } }]);
  await untilReported(sn);
  expect(editor().selectedLayerData).toMatchObject([{ sn, layerId: 0x18002 }]);
});

test('a layer that names only the id of its screen lies on that screen, also when the screen comes later', async () => {
  const { device } = await startLiveReports();
  for (const own of ['SIM30006A', 'SIM30006B']) {
    const { layerList, screenList } = device(own);
    const list = layerList.map(({ layerIdObj: { screenGuid: _, ...place }, ...layer }) => ({
      ...layer,
      layerIdObj: place,
    }));
    emitReport(own, DeviceReportTag.layerListTag, { list });
    expect(readDeviceLayerList(own)).toEqual(layerList);

    emitReport(own, DeviceReportTag.deleteNormalScreenTag, screenList);
    expect(readDeviceScreenList(own)).toEqual([]);
    emitReport(own, DeviceReportTag.layerListTag, { list });
    emitReport(own, DeviceReportTag.screenListTag, screenList);
    expect(readDeviceLayerList(own)).toEqual(layerList);
  }
  expect(editor().layerList.filter((layer) => !layer.layerIdObj.screenGuid)).toEqual([]);
});

test('a restore puts back the text OSD layers and no others', async () => {
  await startLiveReports();
  const ids = [0x18000, 0x18001];
  const primary = { sourceId: 0, sourceType: LayerSourceType.textOSD };
  changeLayerModel([{ sn, layerId: 0x18000, source: { primary, general: { ...primary, sourceName: '' } } }]);
  updateAllOSDLayerList([sn]);
  changeLayerModel(ids.map((layerId) => ({ sn, layerId, opacity: 1 })));
  restoreOSDLayerLists();

  editor().setSelectedLayerIdData(ids.map((id) => ({ sn, id })));
  expect(editor().selectedLayerData.map(({ opacity }) => opacity)).toEqual([100, 1]);
  expect(getOSDLayerList(sn)).toBeUndefined();
});

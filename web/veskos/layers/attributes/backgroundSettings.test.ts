import { expect, test } from 'vitest';
import { emitReport, startLiveReports } from '../../../../tests/support/liveReports';
import { A, B, MAIN } from '../../../../tests/support/showBench';
import { readFields } from '../../../kit/form/readFields';
import { deviceManager } from '../../device/core/DeviceManager';
import { isBackgroundLayer } from '../../device/layerRules/layerLookup';
import { DeviceBusinessState, DeviceOnlineState } from '../../foundation/enums/device';
import { LayerResourceDisplayState, RegionFlag } from '../../foundation/enums/deviceData';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { changeScreenShares } from '../../screens/model/changeScreenShares';
import { activateScreen } from '../actions/activateScreen';
import { layerEditsSettled } from '../actions/editsUnderWay';
import { changeLayerModel } from '../changeLayers';
import { undoLayerEdit } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import { findActiveBackground } from '../lookups/findActiveBackground';
import { backgroundColourSection, backgroundSwitchSection } from './backgroundSettings';

const { PVW, PGM } = RegionFlag;
const { on, off } = OnOff;
const RED = { R: 200, G: 10, B: 10 };

async function start(sceneType = PVW) {
  const page = await startLiveReports();
  activateScreen({ guid: MAIN, sceneType });
  function find() {
    const layer = findActiveBackground(useEditorStore.getState());
    if (!layer) throw new Error('There is no background.');
    return layer;
  }
  const held = (sn: string) =>
    page
      .device(sn)
      .layerList.find(
        (layer) =>
          isBackgroundLayer(layer) && layer.layerIdObj.screenGuid === MAIN && layer.layerIdObj.sceneType === sceneType,
      );
  const turn = (enable: OnOff) => backgroundSwitchSection.setting.set([find()], () => enable);
  return { ...page, find, held, turn };
}

test('an empty background gets the newest picture when it is switched on, and all devices of the screen follow', async () => {
  const { held, turn, find, untilReported } = await start();
  expect(held(A)).toMatchObject({ enable: off, source: { general: { sourceType: LayerSourceType.empty } } });
  expect(await turn(on)).toBe(true);
  await untilReported(A);
  const dusk = { enable: on, source: { general: { sourceType: LayerSourceType.BKG, sourceId: 2 } } };
  expect([held(A), find(), held(B)]).toMatchObject([dusk, dusk, { enable: on }]);
  expect(useEditorStore.getState().selectedLayerData).toEqual([find()]);
  await undoLayerEdit();
  expect([held(A), held(B)]).toMatchObject([{ enable: off }, { enable: off }]);
});

test('while the first device of a screen is offline, the background of the next one is switched', async () => {
  const { held, turn, find } = await start();
  deviceManager.changeDeviceSection(
    A,
    DeviceStoreKey.baseInfo,
    (old) => old && { ...old, online: DeviceOnlineState.offline },
  );
  expect(find().sn).toBe(B);
  expect(await turn(on)).toBe(true);
  expect([held(A), held(B)]).toMatchObject([{ enable: off }, { enable: on }]);
});

test.for([
  ['is no longer there', [], LayerSourceType.BKG],
  ['may be there, as the list could not be read', undefined, LayerSourceType.liveBKG],
] as const)('a live background that %s is switched on', async ([, list, shown]) => {
  const { held, turn, find } = await start();
  const { sn, layerId, source } = find();
  const general = { ...source.general, sourceId: 7, sourceType: LayerSourceType.liveBKG };
  changeLayerModel([{ sn, layerId, source: { ...source, general } }]);
  deviceManager.changeDeviceSection(sn, DeviceStoreKey.liveBkgSourceList, () => list as never);
  expect(await turn(on)).toBe(true);
  expect(find().source.general.sourceType).toBe(shown);
  expect(held(A)?.enable).toBe(on);
});

test.for(['selectBkgLayerTag', 'layerEnableTag'] as const)(
  'a background that another console switches on by %s is not selected',
  async (tag) => {
    const { find } = await start();
    emitReport(A, DeviceReportTag[tag], [{ layerId: find().layerId, enable: on }], 'another', 0);
    expect(find().enable).toBe(on);
    expect(useEditorStore.getState().selectedLayerIdData).toEqual([]);
  },
);

test('a background that lacks resources can still be switched, and have a colour while a device is at long work', async () => {
  const { turn, find, held } = await start();
  const { findObstacle } = backgroundColourSection.setting;
  const { sn, layerId, general } = find();
  const lackResources = () =>
    changeLayerModel([{ sn, layerId, general: { ...general, resource: LayerResourceDisplayState.noResource } }]);
  lackResources();
  expect(findObstacle(find())).toBe('layer-edit-background-off');
  expect(await turn(on)).toBe(true);
  expect(held(A)?.enable).toBe(on);

  lackResources();
  const work = (status: DeviceBusinessState) =>
    deviceManager.changeDeviceSection(A, DeviceStoreKey.baseInfo, (device) => device && { ...device, status });
  const readObstacle = () => readFields(backgroundColourSection, [find()])[0]?.obstacle;
  work(DeviceBusinessState.isTimeConsuming);
  expect(readObstacle()).toBeUndefined();
  work(DeviceBusinessState.underUpgrade);
  expect(readObstacle()).toBe('device-upgrade-status');
});

test('the first device switches the background also when only the others have outputs', async () => {
  const { turn, find, held } = await start();
  const dropOutputs = (sn: string) =>
    changeScreenShares(sn, (share) =>
      share.guid === MAIN ? { ...share, mosaic: { ...share.mosaic, outputs: [] } } : share,
    );
  dropOutputs(A);
  expect(await turn(on)).toBe(true);
  expect([held(A), held(B)]).toMatchObject([{ enable: on }, { enable: on }]);
  dropOutputs(B);
  expect(backgroundSwitchSection.setting.findObstacle(find())).toBe('layer-edit-no-outputs');
});

test('a refused switch goes back', async () => {
  const { service, turn, find } = await start();
  service.faults.add({ kind: 'refusal', code: 8257, endpoint: 'PUT layers/switch', times: 1 });
  expect(await turn(on)).toBe(false);
  expect(find().enable).toBe(off);
});

test('a colour shows only where the background is on, unlocked and may be edited', async () => {
  const { held, turn, find } = await start();
  const { setting, fields } = backgroundColourSection;
  const paint = async () => {
    const [field] = fields;
    await setting.set([find()], (source, layer) => field?.complete?.({ ...source, colorInfo: RED }, layer) ?? source);
    await layerEditsSettled();
  };
  expect(setting.findObstacle(find())).toBe('layer-edit-background-off');
  await turn(on);
  await paint();
  const red = { source: { general: { sourceType: LayerSourceType.solidColorBKG, sourceId: 0 }, colorInfo: RED } };
  expect([held(A), held(B), find()]).toMatchObject([red, red, red]);

  activateScreen({ guid: MAIN, sceneType: PGM });
  const bars = () =>
    [backgroundSwitchSection, backgroundColourSection].map((each) => each.setting.findObstacle(find()));
  expect(bars()).toEqual(['layer-edit-on-air', 'layer-edit-on-air']);
  for (const sn of [A, B]) changeScreenShares(sn, (share) => ({ ...share, pgmEdit: on }));
  expect(bars()).toEqual([undefined, 'layer-edit-background-off']);
});

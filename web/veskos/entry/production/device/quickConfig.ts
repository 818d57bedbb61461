// What the tests that watch pictures set up on the device: its screens are cleared, and it gets one for the test.

import type { Rectangle, Size } from '../../../../common/geometry/shapes';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { deleteLayers, putLayersCreate, putLayersSource } from '../../../api/endpoints/layers';
import { putScreenMosaic } from '../../../api/endpoints/screenOutput';
import { postScreenNormalDelete, postScreenNormalUpdate } from '../../../api/endpoints/screens';
import { ConnectorCapacity, LayerTypeBit, RegionFlag } from '../../../foundation/enums/deviceData';
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import { ScreenListOperationType, ScreenType } from '../../../foundation/enums/screen';
import { LayerSourceType } from '../../../foundation/enums/source';
import { tagSequence } from '../../../foundation/ids/tagSequence';
import { readDeviceScreenList } from '../../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../../foundation/types/interface';
import type { DeviceScreenInfo } from '../../../foundation/types/screen';
import { planDrop } from '../../../screens/allocation/planDrop';
import { createScreen } from '../../../screens/lifecycle/createScreen';
import { defaultScreenName } from '../../../screens/lifecycle/screenNames';
import { toMosaicChange } from '../../../screens/mosaic/runScreenMosaicTask';
import type { TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { checkCards } from './cardChecks';
import { followDevice, untilDeviceIsLoaded } from './followDevice';
import { setScreenThumbTiming4K, THUMB_TIMING_4K } from './interfaceTools';

/** How long the reports of a change may take. They come with its reply, or soon after. */
const REPORT_LIMIT_MS = 10_000;

const listTestedScreens = (sn: string) => readDeviceScreenList(sn).filter(({ type }) => type === ScreenType.normal);

/**
 * Takes all screens from the device under test, once its cards have been found right. A screen that it shares stays on
 * the other devices.
 */
export async function clearScreens(run: TestRun): Promise<void> {
  const { sn, need, until } = run;
  await untilDeviceIsLoaded(run);
  await checkCards(run);
  const screens = listTestedScreens(sn);
  const isShared = ({ snList }: DeviceScreenInfo) => snList.some((other) => other !== sn);
  const own = screens.filter((screen) => !isShared(screen)).map(({ guid }) => guid);
  if (own.length > 0) await need(postScreenNormalDelete({ guidList: own }));
  for (const { guid } of screens.filter(isShared)) {
    const list = [
      { operationType: ScreenListOperationType.remove, snList: [sn] },
      { operationType: ScreenListOperationType.add, snList: [] },
    ];
    await need(postScreenNormalUpdate({ guid, list }));
  }
  await until(followDevice(sn), () => listTestedScreens(sn).length === 0, REPORT_LIMIT_MS);
}

/** Makes a screen of one output, in 4K if that can carry it. */
export async function createTestScreen(run: TestRun, output: InterfaceRecord): Promise<DeviceScreenInfo> {
  const { sn, signal, need, until, fail } = run;
  const { interfaceId, auxiliaryInfo } = output;
  const { guid, failure } = await createScreen({
    kind: 'screen',
    name: defaultScreenName('screen'),
    members: [sn],
    type: ScreenType.normal,
  });
  if (failure) await need(failure);
  signal.throwIfAborted();
  if (!guid) return fail(formatProductionText({ id: 'production-log16' }));

  const plan = planDrop({ guid, connector: { sn, interfaceId } });
  if (plan.refusal !== undefined) return fail(plan.refusal);
  const { outputList, connector } = plan;
  const change = toMosaicChange({ guid, outputList, screenType: connector.screenType });
  await need(putScreenMosaic([change], { seq: tagSequence.next(DeviceReportTag.screenMosaicTag) }));

  const find = () => listTestedScreens(sn).find((screen) => screen.guid === guid);
  await until(followDevice(sn), () => Boolean(find()?.mosaic.outputs.length), REPORT_LIMIT_MS);
  if (auxiliaryInfo.connectorInfo.capacity === ConnectorCapacity._4k) {
    await need(setScreenThumbTiming4K(find()?.screenId ?? 0, { sn }));
    await until(followDevice(sn), () => find()?.mosaic.window.width === THUMB_TIMING_4K.width, REPORT_LIMIT_MS);
  }
  return find() ?? fail(formatProductionText({ id: 'production-log16' }));
}

export async function deleteTestScreen({ need }: Pick<TestRun, 'need'>, guid: string): Promise<void> {
  await need(postScreenNormalDelete({ guidList: [guid] }));
}

/** As many equal windows as are wanted, in a grid that fills the screen. */
export function layOutGrid(count: number, { width, height }: Size): Rectangle[] {
  const columns = Math.ceil(Math.sqrt(count));
  const rows = Math.ceil(count / columns);
  const [cellWidth, cellHeight] = [Math.floor(width / columns), Math.floor(height / rows)];
  return Array.from({ length: count }, (_, at) => ({
    x: (at % columns) * cellWidth,
    y: Math.floor(at / columns) * cellHeight,
    width: cellWidth,
    height: cellHeight,
  }));
}

/** Shows inputs on the programme of a test screen, each in a window of its own, in place of what it showed before. */
export function openPicture({ sn, need, change, fail }: TestRun, { screenId, mosaic }: DeviceScreenInfo) {
  let layerIds: number[] = [];
  return async function showInputs(inputIds: readonly number[]): Promise<void> {
    const sources = inputIds.map((sourceId) => ({ sourceId, sourceType: LayerSourceType.input }));
    if (sources.length === layerIds.length) {
      const body = sources.map((general, at) => ({ layerId: layerIds[at] ?? 0, sn, source: { general } }));
      const seq = tagSequence.next(DeviceReportTag.layerSourceTag);
      const failure = await change(() => putLayersSource(body, { sn, seq }));
      if (failure) {
        fail(`${formatProductionText({ id: 'production-source-switch-fail' })} ${describeRefusal(failure)}`);
      }
      return;
    }
    if (layerIds.length > 0) {
      await need(
        deleteLayers(
          layerIds.map((layerId) => ({ layerId, sn })),
          { sn },
        ),
      );
    }
    layerIds = [];
    const windows = layOutGrid(sources.length, mosaic.window);
    const layerIdObj = { type: LayerTypeBit.normal, sceneType: RegionFlag.PGM, attachScreenId: screenId };
    const layers = sources.flatMap((general, at) => {
      const window = windows[at];
      return window ? [{ layerIdObj, sn, source: { general }, window }] : [];
    });
    const created = await need(putLayersCreate(layers, { sn, seq: tagSequence.next(DeviceReportTag.createLayerTag) }));
    layerIds = created.map(({ layerId }) => layerId);
  };
}

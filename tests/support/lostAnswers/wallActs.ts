import { renderHook } from '@testing-library/react';
import { expect } from 'vitest';
import { useLedScreenStore } from '../../../web/veskos/api/stores/ledScreenStore';
import { deviceManager } from '../../../web/veskos/device/core/DeviceManager';
import { saveCabinetParams } from '../../../web/veskos/devices/home/list/saveCabinetParams';
import { confirmCleaning } from '../../../web/veskos/devices/home/notices/useClearGray';
import {
  locatePorts,
  refreshCabinetStatus,
  stopLocating,
} from '../../../web/veskos/devices/maintain/boxMaintainPresenter';
import { cleanCabinetErrorBits } from '../../../web/veskos/devices/monitor/cleanCabinetErrorBits';
import { removeDays, sendPlans } from '../../../web/veskos/devices/schedule/editor/changePlans';
import { clearHistory } from '../../../web/veskos/devices/schedule/log/usePlanHistory';
import { PlanScope } from '../../../web/veskos/devices/schedule/planChanges';
import { restoreRelays } from '../../../web/veskos/devices/schedule/settings/changeSettings';
import {
  CorrectionCoefficientType,
  DisplayModeKind,
  QuickTopologyType,
} from '../../../web/veskos/foundation/enums/cabinets';
import { CabinetLibraryKind } from '../../../web/veskos/foundation/enums/device';
import { BrightnessAdjustMode, PlanStrategyKind } from '../../../web/veskos/foundation/enums/schedule';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { DeviceStoreKey } from '../../../web/veskos/foundation/stores/deviceStoreKey';
import { setBrightnessOverdrive } from '../../../web/veskos/screens/brightness/setBrightnessOverdrive';
import {
  cabinetGroupsAtom,
  loadCabinetGroups,
  setCabinetGroupName,
} from '../../../web/veskos/screens/led/cabinetGroups';
import {
  cabinetDisplaySection,
  cabinetLightSection,
  cabinetNoCableSection,
  cabinetSoftStartSection,
  cabinetTestPatternSection,
} from '../../../web/veskos/screens/led/cabinetSettings';
import { listCanvases, resetCanvasSize } from '../../../web/veskos/screens/led/canvasSize';
import { fetchLedScreenList } from '../../../web/veskos/screens/led/loadLedScreens';
import { setScreenSync } from '../../../web/veskos/screens/led/setScreenSync';
import { listShares } from '../../../web/veskos/screens/model/memberShares';
import { ledScreenSection } from '../../../web/veskos/screens/settings/ledScreenSettings';
import { screenBrightnessSetting } from '../../../web/veskos/screens/settings/screenBrightness';
import { topologyModeSection } from '../../../web/veskos/screens/settings/topologyMode';
import { readScreen, useScreenStore } from '../../../web/veskos/screens/stores/screenStore';
import {
  AdjustPrecision,
  adjustBrightness,
  adjustSeams,
  createDisplayMode,
  resetCabinetCoefficients,
  StepDirection,
  saveBrightnessCoefficients,
  setCorrectionSwitch,
  uploadCoefficients,
} from '../../../web/veskos/workspace/wall/correction/correctionActions';
import { changeCabinetModel } from '../../../web/veskos/workspace/wall/edit/cabinetModel';
import { setCabinetMappingDisplay, switchCabinetMapping } from '../../../web/veskos/workspace/wall/edit/swiftLayout';
import {
  moveWallCabinets,
  placeCabinets,
  rewireCabinets,
  sendTopology,
  swapCanvasMapping,
  takeOffCabinets,
} from '../../../web/veskos/workspace/wall/edit/wallEdits';
import { useOpenWall } from '../../../web/veskos/workspace/wall/page/useOpenWall';
import { listWallCommands, toggleWallLock, toMenuPlace } from '../../../web/veskos/workspace/wall/page/wallCommands';
import { type Acts, type Moment, set, type View } from './loseAnswers';

export const WALL_DEVICE = 'SIM25116A';
const GUID = 'SIM25116A-1';

const findShares = () => listShares(readScreen(GUID) ?? expect.unreachable());
const findCabinets = () =>
  (deviceManager.getDeviceStoreByKey(WALL_DEVICE, DeviceStoreKey.cabinetList) as readonly object[])
    .slice(0, 1)
    .map((cabinet) => ({ ...cabinet, sn: WALL_DEVICE }));
const listOwnCanvases = () => listCanvases(useLedScreenStore.getState().ledScreenList);

/** Gives the wall as the page of its cabinets has it open. */
function openWall() {
  useScreenStore.setState({ currentScreen: readScreen(GUID) });
  const { result, unmount } = renderHook(useOpenWall);
  unmount();
  return result.current ?? expect.unreachable();
}
const pick = (count = 1) =>
  openWall()
    .scene.cabinets.filter(({ cabinetID }) => cabinetID !== undefined)
    .slice(0, count);
const idsOf = (count = 1) => new Map([[WALL_DEVICE, pick(count).flatMap(({ cabinetID }) => cabinetID ?? [])]]);
const targets = () => pick().map((cabinet) => ({ ...cabinet, cabinet })) as never;

/** Chooses a command of the menu of the first cabinets. */
const choose =
  (key: string, count = 1) =>
  () => {
    const wall = openWall();
    const selected = pick(count);
    const [cabinet] = selected;
    const point = { x: (cabinet?.x ?? 0) + 1, y: (cabinet?.y ?? 0) + 1 };
    const found = listWallCommands(wall, selected, toMenuPlace(wall.scene, { cabinet, point }))?.find(
      (item) => item?.key === key,
    );
    if (!found || !('onClick' in found)) throw new Error(`no command ${key}`);
    found.onClick?.({} as never);
  };
/** Where the cabinet lies that is taken off and put back. */
let place: { canvasId: number; places: never[] } | undefined;
function takeOff() {
  const [first] = pick();
  const [canvas] = listOwnCanvases();
  place = {
    canvasId: canvas?.canvasID ?? 0,
    places: (canvas?.topologyList.filter(({ cabinetID }) => cabinetID === first?.cabinetID) ?? []) as never[],
  };
  return takeOffCabinets(GUID, idsOf());
}
const upload = () =>
  uploadCoefficients(GUID, { coefficientType: CorrectionCoefficientType.LowGrayCoefficient }, pick() as never);
const RED = { R: 255, G: 0, B: 0 } as never;
const display = createDisplayMode(GUID, listOwnCanvases);

const PLAN = {
  sn: WALL_DEVICE,
  screenId: 1,
  type: PlanStrategyKind.brightness,
  startDate: '2031-05-01',
  brightnessStrategy: {
    adjustMode: BrightnessAdjustMode.specifiedLight,
    startTime: '08:00:00',
    endTime: '09:00:00',
    brightness: 40,
  },
};
const lastPlan = () =>
  deviceManager.getDeviceStoreByKey(WALL_DEVICE, DeviceStoreKey.planList)?.at(-1) ?? expect.unreachable();

/** Moves the wall, so that there is something to send, and sends its cables. */
async function moveAndSend(): Promise<boolean> {
  return (await moveWallCabinets(GUID, idsOf(60), { x: 4, y: 0 })) && sendTopology(WALL_DEVICE);
}

/** What the operator changes on an LED wall. */
export const WALL_ACTS = {
  'POST vexhub/cabinet/display-mode': set(cabinetDisplaySection, findCabinets),
  'POST vexhub/cabinet/indicator-light-state': set(cabinetLightSection, findCabinets),
  'POST vexhub/cabinet/bright-decay-enable': set(cabinetSoftStartSection, findCabinets),
  'POST vexhub/cabinet/test-pattern': set(cabinetTestPatternSection, findCabinets),
  'POST vexhub/cabinet/prestoreimage': set(cabinetNoCableSection, findCabinets),
  'POST vexhub/cabinet/brightness-overdrive': () =>
    setBrightnessOverdrive({ guid: GUID, snList: [WALL_DEVICE] }, OnOff.on),
  'PUT screen/base/general': set(ledScreenSection, findShares),
  'POST vexhub/screen/brightness': () =>
    screenBrightnessSetting.set(findShares(), ({ brightness }) => ({ brightness: { ...brightness, ratio: 400 } })),
  'POST node/topology/route-mode': set(topologyModeSection, findShares),
  'PUT screen/genlock': () => setScreenSync([WALL_DEVICE], { syncLockType: 0 } as never),
  'POST vexhub/screen/update-canvas': () => resetCanvasSize(listOwnCanvases()),
  'PUT vexhub/screen/canvas/mapping': () =>
    swapCanvasMapping(
      WALL_DEVICE,
      listOwnCanvases().toSorted((a, b) => b.canvasIndex - a.canvasIndex),
    ),
  'POST screen/cabinet-group': choose('box-combination', 3),
  'PUT screen/cabinet-group': () => setCabinetGroupName(cabinetGroupsAtom.get().slice(0, 1), 'Edge'),
  'PUT screen/cabinet-group/remove': choose('ungroup', 1),
  'DELETE screen/cabinet-group': choose('ungroup', 3),
  'POST screen/view/create': choose('sub-screen-add', 2),
  'DELETE screen/view': choose('sub-screen-delete', 1),
  'POST vexhub/screen/update-topology': () => moveWallCabinets(GUID, idsOf(60), { x: 8, y: 0 }),
  'POST vexhub/screen/quick-topology': () => rewireCabinets(GUID, idsOf(60), QuickTopologyType.topLeftByColumns),
  'POST vexhub/screen/delete-topology': takeOff,
  'POST screen/cabinets/topology': () => placeCabinets(WALL_DEVICE, place ? [place] : []),
  'POST vexhub/screen/canvas/topology': moveAndSend,
  'POST screen/topology/send': moveAndSend,
  'POST vexhub/screen/cabinet-rotation': choose('rotate'),
  'PUT cabinet/device-mapping': () =>
    setCabinetMappingDisplay(WALL_DEVICE, false, [listOwnCanvases()[0]?.canvasID ?? 0]),
  'PUT vexhub/correction/screen/switch': () =>
    setCorrectionSwitch(true, CorrectionCoefficientType.LightCoefficient, GUID),
  'PUT vexhub/cabinet/correction/avgcoefficient': () =>
    adjustBrightness(GUID, openWall().scene, targets(), AdjustPrecision.Fine, StepDirection.up),
  'PUT vexhub/correction/seam': () =>
    adjustSeams(GUID, openWall().scene, targets(), AdjustPrecision.Fine, StepDirection.up),
  'PUT vexhub/correction/solidify': async () => {
    await adjustBrightness(GUID, openWall().scene, targets(), AdjustPrecision.Fine, StepDirection.up);
    return saveBrightnessCoefficients(GUID);
  },
  'PUT vexhub/correction/coefficient-op': () =>
    resetCabinetCoefficients(GUID, CorrectionCoefficientType.LightCoefficient, pick() as never),
  'PUT vexhub/correction/display-mode': async () =>
    (await display.chooseDisplayMode({ type: DisplayModeKind.color, color: RED })) ?? display.restore(),
  'PUT cabinet/refresh': () => refreshCabinetStatus(new Map([[WALL_DEVICE, [100]]])),
  'POST cabinet/locate': async () => {
    await locatePorts([{ sn: WALL_DEVICE, netportID: 1 }], true);
    await locatePorts([{ sn: WALL_DEVICE, netportID: 1 }], false);
  },
  'PUT cabinet/solid': () => saveCabinetParams(WALL_DEVICE),
  'POST vexhub/monitor/cabinet/error-bit/delete': () =>
    cleanCabinetErrorBits([{ sn: WALL_DEVICE, cabinetIDs: [...(idsOf().get(WALL_DEVICE) ?? [])] }]),
  'PUT vexhub/relay': () => restoreRelays(WALL_DEVICE, 1),
  'PUT screen/lock': () => toggleWallLock(openWall()),
  'POST vexhub/correction/cabinet/coefficient': upload,
  'PUT vexhub/correction/screen': upload,
  'POST vexhub/cabinet/clear-gray': () => confirmCleaning(WALL_DEVICE, () => undefined),
  'POST vexhub/plan': () => sendPlans([PLAN], true),
  'PUT vexhub/plan': () => {
    const { startDate, ...plan } = lastPlan();
    return sendPlans([{ ...plan, startDate: startDate === '2031-05-01' ? '2031-05-02' : '2031-05-01' }], false);
  },
  'DELETE vexhub/plan': () => removeDays(lastPlan(), lastPlan().startDate, PlanScope.all),
  'DELETE vexhub/plan/history': () => clearHistory([WALL_DEVICE]),
  'POST vexhub/cabinet/size': () => {
    const [cabinet] = pick();
    const width = cabinet?.width === 96 ? 128 : 96;
    const entry = { sn: WALL_DEVICE, type: CabinetLibraryKind.VIRTUAL, width, height: 96 } as never;
    return changeCabinetModel(entry, [{ sn: WALL_DEVICE, cabinetID: cabinet?.cabinetID ?? 0 }], GUID);
  },
} satisfies Acts;

const PORTS = [{ sn: WALL_DEVICE, netportID: 1 }];
const showNumbers = (isOn: boolean) => () =>
  switchCabinetMapping(WALL_DEVICE, isOn, [listOwnCanvases()[0]?.canvasID ?? 0]);

export const WALL_MOMENTS = {
  'a plain colour': {
    endpoint: 'PUT vexhub/correction/display-mode',
    put: () => display.chooseDisplayMode({ type: DisplayModeKind.color, color: RED }),
    takeOff: display.restore,
    off: /"mode":0/,
  },
  'the numbers of cabinets': {
    endpoint: 'PUT cabinet/device-mapping',
    put: showNumbers(true),
    takeOff: showNumbers(false),
    off: /"enable":0/,
  },
  'the blinking of cabinets': {
    endpoint: 'POST cabinet/locate',
    put: () => locatePorts(PORTS, true),
    takeOff: stopLocating,
    off: /"enable":(false|0)/,
  },
} satisfies Readonly<Record<string, Moment>>;

export const WALL_VIEWS: readonly View[] = [
  { read: () => useLedScreenStore.getState().ledScreenList, load: fetchLedScreenList },
  { read: cabinetGroupsAtom.get, load: () => loadCabinetGroups(GUID) },
];

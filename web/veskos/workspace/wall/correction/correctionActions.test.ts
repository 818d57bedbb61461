import { expect, test } from 'vitest';
import { startLiveReports } from '../../../../../tests/support/liveReports';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { deviceManager } from '../../../device/core/DeviceManager';
import { closeProject } from '../../../device/project/projectActions';
import { CorrectionCoefficientType, DisplayModeKind } from '../../../foundation/enums/cabinets';
import { DeviceBusinessState, DeviceOnlineState } from '../../../foundation/enums/device';
import { ReplyCode } from '../../../foundation/enums/replyCodes';
import { OnOff } from '../../../foundation/enums/screen';
import { formatMessage } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import type { CabinetRecord } from '../../../foundation/types/cabinet';
import { changeScreenShares } from '../../../screens/model/changeScreenShares';
import { buildWallScene } from '../diagram/wallScene';
import {
  AdjustPrecision,
  adjustBrightness,
  adjustSeams,
  applyPendingSeamAdjustments,
  createDisplayMode,
  discardPendingSeams,
  getTouched,
  hasUnsaved,
  noteUnsaved,
  resetCabinetCoefficients,
  StepDirection,
  saveBrightnessCoefficients,
  saveSeamCoefficients,
  solidify,
  uploadCoefficients,
  useCorrection,
} from './correctionActions';
import { findTarget, listTargets, TopologyDirection } from './correctionTargets';
import { forgetCoefficients, noteCoefficients } from './readCoefficients';

const BOX = 'SIM25116A';
const GUID = `${BOX}-1`;
const { Fine, Coarse } = AdjustPrecision;
const { up, down } = StepDirection;
const STEP = 'PUT vexhub/cabinet/correction/avgcoefficient';

async function startCorrection() {
  forgetCoefficients();
  useCorrection.setState(useCorrection.getInitialState(), true);
  const page = await startLiveReports();
  await expect.poll(() => useLedScreenStore.getState().ledScreenList).not.toEqual([]);
  const shares = useLedScreenStore.getState().ledScreenList.filter(({ guid }) => guid === GUID);
  const cabinets = deviceManager.getDeviceStoreByKey(BOX, DeviceStoreKey.cabinetList) as readonly CabinetRecord[];
  const scene = buildWallScene({ shares, cabinets: new Map([[BOX, cabinets]]) });
  const coefficients = () => page.device(BOX).coefficients;
  return { ...page, scene, coefficients, first: scene.cabinets.slice(0, 1) };
}

test('steps start from the value that a cabinet has, and are unsaved until they are solidified', async () => {
  const { scene, coefficients, first, send } = await startCorrection();
  const seam = { cabinetId: 1001, side: 1, value: 0.9 };
  send(BOX, 'PUT vexhub/correction/seam', { screenId: GUID, seams: [seam] });
  const edges = listTargets('edge', first).filter(({ side }) => side === TopologyDirection.bottom);
  await Promise.all([adjustSeams(GUID, scene, edges, Fine, up), adjustSeams(GUID, scene, edges, Coarse, up)]);
  expect(coefficients()[1001]?.seams).toEqual({ 1: 0.96 });

  const modules = listTargets('module', first).slice(0, 1);
  await adjustBrightness(GUID, scene, listTargets('cabinet', first), Coarse, down);
  await adjustBrightness(GUID, scene, modules, Fine, down);
  expect(coefficients()[1001]).toMatchObject({
    average: [0.95, 0.95, 0.95],
    modules: { [modules[0]?.moduleID ?? 0]: [0.94, 0.94, 0.94] },
  });

  const readTouched = () => getTouched(useCorrection.getState(), GUID);
  expect(readTouched().seams.map(({ cabinetID }) => cabinetID)).toEqual([1001]);
  expect(await saveSeamCoefficients(GUID)).toBeUndefined();
  expect([readTouched().seams.length, readTouched().light.length]).toEqual([0, 1]);
});

/** Has a second device show the same cabinets on this wall, under the same ids, from this place on. */
function addTwin({ service, device, first }: Awaited<ReturnType<typeof startCorrection>>, x: number) {
  const [own] = listTargets('cabinet', first);
  if (!own) return expect.unreachable();
  const sn = 'SIM25116B';
  const { screenList, canvasList, cabinetList } = structuredClone(device(BOX));
  for (const { mosaic } of screenList) mosaic.window.x = x;
  for (const { canvasPosition } of canvasList) canvasPosition.x = x;
  service.happen(({ getDevice }) => void Object.assign(getDevice(sn), { screenList, canvasList, cabinetList }));
  useLedScreenStore.setState(({ ledScreenList: [share, ...others] }) => ({
    ledScreenList: share ? [share, ...others, { ...share, sn }] : [],
  }));
  const cabinet = { ...own.cabinet, sn, key: `${sn}_1001`, x };
  return { sn, own, cabinet, other: { ...own, cabinet, key: cabinet.key, x } };
}

test('a step that still reads the cabinets when its project is closed does not reach them', async () => {
  const { service, scene, first, readSent } = await startCorrection();
  const endpoint = 'GET cabinet/correction/avgcoefficient';
  service.faults.add({ kind: 'delay', delayMs: 100, endpoint, times: 1 });
  const step = adjustBrightness(GUID, scene, listTargets('cabinet', first), Coarse, up);
  await expect.poll(() => readSent(endpoint)).toHaveLength(1);
  closeProject();
  expect(await step).toMatchObject({ code: ReplyCode.cancelled });
  expect(readSent(STEP)).toEqual([]);
});

test('a save whose cabinets are still at work when their project is closed does not count as unanswered', async () => {
  const { scene, first, readSent } = await startCorrection();
  await adjustSeams(GUID, scene, listTargets('edge', first), Fine, up);
  const save = saveSeamCoefficients(GUID);
  await expect.poll(() => readSent('PUT vexhub/correction/solidify')).toHaveLength(1);
  await expect.poll(() => readDeviceBaseInfo(BOX)?.status).not.toBe(DeviceBusinessState.businessFree);
  closeProject();
  expect(await save).toMatchObject({ code: ReplyCode.cancelled });
});

test.each([
  ['brightness', adjustBrightness, 'cabinet', STEP],
  ['seams', adjustSeams, 'edge', 'PUT vexhub/correction/seam'],
] as const)('a wall that is locked while a step reads its cabinets keeps its %s', async (_, adjust, kind, sent) => {
  const { service, scene, first, readSent } = await startCorrection();
  const endpoint = 'GET cabinet/correction/avgcoefficient';
  service.faults.add({ kind: 'delay', delayMs: 100, endpoint, times: 1 });
  const step = adjust(GUID, scene, listTargets(kind, first), Coarse, up);
  await expect.poll(() => readSent(endpoint)).toHaveLength(1);
  changeScreenShares(BOX, (share) => ({ ...share, lock: OnOff.on }));
  expect([await step, readSent(sent)]).toEqual([formatMessage({ id: 'wall-locked' }), []]);
  expect(useCorrection.getState().pendingSeams).toEqual([]);
});

test('cabinets of two devices are corrected apart, since their ids may be the same', async () => {
  const page = await startCorrection();
  const { scene, first, readSent, device } = page;
  const { sn, own, cabinet, other } = addTwin(page, 5000);
  noteCoefficients(cabinet, {});
  await adjustBrightness(GUID, scene, [own, other], Coarse, up);
  const sent = readSent(STEP);
  expect(sent).toMatchObject([own.cabinet, cabinet].map(({ x, width }) => ({ x, w: width, cabinetIds: [1001] })));
  expect(device(sn).coefficients[1001]?.average).toEqual([1.05, 1.05, 1.05]);

  const readSeams = () => [BOX, sn].map((one) => device(one).coefficients[1001]?.seams[0]);
  await adjustSeams(GUID, { cabinets: [own.cabinet, cabinet] }, listTargets('edge', [cabinet]).slice(0, 1), Fine, up);
  expect(readSeams()).toEqual([undefined, 1.01]);
  expect(getTouched(useCorrection.getState(), GUID).seams).toEqual([cabinet]);
  await adjustSeams(GUID, scene, listTargets('edge', first).slice(0, 1), Fine, down);
  await resetCabinetCoefficients(GUID, CorrectionCoefficientType.seamsCoefficient, [own.cabinet]);
  expect(readSeams()).toEqual([undefined, 1.01]);
});

test('a step that one of two devices refuses leaves no edge in the wall', async () => {
  const page = await startCorrection();
  const { sn, own, cabinet, other } = addTwin(page, 5000);
  noteCoefficients(cabinet, {});
  const readAverages = () => [BOX, sn].map((one) => page.device(one).coefficients[1001]?.average[0] ?? 1);
  page.service.cause(sn, 'condition', { status: DeviceBusinessState.underUpgrade });
  expect(await adjustBrightness(GUID, page.scene, [own, other], Coarse, up)).toBeDefined();
  expect(readAverages()).toEqual([1, 1]);
  expect(page.readSent(STEP).length).toBeGreaterThan(2);

  page.service.cause(sn, 'condition', { status: DeviceBusinessState.businessFree });
  const knowAll = () => {
    for (const one of [own.cabinet, cabinet]) noteCoefficients(one, {});
  };
  knowAll();
  // With one of two named, the other would pass for one that has made the step.
  page.service.faults.add({ kind: 'refusal', code: 8257, endpoint: STEP, times: 2 });
  expect(await adjustBrightness(GUID, page.scene, [own, other], Coarse, up)).toMatchObject({ code: 8257, sn: '' });

  knowAll();
  expect(await adjustBrightness(GUID, page.scene, [own, other], Coarse, up)).toBeUndefined();
  expect(readAverages()).toEqual([1.05, 1.05]);
});

test('a step whose answers were lost is put back, since nobody knows whether all cabinets have made it', async () => {
  const { service, scene, first, coefficients } = await startCorrection();
  service.faults.add({ kind: 'cutOff', endpoint: STEP, times: 2 });
  const failure = await adjustBrightness(GUID, scene, listTargets('cabinet', first), Coarse, up);
  expect(failure).toMatchObject({ isUnanswered: undefined, isInDoubt: undefined });
  expect([coefficients()[1001]?.average[0], getTouched(useCorrection.getState(), GUID).light]).toEqual([1, []]);
});

test('a cabinet that keeps an edge, as it refuses to go back, is told of and left out when the wall is saved', async () => {
  const page = await startCorrection();
  const { own, cabinet, other } = addTwin(page, 5000);
  noteCoefficients(cabinet, {});
  noteUnsaved(GUID, CorrectionCoefficientType.LightCoefficient, [own.cabinet, cabinet]);
  page.service.faults.add({ kind: 'delay', delayMs: 0, endpoint: STEP, times: 1 });
  page.service.faults.add({ kind: 'refusal', code: 8257, endpoint: STEP, times: 2 });
  expect(await adjustBrightness(GUID, page.scene, [own, other], Coarse, up)).toContain('will not be saved');
  expect(page.device(BOX).coefficients[1001]?.average[0]).toBe(1.05);
  expect(getTouched(useCorrection.getState(), GUID).light).toEqual([cabinet]);
});

test('a plain colour is taken off the devices that are there while another one of the wall is away', async () => {
  const page = await startCorrection();
  const { sn } = addTwin(page, 5000);
  const { chooseDisplayMode, restore } = createDisplayMode(GUID, () => [{}]);
  const readModes = () => [BOX, sn].map((one) => page.device(one).correction[1]?.displayMode);
  const { color, normal } = DisplayModeKind;
  await chooseDisplayMode({ type: color });
  expect(readModes()).toEqual([color, color]);
  page.service.cause(sn, 'condition', { online: 0 });
  await expect.poll(() => readDeviceBaseInfo(sn)?.online).toBe(DeviceOnlineState.offline);
  expect(await chooseDisplayMode({ type: normal })).toBeUndefined();
  expect(readModes()).toEqual([normal, color]);
  const { deviceName } = readDeviceBaseInfo(sn) ?? {};
  await restore();
  expect(page.toasts).toEqual([`${deviceName} is offline and may be showing something else.`]);

  page.service.cause(sn, 'condition', { online: 1 });
  await expect.poll(() => readDeviceBaseInfo(sn)?.online).toBe(DeviceOnlineState.online);
  expect(await restore()).toBeUndefined();
  expect(readModes()).toEqual([normal, normal]);
});

test('a cabinet gets no brighter with one of another device that lies in the same area', async () => {
  const page = await startCorrection();
  const { sn, own } = addTwin(page, 0);
  expect(await adjustBrightness(GUID, page.scene, [own], Coarse, up)).toBeUndefined();
  const readAverage = (one: string) => page.device(one).coefficients[1001]?.average;
  expect([BOX, sn].map(readAverage)).toEqual([[1.05, 1.05, 1.05], undefined]);
});

test('a device that refuses to keep its coefficients does not stop the next one', async () => {
  const page = await startCorrection();
  const { own, cabinet } = addTwin(page, 5000);
  const { seamsCoefficient } = CorrectionCoefficientType;
  noteUnsaved(GUID, seamsCoefficient, [cabinet, own.cabinet]);
  const refuse = (times: number) =>
    page.service.faults.add({ kind: 'refusal', code: 8257, endpoint: 'PUT vexhub/correction/solidify', times });
  // With one of two named, the other would pass for one that has kept them.
  refuse(2);
  expect(await saveSeamCoefficients(GUID)).toMatchObject({ code: 8257, sn: '' });
  refuse(1);
  expect(await saveSeamCoefficients(GUID)).toMatchObject({ code: 8257, sn: cabinet.sn });
  expect(getTouched(useCorrection.getState(), GUID).seams.map(({ key }) => key)).toEqual([cabinet.key]);
});

test('a silent device holds up neither a step nor a save of the others', async () => {
  const page = await startCorrection();
  const { own, cabinet, other } = addTwin(page, 5000);
  noteCoefficients(cabinet, {});
  const SAVE = 'PUT vexhub/correction/solidify';
  for (const endpoint of [STEP, SAVE]) page.service.faults.add({ kind: 'delay', delayMs: 1000, endpoint, times: 1 });
  const step = adjustBrightness(GUID, page.scene, [other, own], Coarse, up);
  await expect.poll(() => page.device(BOX).coefficients[1001]?.average[0], { timeout: 800 }).toBe(1.05);
  await step;
  const save = saveBrightnessCoefficients(GUID);
  await expect.poll(() => page.readSent(SAVE), { timeout: 800 }).toHaveLength(2);
  await save;
});

test('seam changes that were refused wait for the next try, and a failed save stays unsaved', async () => {
  const { service, coefficients, scene, first, readSent } = await startCorrection();
  const edges = listTargets('edge', first).slice(0, 1);
  service.faults.add({ kind: 'refusal', code: 8257, endpoint: 'PUT vexhub/correction/seam', times: 1 });
  expect(await adjustSeams(GUID, scene, edges, Fine, up)).toMatchObject({ code: 8257 });
  expect([useCorrection.getState().pendingSeams.length, coefficients()[1001]]).toEqual([1, undefined]);
  expect(getTouched(useCorrection.getState(), GUID).seams).toEqual([]);
  await applyPendingSeamAdjustments(GUID, scene);
  expect(getTouched(useCorrection.getState(), GUID).seams).toHaveLength(1);
  await adjustSeams(GUID, scene, edges, Fine, up);
  expect([useCorrection.getState().pendingSeams.length, coefficients()[1001]?.seams]).toEqual([0, { 0: 1.02 }]);

  service.faults.add({ kind: 'refusal', code: 8257, endpoint: 'PUT vexhub/correction/solidify', times: 1 });
  expect(await saveSeamCoefficients(GUID)).toMatchObject({ code: 8257 });
  expect(getTouched(useCorrection.getState(), GUID).seams).toHaveLength(1);

  await resetCabinetCoefficients(GUID, CorrectionCoefficientType.seamsCoefficient, []);
  expect(readSent('PUT vexhub/correction/coefficient-op')).toEqual([]);
});

test('a seam step that was never answered is unsaved, also once it is discarded', async () => {
  const { service, scene, first } = await startCorrection();
  service.faults.add({ kind: 'cutOff', endpoint: 'PUT vexhub/correction/seam', times: 2 });
  const edges = listTargets('edge', first).slice(0, 1);
  expect(await adjustSeams(GUID, scene, edges, Fine, up)).toMatchObject({ isInDoubt: true });
  discardPendingSeams(GUID);
  expect(hasUnsaved(useCorrection.getState(), GUID, CorrectionCoefficientType.seamsCoefficient)).toBe(true);
});

test('a step takes no change of another edge along that was left over', async () => {
  const { scene, coefficients, first } = await startCorrection();
  const old = { screenId: GUID, sn: BOX, cabinetId: 1001, side: 2, value: 0.5 };
  useCorrection.setState({ pendingSeams: [old] });
  await adjustSeams(GUID, scene, listTargets('edge', first).slice(0, 1), Fine, up);
  expect([coefficients()[1001]?.seams, useCorrection.getState().pendingSeams]).toEqual([{ 0: 1.01 }, [old]]);
  await applyPendingSeamAdjustments(GUID, scene);
  expect([coefficients()[1001]?.seams, useCorrection.getState().pendingSeams]).toEqual([{ 0: 1.01, 2: 0.5 }, []]);
});

test('a reset cabinet keeps neither a step from before the reset nor one that was still to be sent', async () => {
  const { service, coefficients, scene, first } = await startCorrection();
  const edges = listTargets('edge', first).slice(0, 1);
  const reset = () =>
    resetCabinetCoefficients(
      GUID,
      CorrectionCoefficientType.seamsCoefficient,
      edges.map(({ cabinet }) => cabinet),
    );
  const readSeams = () => coefficients()[1001]?.seams ?? {};
  service.faults.add({ kind: 'refusal', code: 8257, endpoint: 'PUT vexhub/correction/seam', times: 1 });
  await adjustSeams(GUID, scene, edges, Fine, up);
  expect(await reset()).toBeUndefined();
  await applyPendingSeamAdjustments(GUID, scene);
  expect(readSeams()).toEqual({});

  await Promise.all([adjustSeams(GUID, scene, edges, Fine, up), reset()]);
  expect(readSeams()).toEqual({});
});

test('a reset that was never answered is unsaved, and drops the steps that were still to be sent', async () => {
  const { service, first } = await startCorrection();
  const { seamsCoefficient } = CorrectionCoefficientType;
  useCorrection.setState({ pendingSeams: [{ screenId: GUID, sn: BOX, cabinetId: 1001, side: 2, value: 0.5 }] });
  service.faults.add({ kind: 'cutOff', endpoint: 'PUT vexhub/correction/coefficient-op', times: 2 });
  const cabinets = listTargets('cabinet', first).map(({ cabinet }) => cabinet);
  expect(await resetCabinetCoefficients(GUID, seamsCoefficient, cabinets)).toMatchObject({ isInDoubt: true });
  const state = useCorrection.getState();
  expect([hasUnsaved(state, GUID, seamsCoefficient), state.pendingSeams]).toEqual([true, []]);
});

test('coefficients from a file are unsaved until cabinets have solidified those of their type', async () => {
  const { scene } = await startCorrection();
  const { LowGrayCoefficient, LightCoefficient } = CorrectionCoefficientType;
  const cabinets = listTargets('cabinet', scene.cabinets.slice(0, 2)).map(({ cabinet }) => cabinet);
  const isUnsaved = () => hasUnsaved(useCorrection.getState(), GUID, LowGrayCoefficient);
  expect(await uploadCoefficients(GUID, { coefficientType: LowGrayCoefficient }, cabinets)).toBeUndefined();
  await solidify(GUID, [LightCoefficient], cabinets);
  await solidify(GUID, [LowGrayCoefficient], cabinets.slice(0, 1));
  expect(isUnsaved()).toBe(true);
  await solidify(GUID, [LowGrayCoefficient], cabinets.slice(1));
  expect(isUnsaved()).toBe(false);
});

test('a kind of display is sent once it changes, and again after a refusal', async () => {
  const { service, readSent } = await startCorrection();
  const { chooseDisplayMode, restore } = createDisplayMode(GUID, () => [{}]);
  const [type, red, blue] = [DisplayModeKind.color, { R: 255, G: 0, B: 0 }, { R: 0, G: 0, B: 255 }];
  service.faults.add({ kind: 'refusal', code: 8257, endpoint: 'PUT vexhub/correction/display-mode', times: 1 });
  for (const color of [red, red, blue]) await chooseDisplayMode({ type, color });
  restore();
  const mode = (kind: DisplayModeKind, color?: object) => ({ mode: kind, screenIds: [GUID], ...(color && { color }) });
  await expect
    .poll(() => readSent('PUT vexhub/correction/display-mode'))
    .toEqual([mode(type), mode(type), mode(type, red), mode(type, blue), mode(DisplayModeKind.normal)]);
  await createDisplayMode(GUID, () => []).chooseDisplayMode({ type });
  expect(readSent('PUT vexhub/correction/display-mode')).toHaveLength(5);
});

test('a wall never keeps a colour that was still on its way when the view was left', async () => {
  const { device } = await startCorrection();
  let canvases = [{}];
  const { chooseDisplayMode, restore } = createDisplayMode(GUID, () => canvases);
  void chooseDisplayMode({ type: DisplayModeKind.color, color: { R: 255, G: 0, B: 0 } });
  canvases = [];
  expect(await restore()).toBeUndefined();
  expect(device(BOX).correction[1]?.displayMode).toBe(DisplayModeKind.normal);
  expect(await restore()).toBeUndefined();
});

test('a colour that comes after the programme, which has overtaken it, is taken off as well', async () => {
  const { device, service, readSent } = await startCorrection();
  let canvases = [{}];
  const { chooseDisplayMode, restore } = createDisplayMode(GUID, () => canvases);
  await chooseDisplayMode({ type: DisplayModeKind.color });
  service.faults.add({ kind: 'delay', delayMs: 300, endpoint: 'PUT vexhub/correction/display-mode', times: 1 });
  void chooseDisplayMode({ type: DisplayModeKind.color, color: { R: 255, G: 0, B: 0 } });
  await expect.poll(() => readSent('PUT vexhub/correction/display-mode').length).toBe(2);
  canvases = [];
  expect(await restore()).toBeUndefined();
  expect(device(BOX).correction[1]?.displayMode).toBe(DisplayModeKind.normal);
});

test('a wall that a dead page has left in a colour shows the programme again once that is chosen', async () => {
  const { device, send } = await startCorrection();
  send(BOX, 'PUT vexhub/correction/display-mode', { mode: DisplayModeKind.color, screenIds: [GUID] });
  const { chooseDisplayMode, restore } = createDisplayMode(GUID, () => [{}]);
  await restore();
  expect(device(BOX).correction[1]?.displayMode).toBe(DisplayModeKind.color);
  await chooseDisplayMode({ type: DisplayModeKind.normal });
  expect(device(BOX).correction[1]?.displayMode).toBe(DisplayModeKind.normal);
});

test('a click picks the nearest edge of a cabinet', () => {
  const cabinet = { x: 100, y: 100, width: 200, height: 100, key: 'a', sn: BOX, canvasKey: '', angle: 0, cabinetID: 1 };
  const pick = (x: number, y: number) => TopologyDirection[findTarget('edge', cabinet, { x, y })?.side ?? 9];
  expect([pick(200, 105), pick(200, 195), pick(105, 150), pick(290, 150)]).toEqual(['top', 'bottom', 'left', 'right']);
  expect(findTarget('edge', undefined, { x: 0, y: 0 })).toBeUndefined();
});

test('a step that is put back leaves what single modules have of their own', async () => {
  const page = await startCorrection();
  const { scene, coefficients } = page;
  const three = scene.cabinets.filter(({ cabinetID }) => cabinetID !== undefined).slice(0, 3);
  const [a, b, c] = listTargets('cabinet', three);
  const moduleOf = (one: typeof a) => listTargets('module', three).find(({ cabinet }) => cabinet === one?.cabinet);
  const [inA, inB] = [moduleOf(a), moduleOf(b)];
  if (!a || !b || !c || !inA || !inB) return expect.unreachable();
  // Each cabinet has a brightness of its own. One module of A and one of B are darker, and alike.
  await adjustBrightness(GUID, scene, [b], Coarse, up);
  await adjustBrightness(GUID, scene, [c], Fine, up);
  await adjustBrightness(GUID, scene, [inA], Coarse, down);
  for (const _ of [1, 2]) await adjustBrightness(GUID, scene, [inB], Coarse, down);
  const read = () => structuredClone([a, b, c].map(({ cabinet }) => coefficients()[cabinet.cabinetID]?.modules));
  const before = read();
  page.service.faults.add({ kind: 'delay', delayMs: 0, endpoint: STEP, times: 2 });
  page.service.faults.add({ kind: 'refusal', code: 8257, endpoint: STEP, times: 1 });
  expect(await adjustBrightness(GUID, scene, [a, b, c], Coarse, up)).toBeDefined();
  expect(read()).toEqual(before);
});

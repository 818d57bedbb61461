import { expect, onTestFinished, test, vi } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { startLiveScreens } from '../../../../tests/support/liveScreens';
import { startModel } from '../../../../tests/support/modelBench';
import { changeField } from '../../../kit/form/changeField';
import { readFields } from '../../../kit/form/readFields';
import { postScreenUpdateTopology } from '../../api/endpoints/screens';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { deviceManager } from '../../device/core/DeviceManager';
import { ScreenControlMode } from '../../foundation/enums/device';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { changeScreenShares } from '../model/changeScreenShares';
import {
  type DeviceCanvas,
  findCanvasSizeObstacle,
  listCanvases,
  matchCanvasToCabinets,
  resetCanvasSize,
  toCanvasSizeSection,
} from './canvasSize';
import { changeWalls, fetchLedScreenList } from './loadLedScreens';

vi.mock('../../foundation/logging/logger');

const BOX = 'SIM25116A';

test.for([
  [ScreenControlMode.VIDEO_CTRL, undefined],
  [ScreenControlMode.INDEPENDENT_CTRL, 'wall-canvas-fixed-mode'],
] as const)('the canvases of a screen in control mode %s: %s', ([screenWorkMode, obstacle]) => {
  const model = startModel();
  const shares = model.send('GET vexhub/screen/topology').data.filter(({ sn }) => sn === BOX);
  useLedScreenStore.setState({ ledScreenList: shares });
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  deviceManager.registerDevice(BOX);
  onTestFinished(() => deviceManager.removeDevice(BOX));
  const screens = model.device(BOX).screenList.map((screen) => ({ ...screen, screenWorkMode }));
  deviceManager.updateDeviceStoreByKey(BOX, DeviceStoreKey.screenList, screens);

  const canvases = listCanvases(shares);
  const first = canvases[0] ?? expect.unreachable();
  expect(findCanvasSizeObstacle(canvases)).toBe(obstacle);
  expect(canvases.map(toCanvasSizeSection(first.canvasSize, canvases).setting.findObstacle)).toEqual(
    canvases.map(() => obstacle),
  );
});

test('the canvases of a locked wall keep their size until it is unlocked', async () => {
  await startLiveScreens();
  const canvases = listCanvases(useLedScreenStore.getState().ledScreenList);
  const { setting } = toCanvasSizeSection(canvases[0]?.canvasSize ?? expect.unreachable(), canvases);
  for (const [lock, obstacle] of [[OnOff.on, 'wall-locked'], [OnOff.off]] as const) {
    changeScreenShares(BOX, (share) => ({ ...share, lock }));
    expect([findCanvasSizeObstacle(canvases), ...canvases.map(setting.findObstacle)]).toEqual([obstacle, obstacle]);
  }
});

test("a size of one's own starts from that of the first canvas, on all of them", () => {
  const [first, second] = listCanvases(startModel().send('GET vexhub/screen/topology').data);
  if (!first || !second) expect.unreachable();
  const { setting, fields } = toCanvasSizeSection({ ...first.canvasSize, canvasWidth: 1000, canvasHeight: 500 }, []);
  const field = fields.find(({ path }) => path === 'resolution') ?? expect.unreachable();
  const listed = { ...setting.read(second), resolution: '1920 × 1080' };
  const choose = (resolution: string) => changeField(field, resolution)?.(listed, second);
  expect(choose('')).toEqual({ resolution: '', customWidth: 1000, customHeight: 500 });
  expect(choose('3840 × 2160')).toEqual({ ...listed, resolution: '3840 × 2160' });
});

test('a canvas whose card is gone does not keep the others from getting another size', async () => {
  await startLiveScreens();
  const [canvas] = listCanvases(useLedScreenStore.getState().ledScreenList);
  if (!canvas) expect.unreachable();
  const canvases = [canvas, { ...canvas, canvasID: 99 }];
  deviceManager.updateDeviceStoreByKey(BOX, DeviceStoreKey.canvasList, [
    canvas,
    { ...canvas, canvasID: 99, slotID: 7 },
  ]);
  const [resolution] = readFields(toCanvasSizeSection(canvas.canvasSize, canvases), canvases);
  expect(resolution?.obstacle).toBeUndefined();
  expect(resolution?.options?.map(({ value }) => value)).toContain('3840 × 2160');
});

test('each canvas gets back the size that its own card has from the factory', async () => {
  const { service, readSent } = await startLiveScreens();
  service.happen(({ getDevice }) => {
    const { canvasList } = getDevice(BOX);
    const [canvas = expect.unreachable()] = canvasList;
    canvasList.splice(0, 1, ...[1, 2, 3].map((slotID) => ({ ...canvas, canvasID: slotID, slotID, topologyList: [] })));
  });
  await fetchLedScreenList();
  const describe = (modelId: number, size: string) => [
    `subcard/inputcard/${modelId}.xml`,
    `<Subcards><Subcard><CanvasFeature ${size}><Size Width="1920" Height="1080"/></CanvasFeature></Subcard></Subcards>`,
  ];
  const cards = [
    describe(30976, 'DefaultWidth="1920" DefaultHeight="1080"'),
    describe(30977, 'DefaultWidth="3840" DefaultHeight="1080"'),
  ];
  deviceManager.updateDeviceStoreByKey(BOX, DeviceStoreKey.xml, describedBy(Object.fromEntries(cards)));
  deviceManager.changeDeviceSection(BOX, DeviceStoreKey.subcardList, (list) =>
    list.slice(0, 1).flatMap((card) => [30976, 30977].map((modelId, at) => ({ ...card, modelId, slotId: at + 1 }))),
  );
  await resetCanvasSize(listCanvases(useLedScreenStore.getState().ledScreenList));
  const [sent] = readSent('POST vexhub/screen/update-canvas').at(-1) as { canvasInfo: DeviceCanvas[] }[];
  expect(sent?.canvasInfo.map(({ canvasSize }) => canvasSize.canvasWidth)).toEqual([1920, 3840, 1920]);
});

test('a size that is chosen while a reset gets no answer is not wiped by its repetition', async () => {
  const { device, service, readSent } = await startLiveScreens();
  const canvases = listCanvases(useLedScreenStore.getState().ledScreenList);
  const { setting } = toCanvasSizeSection(canvases[0]?.canvasSize ?? expect.unreachable(), canvases);
  const endpoint = 'POST vexhub/screen/update-canvas';
  service.faults.add({ kind: 'cutOff', endpoint, times: 1 });
  const reset = resetCanvasSize(canvases);
  const choice = setting.set(canvases, (form) => ({ ...form, resolution: '3840 × 1080' }));
  expect(await Promise.all([reset, choice])).toEqual([true, true]);
  expect(readSent(endpoint)).toHaveLength(2);
  expect(device(BOX).canvasList.map(({ canvasSize }) => canvasSize.canvasWidth)).toEqual(canvases.map(() => 3840));
});

test('canvases are matched to where cabinets will be, also while these are still being moved', async () => {
  const { device, service, toasts } = await startLiveScreens();
  const canvases = listCanvases(useLedScreenStore.getState().ledScreenList);
  const cabinetIDs = canvases.flatMap(({ topologyList }) => topologyList.map(({ cabinetID }) => cabinetID));
  function moveAll(x: number) {
    service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/screen/update-topology', delayMs: 100, times: 1 });
    const list = [{ sn: BOX, canvasIDs: [], netPortIDs: [], cabinetIDs }];
    const move = { guidList: [], list, relativePosition: { x, y: 0 } };
    void changeWalls([BOX], () => postScreenUpdateTopology([move], { seq: tagSequence.next() }));
  }
  const readSize = () =>
    device(BOX).canvasList.map(({ canvasSize }) => [canvasSize.canvasWidth, canvasSize.canvasHeight]);

  moveAll(400);
  service.faults.add({ kind: 'disconnect', endpoint: 'GET vexhub/screen/topology' });
  await matchCanvasToCabinets(canvases);
  expect(toasts).toHaveLength(1);
  service.faults.clear();
  await matchCanvasToCabinets(canvases);
  expect(readSize()).toEqual([[2320, 1080]]);
  // The canvas is called as its slot is on the device, where outputs are counted anew.
  service.happen(({ getDevice }) => {
    for (const canvas of getDevice(BOX).canvasList) canvas.slotID = 6;
  });
  const description = describedBy({
    'device/feature.xml': '<Device ConnectorPluginMode="1"/>',
    'device/slot.xml':
      '<Device><Slots><OutputCardSlots><Slot Index="6"/><Subcards/></OutputCardSlots></Slots></Device>',
  });
  deviceManager.updateDeviceStoreByKey(BOX, DeviceStoreKey.xml, description);
  moveAll(-500);
  await matchCanvasToCabinets(canvases);
  expect([readSize(), toasts.slice(1)]).toEqual([[[2320, 1080]], [expect.stringMatching(/-OUT 1 .*invalid area/)]]);
});

test('each canvas goes back to the size of its own card, also beside one of another model', async () => {
  const other = 'SIM25116B';
  const { device } = await startLiveConsole({
    prepare: ({ service }) =>
      service.happen(({ getDevice }) => {
        const [{ baseInfo, screenList }, joined] = [getDevice(BOX), getDevice(other)];
        joined.baseInfo.projectInfo = { ...baseInfo.projectInfo };
        const wall = screenList.find(({ type }) => type === ScreenType.LED) ?? expect.unreachable();
        for (const screen of joined.screenList) if (screen.type === ScreenType.LED) screen.guid = wall.guid;
      }),
  });
  await expect.poll(() => useLedScreenStore.getState().ledScreenList).toHaveLength(2);
  const feature = '<CanvasFeature DefaultWidth="2560" DefaultHeight="1440"><Size Width="2560"/></CanvasFeature>';
  const document = `<Subcards><Subcard>${feature}</Subcard></Subcards>`;
  const description = describedBy({ 'subcard/mixcard/25116.xml': document });
  deviceManager.updateDeviceStoreByKey(other, DeviceStoreKey.xml, description);
  await resetCanvasSize(listCanvases(useLedScreenStore.getState().ledScreenList));
  const readSizes = (sn: string) =>
    device(sn).canvasList.map(({ canvasSize }) => [canvasSize.canvasWidth, canvasSize.canvasHeight]);
  expect([BOX, other].map(readSizes)).toEqual([[[1920, 1080]], [[2560, 1440]]]);
});

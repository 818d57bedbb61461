import { expect, onTestFinished, test, vi } from 'vitest';
import { drag, select, shown, startLiveLayers, untilSent } from '../../../../tests/support/liveLayers';
import { readStages } from '../../../../tests/support/livePage';
import { emitReport, startLiveReports } from '../../../../tests/support/liveReports';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { readShown, startLiveSwitching } from '../../../../tests/support/liveSwitching';
import { PREPARED } from '../../../../tests/support/looks';
import { A, B, MAIN } from '../../../../tests/support/showBench';
import { send } from '../../api/client/send';
import { toShownStage, useProjectDeviceStore } from '../../api/stores/projectDevices';
import { SOURCE_ID } from '../../foundation/config/runtimeConfig';
import { DeviceBusinessState, DeviceOnlineState } from '../../foundation/enums/device';
import { TakeDirection } from '../../foundation/enums/presets';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceScreenList,
} from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { layerHistoryAtom, undoLayerEdit } from '../../layers/history/layerHistory';
import { useEditorStore } from '../../layers/layerEditorStore';
import { cutScreens } from '../../scenes/switching/switchScreens';
import { deviceManager } from '../core/DeviceManager';
import { changeInterfaces } from '../reports/changeInterfaces';
import { DEVICE_REPORT_CHANNEL, deviceReportBus } from '../reports/reportBus';
import { rereadSection } from './rereadSection';
import { startRereading } from './startRereading';

vi.mock('../../foundation/logging/logger');

const ALL_LOST = { kind: 'disorder', seed: 1, maxDelayMs: 0, twicePercent: 0, lostPercent: 100 } as const;
const CUT = { body: [{ screenGuid: MAIN, direction: TakeDirection.PVW2PGM, swapEnable: true }] };

test('an old report that comes alone is shown, and then put right', async () => {
  const { device, expectTrueStores } = await startLiveReports({ rereads: true });
  const { layerList, screenList } = device(A);
  const record = readDeviceBaseInfo(A);
  const truth = await expectTrueStores(A);
  const late = [
    [Key.layerList, Tag.layerListTag, { list: layerList.slice(1) }],
    [Key.screenList, Tag.screenListTag, screenList.map((screen) => ({ ...screen, name: 'Old' }))],
    [Key.presetList, Tag.sceneRenameTag, [{ guid: truth.presetList?.[0]?.guid, name: 'Old' }]],
    [Key.baseInfo, Tag.BLOCK_STATUS_TAG, { sn: A, status: DeviceBusinessState.isTake }],
    [Key.baseInfo, Tag.deviceBaseInfoTag, { ...record, online: DeviceOnlineState.offline }],
  ] as const;
  for (const [key, tag, body] of late) {
    const read = () => deviceManager.getDeviceStoreByKey(A, key);
    emitReport(A, tag, body);
    expect(read(), Tag[tag]).not.toEqual(truth[key]);
    await expect.poll(read, { message: Tag[tag] }).toEqual(truth[key]);
  }
});

test('a value that the device has limited takes the place of the one that the page has drawn', async () => {
  const { device } = await startLiveReports({ rereads: true });
  const read = () => readDeviceInterfaceList(A)[0]?.imageQuality;
  const held = read();
  expect(held).toEqual(device(A).interfaceList[0]?.imageQuality);
  const drawn = { ...held, hue: 77 } as InterfaceRecord['imageQuality'];
  changeInterfaces(A, (list) => list.map((one) => (one.interfaceId === 1 ? { ...one, imageQuality: drawn } : one)));
  deviceReportBus.emit(DEVICE_REPORT_CHANNEL, {
    tag: Tag.interfaceColorAdjustTag,
    protocolHeader: { sn: A, seq: tagSequence.next(Tag.interfaceColorAdjustTag), source: SOURCE_ID },
    protocolData: [{ interfaceId: 1, imageQuality: held }],
  });
  expect(read()).toEqual(held);
});

test('a cut and a T-bar of another console show without any report', async () => {
  const { service, other } = await startLiveSwitching();
  service.faults.add(ALL_LOST);
  other('POST vexhub/screen/cut', CUT);
  await expect.poll(readShown).toEqual(PREPARED);
  other('POST vexhub/screen/tbar', { body: [{ screenGuid: MAIN, percent: 40 }] });
  await expect.poll(() => useEditorStore.getState().tbarPercent).toBe(40);
});

test('a T-bar that was moved while the page still waited for a cut shows after that', async () => {
  const { service, other, readOnAir } = await startLiveSwitching();
  service.faults.add(ALL_LOST);
  const cut = cutScreens();
  await expect.poll(readOnAir).toEqual(PREPARED);
  other('POST vexhub/screen/tbar', { body: [{ screenGuid: MAIN, percent: 40 }] });
  await rereadSection(A, Key.screenList);
  await rereadSection(B, Key.screenList);
  await cut;
  await expect.poll(() => useEditorStore.getState().tbarPercent).toBe(40);
});

test('no step is undone on layers that another console has exchanged unheard', async () => {
  const { service, other, untilReported } = await startLiveLayers({ rereads: true });
  drag(['Keynote'], 100);
  await untilSent();
  await untilReported(A);
  await rereadSection(A, Key.layerList);
  expect(layerHistoryAtom.get().canUndo).toBe(true);
  service.faults.add(ALL_LOST);
  other('POST vexhub/screen/cut', CUT);
  await rereadSection(A, Key.layerList);
  const layers = readDeviceLayerList(A);
  expect([await undoLayerEdit(), readDeviceLayerList(A)]).toEqual([false, layers]);
});

test('a layer under the hand is not pulled back to where its device has it', async () => {
  const { service, readSent } = await startLiveLayers({ rereads: true });
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 1000, times: 1 });
  select('Keynote');
  drag(['Keynote'], 100, 'move');
  const places = new Set<number>();
  onTestFinished(useEditorStore.subscribe(() => places.add(shown('Keynote').window.x)));
  emitReport(A, Tag.layerOpacityTag, []);
  await rereadSection(A, Key.layerList);
  await deviceManager.reloadSections(A, [Key.layerList]);
  drag(['Keynote'], 100);
  await untilSent();
  await rereadSection(A, Key.layerList);
  expect([[...places.add(shown('Keynote').window.x)], readSent('PUT layers/window').length]).toEqual([[100], 1]);
});

test('a flood of reports costs one read, and a read that fails is tried again without a word', async () => {
  const { service, toasts } = await startLiveLayers({ rereads: true });
  const layers = readDeviceLayerList(A);
  service.faults.add({ kind: 'disconnect', endpoint: 'GET layers/list-detail', sn: A, times: 1 });
  for (let count = 0; count < 1000; count++) emitReport(A, Tag.layerListTag, { list: layers.slice(1) });
  await expect.poll(() => readDeviceLayerList(A)).toEqual(layers);
  const { ip } = service.state.devices[A]?.baseInfo ?? {};
  const readings = vi
    .mocked(service.answer)
    .mock.calls.filter(([{ name, headers }]) => name === 'GET layers/list-detail' && headers.ip === ip);
  // The second reading follows because the first has failed.
  expect(readings).toHaveLength(2);
  expect([readStages()[A], toasts]).toEqual(['ready', []]);
});

test('readable reports cause no reading, and a command that nobody reports causes one', async () => {
  const { service, answer, other, untilReported } = await startLiveLayers();
  onTestFinished(startRereading());
  answer.mockClear();
  const [layer] = readDeviceLayerList(A);
  const opacityTo = (opacity: number) => [{ layerId: layer?.layerId ?? 0, opacity }];
  other('PUT layers/opacity', { sn: A, body: opacityTo(40) });
  await untilReported(A);
  await new Promise((resolve) => setTimeout(resolve, 2500));
  expect(answer.mock.calls.map(([{ name }]) => name)).toEqual([]);

  service.faults.add(ALL_LOST);
  await send('PUT layers/opacity', opacityTo(70), { sn: A });
  await expect.poll(() => readDeviceLayerList(A)[0]?.opacity).toBe(70);
});

test('a busy device that falls silent is asked whether it is free, and for nothing else until then', async () => {
  const { service, answer } = await startLiveLayers();
  onTestFinished(startRereading());
  const readStatus = () => readDeviceBaseInfo(A)?.status;
  const { ip } = service.state.devices[A]?.baseInfo ?? {};
  const listAsked = () => answer.mock.calls.flatMap(([{ name, headers }]) => (headers.ip === ip ? name : []));
  service.cause(A, 'condition', { status: DeviceBusinessState.isCaptureImage });
  await expect.poll(readStatus).toBe(DeviceBusinessState.isCaptureImage);
  answer.mockClear();
  service.faults.add(ALL_LOST);
  const countAsked = () => listAsked().filter((name) => name === 'GET node/list-detail').length;
  await expect.poll(countAsked, { timeout: 20_000 }).toBeGreaterThan(1);
  expect(listAsked()).not.toContain('GET layers/list-detail');

  service.cause(A, 'condition', { status: DeviceBusinessState.businessFree });
  await expect.poll(readStatus, { timeout: 20_000 }).toBe(DeviceBusinessState.businessFree);
  await expect.poll(listAsked, { timeout: 20_000 }).toContain('GET layers/list-detail');
});

test('a device that leaves a reading unanswered says so, and holds up no other', async () => {
  const { service, other } = await startLiveLayers({ rereads: true });
  service.faults.add({ kind: 'disconnect', sn: B });
  service.faults.add(ALL_LOST);
  const shownStage = (sn: string) => toShownStage(useProjectDeviceStore.getState().readiness[sn]);
  await expect.poll(() => shownStage(B)).toBe('silent');
  other('POST vexhub/screen/tbar', { body: [{ screenGuid: MAIN, percent: 40 }] });
  await expect.poll(() => readDeviceScreenList(A)[0]?.tbar.percent).toBe(40);
  expect(shownStage(A)).toBe('ready');
  service.faults.clear();
  await expect.poll(() => shownStage(B), { timeout: 20_000 }).toBe('ready');
});

test('a reply that a newer one has overtaken is not stored', async () => {
  await startLiveReports();
  const layers = readDeviceLayerList(A);
  const [older, newer] = [
    deviceManager.beginReading(A, [Key.layerList]),
    deviceManager.beginReading(A, [Key.layerList]),
  ];
  newer({ layerList: layers.slice(1) });
  older({ layerList: layers });
  expect(readDeviceLayerList(A)).toEqual(layers.slice(1));
});

test('a reply that was under way when the project closed does not undo what was reported since', async () => {
  await startLiveReports();
  const held = readDeviceBaseInfo(A);
  const store = deviceManager.beginReading(A, [Key.baseInfo]);
  deviceManager.forgetDeviceData(A);
  emitReport(A, Tag.BLOCK_STATUS_TAG, { sn: A, status: DeviceBusinessState.isBusy });
  store({ baseInfo: held });
  expect(readDeviceBaseInfo(A)?.status).toBe(DeviceBusinessState.isBusy);
});

test('a late report does not bring back a super screen that is gone', async () => {
  await startLiveScreens();
  emitReport(A, Tag.createSuperScreenTag, { guid: 'gone', name: 'Gone', normalScreenList: [{ guid: MAIN }] });
  expect(findScreen('gone')).toBeDefined();
  await expect.poll(() => findScreen('gone')).toBeUndefined();
});

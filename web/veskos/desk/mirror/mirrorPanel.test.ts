import { setTimeout } from 'node:timers/promises';
import { expect, onTestFinished, test, vi } from 'vitest';
import { MACHINE_ROOM_SN } from '../../../../simulator/model/nodes/seed';
import { encodePng } from '../../../../simulator/model/pictures/imaging/codecs';
import { startLiveDesk } from '../../../../tests/support/liveDesk';
import { untilLoaded } from '../../../../tests/support/livePage';
import { shortenWaits } from '../../../../tests/support/shortenWaits';
import { A, B, LEFT_WING, MAIN } from '../../../../tests/support/showBench';
import { openProject } from '../../device/project/projectActions';
import { SubcardOnlineState } from '../../foundation/enums/cards';
import { FuncCommandCode } from '../../foundation/enums/commands';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceTabLabel, LayerSourceType, PictureType } from '../../foundation/enums/source';
import { windowStorage } from '../../foundation/storage/pageStorage';
import type { DataChangePayload } from '../../foundation/types/businessSnapshot';
import { activateScreen } from '../../layers/actions/activateScreen';
import { deleteLayers } from '../../layers/actions/deleteLayers';
import { undoLayerEdit } from '../../layers/history/layerHistory';
import { useEditorStore } from '../../layers/layerEditorStore';
import { DATA_CHANGE_INTERVAL_MS } from '../../sync/sending/SnapshotSender';
import { findPanelSources } from '../feeders/readPanel';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { LOADING_PATIENCE_MS } from './mirrorPanel';

const startFed = async () => {
  const live = await startLiveDesk();
  const read = () => live.service.state.desk.businessSnapshot as DataChangePayload;
  live.desk.connect();
  await expect.poll(() => read()?.inputs?.length).toBeGreaterThan(0);
  return { ...live, read, readNames: () => read().inputs.map(({ name }) => name) };
};

const MATRIX_SWITCHER = 'SIM29974M';

/** Leaves the page the time to send something, which must not take back what the keys show. */
const leaveTime = () => setTimeout(3 * DATA_CHANGE_INTERVAL_MS);

test.each([
  ['keeps its lights until the page has read what belongs on the keys', LOADING_PATIENCE_MS, 6],
  ['is told of the rest when a device takes too long', 1, 0],
])('after a reload of the page the desk %s', async (_, patienceMs, presetCount) => {
  windowStorage.setItem('vesko:desk-known', 'true');
  onTestFinished(() => {
    vi.restoreAllMocks();
    windowStorage.removeItem('vesko:desk-known');
  });
  shortenWaits(LOADING_PATIENCE_MS, patienceMs);
  const { readSent } = await startLiveDesk({
    waits: false,
    prepare: ({ service }) => service.faults.add({ kind: 'delay', endpoint: 'GET preset', delayMs: 1500 }),
  });
  const readFirst = () => readSent('PUT vexhub/video-station/data-change')[0];
  await expect.poll(readFirst).toMatchObject({ presets: { length: presetCount } });
});

test('a group of screens has its own name, and is lit and let go with its members', async () => {
  const { other, desk } = await startFed();
  other('POST vexhub/screen/super-create', { body: { name: 'All of it', guidList: [MAIN, LEFT_WING] } });
  await expect.poll(() => desk.read().keys.screens.map(({ label }) => label)).toContain('All of it');
  expect(desk.readLitKeys('screens')).not.toHaveProperty('All of it');

  const chosen = () => useEditorStore.getState().screenEditSelectEdit.selectScreenslist;
  desk.press('screens', 'All of it');
  await expect.poll(() => desk.readLitKeys('screens')).toHaveProperty('All of it');
  expect(chosen()).toEqual([MAIN, LEFT_WING]);
  desk.press('screens', 'All of it');
  await expect.poll(chosen).toEqual([]);
  await expect.poll(() => desk.readLitKeys('screens')).not.toHaveProperty('All of it');
});

test('the keys show the selection that the page makes of the marks of all devices', async () => {
  const { device, other, desk } = await startFed();
  const chosen = () => useEditorStore.getState().screenEditSelectEdit.selectScreenslist;
  await expect.poll(() => desk.readLitKeys('screens')).toHaveProperty('Main');
  const { screenId = 0 } = device(B).screenList.find(({ guid }) => guid === MAIN) ?? {};
  other('PUT screen/select', { sn: B, body: [{ screenId, select: 0 }] });
  await leaveTime();
  expect(chosen()).toEqual([MAIN]);
  expect(desk.readLitKeys('screens')).toHaveProperty('Main');
});

test('a deleted layer that is brought back keeps its light, however late the device reports the deletion', async () => {
  const { service, desk } = await startFed();
  const readLayerKeys = () => desk.read().keys.layers.flatMap(({ label }) => label ?? []);
  await expect.poll(readLayerKeys).toContain('Keynote');
  const before = readLayerKeys();
  const keynote = useEditorStore.getState().layerList.find(({ general }) => general.name === 'Keynote');
  if (!keynote) expect.unreachable();
  service.faults.add({ kind: 'disorder', seed: 2, maxDelayMs: 600, twicePercent: 100, lostPercent: 0 });
  expect(await deleteLayers([{ sn: keynote.sn, id: keynote.layerId }])).toBe(true);
  expect(await undoLayerEdit()).toBe(true);
  await setTimeout(600);
  await leaveTime();
  await expect.poll(() => readLayerKeys().toSorted()).toEqual(before.toSorted());
});

test('a layer that another console deletes leaves its key, on the desk and at the service', async () => {
  const { other, service, desk, device } = await startFed();
  const readLayerKeys = () => desk.read().keys.layers.flatMap(({ label }) => label ?? []);
  const listBound = (id: number) =>
    service.state.desk.keyPositions.filter(({ businessId, originId }) => {
      return businessId === String(id) && originId === `${MAIN}_${RegionFlag.PVW}_${A}`;
    });
  await expect.poll(readLayerKeys).toContain('Keynote');
  const keynote = device(A).layerList.find(({ general }) => general.name === 'Keynote') ?? expect.unreachable();
  await expect.poll(() => listBound(keynote.layerId)).toHaveLength(1);
  other('DELETE layers', { sn: A, body: [{ layerId: keynote.layerId }] });
  await expect.poll(readLayerKeys).not.toContain('Keynote');
  await expect.poll(() => listBound(keynote.layerId)).toEqual([]);
});

test('a deleted preset does not return to its key with a late report of its creation', async () => {
  const { service, device, other, desk } = await startFed();
  const readPresetKeys = () => desk.read().keys.presets.flatMap(({ label }) => label ?? []);
  const film = device(A).presetList.find(({ name }) => name === 'Film');
  if (!film) expect.unreachable();
  await expect.poll(readPresetKeys).toContain(film.name);
  other('POST vexhub/preset/delete', { body: [{ sn: A, data: [film.guid] }] });
  await expect.poll(readPresetKeys).not.toContain(film.name);
  service.happen(({ report, getDevice }) => report(getDevice(A), DeviceReportTag.sceneCreateTag, film));
  await leaveTime();
  expect(readPresetKeys()).not.toContain(film.name);
});

test('the layers and presets of a slow device get the keys that they would have had at once', async () => {
  const { desk } = await startLiveDesk({
    waits: false,
    prepare({ service }) {
      for (const endpoint of ['GET layers/list-detail', 'GET preset'])
        service.faults.add({ kind: 'delay', endpoint, sn: A, delayMs: 1500 });
    },
  });
  desk.connect();
  const readKeys = (area: 'layers' | 'presets') => desk.read().keys[area].flatMap(({ label }) => label ?? []);
  await expect.poll(() => desk.read().keys.screens[0]?.label).toBe('Main');
  await untilLoaded();
  await leaveTime();
  expect(readKeys('layers')).toEqual(['BKG', 'BKG', 'Keynote', 'Panel', 'Presenter']);
  expect(readKeys('presets').slice(0, 3)).toEqual(['Opening', 'Keynote', 'Panel talk']);
});

test('the keys of inputs follow their signals, names and crops, and the device that they are of', async () => {
  const { send, service, read, readNames } = await startFed();
  const [{ id = 0 } = {}] = read().inputs;
  const findInput = (name: string) => read().inputs.find((input) => input.name === name);
  service.cause(A, 'signal', { interfaceId: id, signal: 'none' });
  send(A, 'PUT interface/general', [{ interfaceId: id, general: { name: 'Stage' } }]);
  await expect.poll(() => findInput('Stage')).toMatchObject({ id, signal: 0 });
  const crop = { xRatio: 0, yRatio: 0, widthRatio: 50_000, heightRatio: 100_000 };
  send(A, 'POST interface/crop-source', { name: 'Left half', crop, cropIdObj: { sourceId: id } });
  await expect.poll(() => findInput('Left half')).toMatchObject({ parentId: id, signal: 0 });
  send(A, 'DELETE interface/crop-source', { cropId: findInput('Left half')?.id ?? 0 });
  await expect.poll(readNames).not.toContain('Left half');
  send(A, 'PUT node/general', { general: { name: 'Front of house' } });
  await expect.poll(() => read().additionInfos.map(({ content }) => content)).toContain('Front of house');
});

test('a source has a backup on its key while that can take its place', async () => {
  const { service, send, read } = await startFed();
  const input = LayerSourceType.input as const;
  const [main, standIn] = read().inputs.filter(({ type }) => type === input);
  if (!main || !standIn) expect.unreachable();
  const listBackedUp = () => read().inputs.flatMap(({ hasBackup, id }) => (hasBackup ? id : []));
  const pair = {
    id: 1,
    switchMode: 0,
    primaryFirst: OnOff.off,
    usingSourceId: main.id,
    usingSourceType: input,
    primarySourceId: main.id,
    primarySourceType: input,
    backupSourceId: standIn.id,
    backupSourceType: input,
  };
  send(A, 'PUT system/ctrl/source-backup', { sourceBackup: { enable: OnOff.on, backup: [pair] } });
  await expect.poll(listBackedUp).toEqual([main.id]);
  service.cause(A, 'signal', { interfaceId: standIn.id, signal: 'none' });
  await expect.poll(listBackedUp).toEqual([]);
});

test('each press of the keys for the device and the kind of sources counts on from the one before', async () => {
  const { service, read } = await startFed();
  const press = (command: FuncCommandCode) =>
    service.cause(A, 'deskCommand', { command, index: 1, payload: { deviceSN: A } });
  const { tabs, signalType } = findPanelSources();
  const place = tabs.indexOf(signalType);
  press(FuncCommandCode.inputTypeSwitch);
  press(FuncCommandCode.inputTypeSwitch);
  await expect.poll(() => findPanelSources().signalType).toBe(tabs[(place + 2) % tabs.length]);
  expect(tabs.length).toBeGreaterThan(2);

  useConsoleConfigStore.setState({ signalType: LayerSourceTabLabel.InputSource });
  for (let count = 0; count < 3; count++) press(FuncCommandCode.deviceSwitch);
  await expect.poll(() => read().inputs[0]?.deviceSn).toBe(B);
});

test('a linked input keeps the name and signal of its origin, whatever is sent next', async () => {
  const { send, device, service, read, readNames } = await startFed();
  const [origin, unrelated] = device(B).interfaceList;
  if (!origin || !unrelated) expect.unreachable();
  send(B, 'PUT interface/link-share', [{ interfaceId: origin.interfaceId, sn: A }]);
  const readLinked = () => read().inputs.find(({ linkInfo }) => linkInfo?.sourceInfo);
  await expect.poll(readLinked).toMatchObject({ signal: 1 });

  service.cause(B, 'signal', { interfaceId: origin.interfaceId, signal: 'none' });
  await expect.poll(readLinked).toMatchObject({ signal: 0 });
  send(B, 'PUT interface/general', [{ interfaceId: origin.interfaceId, general: { name: 'Far away' } }]);
  await expect.poll(readNames).toContain('Far away');
  send(A, 'PUT interface/general', [{ interfaceId: 1, general: { name: 'Near by' } }]);
  await expect.poll(readNames).toContain('Near by');
  await leaveTime();
  expect(readLinked()).toMatchObject({ signal: 0, name: 'Far away' });
});

test('an imported picture stays the first on its keys, whatever is sent next', async () => {
  const { service, other, read, readNames } = await startFed();
  useConsoleConfigStore.setState({ signalType: LayerSourceTabLabel.Bkg });
  await expect.poll(() => read().inputs[0]?.type).toBe(999);
  const before = readNames();

  const size = { width: 64, height: 64 };
  const bytes = encodePng({ ...size, pixels: new Uint8Array(size.width * size.height * 4) });
  const file = { field: 'pictureFile', name: 'a.png', size: bytes.length, md5: '', bytes };
  const general = { name: 'Newest', ...size };
  const description = JSON.stringify({ type: 1, pictureObj: { type: PictureType.BKG }, general });
  other('PUT picture/import', { sn: A, form: { fields: { description }, files: [file] } });
  await expect.poll(readNames).toEqual(['Newest', ...before]);
  await leaveTime();
  expect(readNames()).toEqual(['Newest', ...before]);

  // A device may tell no more of a picture than its id.
  const { id: pictureId, name } = read().inputs.at(-1) ?? expect.unreachable();
  for (const one of [read().inputs[1]?.id, pictureId])
    service.happen(({ report, getDevice }) =>
      report(getDevice(A), DeviceReportTag.pictureImportTag, { pictureId: one }),
    );
  await expect.poll(() => readNames().slice(0, 3)).toEqual([name, before[0], 'Newest']);
});

test('a switcher offers its multiviewer as a source as long as the card for that is in its place', async () => {
  const { service, other, readNames } = await startFed();
  openProject('PRJ3');
  await untilLoaded();
  const guid = `${MATRIX_SWITCHER}-1`;
  await expect.poll(() => useEditorStore.getState().screenListModel.some((screen) => screen.guid === guid)).toBe(true);
  activateScreen({ guid, sceneType: RegionFlag.PVW });
  useConsoleConfigStore.setState({ signalType: LayerSourceTabLabel.Screen });
  await expect.poll(readNames).toEqual(['Control desk-PGM', 'Control multiviewer']);
  const multiviewer = { guid: `${MATRIX_SWITCHER}-2`, name: 'For the crew' };
  other('POST vexhub/screen/normal-update-name', { body: multiviewer });
  await expect.poll(readNames).toEqual(['Control desk-PGM', 'For the crew']);
  service.cause(MATRIX_SWITCHER, 'card', { slotId: 10, online: SubcardOnlineState.pullOut });
  await expect.poll(readNames).toEqual(['Control desk-PGM']);
});

test('after a report of all connectors, the keys are as a fresh start of the desk lays them', async () => {
  const { service, device, desk, read } = await startFed();
  openProject('PRJ3');
  await untilLoaded();
  const guid = `${MACHINE_ROOM_SN}-1`;
  await expect.poll(() => useEditorStore.getState().screenListModel.some((screen) => screen.guid === guid)).toBe(true);
  activateScreen({ guid, sceneType: RegionFlag.PVW });
  await expect.poll(() => read().inputs[0]?.deviceSn).toBe(MACHINE_ROOM_SN);

  // The whole list, with the connectors that only copy or back up others.
  service.happen(({ report }) =>
    report(device(MACHINE_ROOM_SN), DeviceReportTag.interfaceTag, device(MACHINE_ROOM_SN).interfaceList),
  );
  await leaveTime();
  const [reported, { snapshotCount }] = [structuredClone(read()), desk.read()];
  desk.connect();
  await expect.poll(() => desk.read().snapshotCount).toBeGreaterThan(snapshotCount);
  await leaveTime();
  expect(reported).toEqual(read());
});

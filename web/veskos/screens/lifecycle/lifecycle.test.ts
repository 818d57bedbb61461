import { expect, onTestFinished, test, vi } from 'vitest';
import { findRow, findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { A, B, LEFT_WING, MAIN } from '../../../../tests/support/showBench';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import * as screenFeatures from '../../device/capabilities/screenFeatures';
import { deviceManager } from '../../device/core/DeviceManager';
import { closeProject, openProject } from '../../device/project/projectActions';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { ScreenType } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { isScreenOnAir } from '../air/isScreenOnAir';
import { dropConnector } from '../allocation/dropConnector';
import { moveScreenInList, readOrderedScreens } from '../list/screenOrder';
import { deleteOutputs } from '../mosaic/changeOutputs';
import { type ScreenEditInfo, useScreenStore } from '../stores/screenStore';
import { deleteScreens } from './deleteScreens';
import { addEmptyScreen, createScreenFromEmpty } from './emptyScreens';
import { listDeviceChoices, listScreenChoices } from './memberChoices';
import { renameScreen } from './renameScreen';
import { saveScreen, startCreateScreen, startEditScreen } from './saveScreen';

vi.mock('../../foundation/logging/logger');

const RIGHT_WING = 'SIM30006B-2';
const REFUSED = { kind: 'refusal', code: 4711, times: 1 } as const;

const state = () => useScreenStore.getState();
const names = () => readOrderedScreens().map(({ name }) => name);

/** Confirms the open dialog. */
function confirm(entered: Partial<ScreenEditInfo>) {
  const { createScreenType, currentEditScreen } = state();
  if (!createScreenType || !currentEditScreen) throw new Error('No dialog is open.');
  return saveScreen(createScreenType, { ...currentEditScreen, ...entered }, currentEditScreen);
}

async function createGroup(selectedInfo: string[]): Promise<string> {
  startCreateScreen('superScreen');
  expect(await confirm({ selectedInfo })).toBeUndefined();
  return state().selectedId;
}

test('a screen over two devices is listed whole and chosen, also when its reports get lost', async () => {
  const { service } = await startLiveScreens();
  service.faults.add({ kind: 'dropReports' });
  startCreateScreen('screen');
  expect(await confirm({ selectedInfo: [A, B] })).toBeUndefined();
  expect(state().currentScreen).toMatchObject({ name: 'Screen 1', snList: [A, B], type: ScreenType.normal });

  startCreateScreen('screen');
  expect(state().currentEditScreen?.screenName).toBe('Screen 2');
  expect(await confirm({ screenName: 'Main', selectedInfo: [A] })).toHaveProperty('code');
  expect(state().currentScreen?.name).toBe('Screen 1');
});

test('an edit stops at the first refusal, and the next try goes on from what was taken', async () => {
  const { service, toasts } = await startLiveScreens();
  const onDevice = (sn: string) => service.state.devices[sn]?.screenList.find(({ guid }) => guid === LEFT_WING)?.name;
  startEditScreen(LEFT_WING);
  const entered = { screenName: 'West', selectedInfo: [A, B] };

  service.faults.add({ ...REFUSED, endpoint: 'POST vexhub/screen/normal-update-name' });
  expect(await confirm(entered)).toMatchObject({ code: REFUSED.code });
  expect([onDevice(A), onDevice(B)]).toEqual(['Left wing', undefined]);
  // The dialog shows the reason itself.
  expect(toasts).toEqual([]);

  service.faults.add({ ...REFUSED, endpoint: 'POST vexhub/screen/normal-update' });
  expect(await confirm(entered)).toMatchObject({ code: REFUSED.code });
  expect([onDevice(A), onDevice(B)]).toEqual(['West', undefined]);

  expect(await confirm({ ...entered, screenName: 'Left wing' })).toBeUndefined();
  expect([onDevice(A), onDevice(B)]).toEqual(['Left wing', 'Left wing']);
  expect(findScreen(LEFT_WING)?.snList).toEqual([A, B]);
});

test('a super screen changes its members, and keeps them from a second one', async () => {
  await startLiveScreens();
  const group = await createGroup([LEFT_WING, RIGHT_WING]);
  startEditScreen(group);
  expect(await confirm({ screenName: 'Stage', selectedInfo: [RIGHT_WING, MAIN] })).toBeUndefined();
  await expect
    .poll(() => findScreen(group))
    .toMatchObject({ name: 'Stage', normalScreenList: [{ guid: RIGHT_WING }, { guid: MAIN }] });

  const barred = (id?: string) =>
    listScreenChoices({ id, screenName: '', selectedInfo: [] }).flatMap(({ key, obstacle }) => (obstacle ? key : []));
  expect([barred(), barred(group)]).toEqual([[MAIN, RIGHT_WING], []]);
});

test('a device that is busy, offline or without a free output cannot join, but a member stays one', async () => {
  const { service } = await startLiveScreens();
  const obstacles = (id?: string) =>
    Object.fromEntries(
      listDeviceChoices({ id, screenName: '', selectedInfo: [A], screenType: ScreenType.normal }).map(
        ({ key, obstacle }) => [key, obstacle],
      ),
    );
  expect(obstacles()).toMatchObject({ [B]: undefined, SIM25116A: expect.any(String) });
  service.cause(B, 'condition', { status: DeviceBusinessState.underUpgrade });
  await expect.poll(() => obstacles()[B]).toMatch(/Upgrad|Updat/);
  service.cause(B, 'condition', { online: 0 });
  await expect.poll(() => obstacles()[B]).toMatch(/offline/);
  expect(obstacles(MAIN)[B]).toBeUndefined();
});

test.for(['screen', 'super screen'])('a new name of a %s shows at once and goes back when refused', async (kind) => {
  const { service, toasts } = await startLiveScreens();
  const guid = kind === 'screen' ? MAIN : await createGroup([LEFT_WING, RIGHT_WING]);
  const old = findRow(guid)?.name;
  service.faults.add({
    ...REFUSED,
    endpoint: `POST vexhub/screen/${kind === 'screen' ? 'normal' : 'super'}-update-name`,
  });
  const renaming = renameScreen(guid, 'Centre');
  expect(findRow(guid)?.name).toBe('Centre');
  await renaming;
  expect([findRow(guid)?.name, toasts]).toEqual([old, [expect.stringContaining('4711')]]);

  await renameScreen(guid, 'Centre');
  expect(JSON.stringify([service.state.superScreens, service.state.devices[B]?.screenList])).toContain('Centre');
});

test('the one empty screen becomes a true one with its name and place, and stays when that is refused', async () => {
  const { service, toasts } = await startLiveScreens();
  addEmptyScreen();
  const empty = state().selectedId;
  addEmptyScreen();
  expect([state().emptyScreens.length, toasts]).toEqual([1, [expect.stringContaining('Only one empty screen')]]);
  await renameScreen(empty, 'Foyer');
  moveScreenInList({ id: empty, atIndex: 1 });
  const before = names();

  service.faults.add({ ...REFUSED, endpoint: 'POST vexhub/screen/normal-create' });
  expect(await createScreenFromEmpty(empty, B, ScreenType.AUX)).toBeUndefined();
  expect([state().selectedId, toasts.at(-1)]).toEqual([empty, expect.stringContaining('4711')]);

  const [guid, again] = await Promise.all([1, 2].map(() => createScreenFromEmpty(empty, B, ScreenType.AUX)));
  expect(state().currentScreen).toMatchObject({ guid, name: 'Foyer', snList: [B], type: ScreenType.AUX });
  expect([again, names(), state().emptyScreens]).toEqual([guid, before, []]);
});

test('nobody is told of an empty screen that has become a true one in a project that is closed by then', async () => {
  const { service, toasts, readSent } = await startLiveScreens();
  addEmptyScreen();
  service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/screen/normal-create', delayMs: 300, times: 1 });
  const creation = createScreenFromEmpty(state().selectedId, B, ScreenType.AUX);
  await expect.poll(() => readSent('POST vexhub/screen/normal-create')).toHaveLength(1);
  closeProject();
  expect([await creation, toasts]).toEqual([undefined, []]);
});

test('an empty screen keeps the name that it gets while a true one is being made of it', async () => {
  await startLiveScreens();
  addEmptyScreen({ name: 'Foyer' });
  const empty = state().selectedId;
  const creation = createScreenFromEmpty(empty, B, ScreenType.AUX);
  await renameScreen(empty, 'Lobby');
  const guid = await creation;
  await expect.poll(() => findRow(guid ?? '')?.name).toBe('Lobby');
});

test('a screen that was made when another project was opened is not taken for one of the same name there', async () => {
  const { service, other } = await startLiveScreens();
  const body = { snList: ['SIM30006M'], name: 'Foyer', type: ScreenType.normal };
  other('POST vexhub/screen/normal-create', { body });
  addEmptyScreen({ name: 'Foyer' });
  service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/screen/normal-create', delayMs: 1500, times: 1 });
  const creation = createScreenFromEmpty(state().selectedId, A, ScreenType.normal);
  openProject('PRJ3');
  await expect.poll(names).toContain('Foyer');
  expect(await creation).toBeUndefined();
  expect(service.state.devices[A]?.screenList.map(({ name }) => name)).toContain('Foyer');
  expect(state().emptyScreens).toEqual([]);
});

test('an empty screen first offers the connectors of a device that has some', async () => {
  await startLiveScreens();
  useDeviceListStore.setState(({ deviceList }) => ({ deviceList: deviceList.toReversed() }));
  addEmptyScreen();
  expect(state().currentScreen?.snList).toEqual([B]);
});

test('a screen stays until its deletion is accepted, and then goes without waiting for a report', async () => {
  const { service } = await startLiveScreens();
  moveScreenInList({ id: MAIN, atIndex: 2 });
  const before = names();
  service.faults.add({ ...REFUSED, endpoint: 'POST vexhub/screen/normal-delete' });
  const refused = deleteScreens([MAIN]);
  expect(names()).toEqual(before);
  expect([await refused, names()]).toMatchObject([{ code: REFUSED.code }, before]);

  service.faults.add({ kind: 'dropReports' });
  expect(await deleteScreens([MAIN])).toBeUndefined();
  expect(names()).toEqual(before.filter((name) => name !== 'Main'));
  expect(state().screenOrderData?.normalOrder).not.toContain(MAIN);
});

test('deleting everything takes a super screen with its only member, the empty ones, and spares the fixed', async () => {
  const { other } = await startLiveScreens();
  await createGroup([MAIN]);
  other('POST vexhub/screen/normal-create', { body: { snList: [A], name: 'Mistake' } });
  await expect.poll(names).toContain('Mistake');
  addEmptyScreen();
  expect(await deleteScreens(state().screenList.map(({ id }) => id))).toBeUndefined();
  expect(names().toSorted()).toEqual(['Left wing', 'Multiviewer', 'Right wing', 'Side LED']);
});

test('when the service does not delete the super screens, the others are deleted all the same', async () => {
  const { service } = await startLiveScreens();
  await createGroup([MAIN]);
  service.faults.add({ ...REFUSED, endpoint: 'POST vexhub/screen/super-delete' });
  const refusal = await deleteScreens(state().screenList.map(({ id }) => id));
  expect(refusal).toMatchObject({ code: REFUSED.code });
  expect(names()).not.toContain('Main');
});

test.for([
  ['main', ScreenType.normal, 103],
  ['AUX', ScreenType.AUX, 212],
] as const)('a %s screen that the operator made can go once its outputs have', async ([, screenType, interfaceId]) => {
  const readSupport = vi.spyOn(screenFeatures, 'isCustomScreenDeleteSupported').mockReturnValue(false);
  onTestFinished(() => readSupport.mockRestore());
  await startLiveScreens();
  startCreateScreen('screen');
  await confirm({ selectedInfo: [A], screenType });
  const guid = state().selectedId;
  await dropConnector({ guid, connector: { sn: A, interfaceId } });
  await deleteScreens([guid]);
  expect(findRow(guid)?.allowDelete).toBe(false);

  await deleteOutputs(guid, [`${A}_${interfaceId}`]);
  await deleteScreens([guid]);
  expect(findRow(guid)).toBeUndefined();
});

test('outputs that only repeat another do not count as free', async () => {
  await startLiveScreens();
  deviceManager.changeDeviceSection(B, DeviceStoreKey.interfaceList, (records) =>
    records.map(({ auxiliaryInfo: info, ...record }) => ({
      ...record,
      auxiliaryInfo: { ...info, connectorInfo: { ...info.connectorInfo, workMode: ConnectorBackupRole.copy } },
    })),
  );
  const choices = listDeviceChoices({ screenName: '', selectedInfo: [], screenType: ScreenType.normal });
  expect(choices.find(({ key }) => key === B)?.obstacle).toMatch(/free/);
});

test('a screen is on air while a layer of its programme is on, or its layers are not known', async () => {
  const { other, service } = await startLiveScreens();
  const isOnAir = (guid: string) => state().allScreen.some((screen) => screen.guid === guid && isScreenOnAir(screen));
  addEmptyScreen();
  expect([isOnAir(MAIN), isOnAir(state().selectedId)]).toEqual([true, false]);
  for (const sn of [A, B]) {
    const layers =
      service.state.devices[sn]?.layerList.filter(({ layerIdObj }) => layerIdObj.screenGuid === MAIN) ?? [];
    other('POST vexhub/screen/pgm-edit', { body: [{ screenGuid: MAIN, pgmEdit: 1 }] });
    other('PUT layers/switch', { sn, body: layers.map(({ layerId }) => ({ layerId, enable: 0 })) });
  }
  await expect.poll(() => isOnAir(MAIN)).toBe(false);
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.dataLoadList, []);
  expect(isOnAir(MAIN)).toBe(true);
});

import { expect, onTestFinished, test, vi } from 'vitest';
import { startLiveDesk } from '../../../tests/support/liveDesk';
import { findRow } from '../../../tests/support/liveScreens';
import { A, B, LEFT_WING, MAIN } from '../../../tests/support/showBench';
import { ROUTES } from '../foundation/config/routes';
import { ScreenCommandCode } from '../foundation/enums/commands';
import { DeviceBusinessState } from '../foundation/enums/device';
import { ScreenType } from '../foundation/enums/screen';
import { pageStorage } from '../foundation/storage/pageStorage';
import { currentRouteAtom } from '../foundation/stores/currentRoute';
import { useEditorStore } from '../layers/layerEditorStore';
import { moveTBar } from '../scenes/switching/moveTBar';
import { addEmptyScreen, createScreenFromEmpty } from '../screens/lifecycle/emptyScreens';
import { closeScreenDialog, saveScreen } from '../screens/lifecycle/saveScreen';
import { moveScreenInList } from '../screens/list/screenOrder';
import { readChoice } from '../screens/model/screenSelection';
import { type ScreenEditInfo, useScreenStore } from '../screens/stores/screenStore';
import { deleteQuestionAtom, withdrawDeleteQuestion } from '../workspace/switching/askToDelete';

vi.mock('../foundation/logging/logger');

/** Says yes to what the page asks before a key deletes everything. */
async function agree(): Promise<void> {
  await expect.poll(() => deleteQuestionAtom.get()).toBeDefined();
  deleteQuestionAtom.get()?.remove();
  withdrawDeleteQuestion();
}

async function startKeys() {
  onTestFinished(() => {
    pageStorage.removeItem('screen_order');
    useScreenStore.setState(useScreenStore.getInitialState());
  });
  const page = await startLiveDesk();
  const { desk, service } = page;
  const labels = () => (service.state.desk.businessSnapshot.screens ?? []).map(({ name }) => name);
  desk.connect();
  await expect.poll(labels).toContain('Main');
  return {
    ...page,
    labels,
    boundGuids: () => JSON.stringify(service.state.desk, (key, value) => (key === 'businessSnapshot' ? 0 : value)),
    pressDelete(label: string) {
      desk.press('functions', 'DEL');
      desk.press('screens', label);
    },
  };
}

test('a screen key adds its screen to the choice, and the next press lets it go', async () => {
  const { desk } = await startKeys();
  const lit = () => expect.poll(() => Object.keys(desk.readLitKeys('screens')));
  await lit().toEqual(['Main']);
  desk.press('screens', 'Left wing');
  await lit().toEqual(['Main', 'Left wing']);
  desk.press('screens', 'Main');
  await lit().toEqual(['Left wing']);
  expect(useEditorStore.getState().screenEditSelectEdit.selectScreenslist).toEqual([LEFT_WING]);
});

test('a key that follows screen keys at once works on what they have chosen, and on nothing that was let go', async () => {
  const { desk, readSent } = await startKeys();
  await expect.poll(() => Object.keys(desk.readLitKeys('screens'))).toEqual(['Main']);
  for (const label of ['Main', 'Left wing']) desk.press('screens', label);
  desk.press('functions', 'BLACK');
  desk.press('screens', 'Right wing');
  await expect
    .poll(() => readSent('POST vexhub/screen/ftb'))
    .toMatchObject([{ ftb: { enable: 1 }, screenGuidList: [LEFT_WING] }]);
});

test('with the T-bar mid-way, screen keys choose as a click does, and the move goes on with its own screens', async () => {
  const { desk, readSent, toasts } = await startKeys();
  await expect.poll(() => Object.keys(desk.readLitKeys('screens'))).toEqual(['Main']);
  moveTBar({ from: 0, to: 40 });
  for (const label of ['Left wing', 'Main']) desk.press('screens', label);
  await expect.poll(readChoice).toEqual([LEFT_WING]);
  expect(toasts).toEqual([]);

  moveTBar({ from: 40, to: 60 });
  await expect
    .poll(() => readSent('POST vexhub/screen/tbar').at(-1))
    .toMatchObject([{ screenGuid: MAIN, percent: 60 }]);
  moveTBar({ from: 60, to: 0 });
  await expect.poll(() => useEditorStore.getState().isTBarStart).toBe(false);
});

test.for([{ kind: 'refusal', code: 8257 } as const, { kind: 'disconnect' } as const])(
  'a delete key that meets a $kind leaves list and key, and the next one takes both',
  async (fault) => {
    const { service, toasts, labels, pressDelete, boundGuids } = await startKeys();
    await expect.poll(boundGuids).toContain(`"${MAIN}"`);
    service.faults.add({ ...fault, endpoint: 'POST vexhub/screen/normal-delete', times: 1 });
    pressDelete('Main');
    await expect.poll(() => toasts).toHaveLength(1);
    expect([findRow(MAIN)?.name, labels().includes('Main'), boundGuids().includes(`"${MAIN}"`)]).toEqual([
      'Main',
      true,
      true,
    ]);

    service.faults.add({ kind: 'dropReports', endpoint: 'POST vexhub/screen/normal-delete' });
    pressDelete('Main');
    await expect.poll(labels).not.toContain('Main');
    await expect.poll(boundGuids).not.toContain(`"${MAIN}"`);
    expect([findRow(MAIN), toasts.length]).toEqual([undefined, 1]);
  },
);

test('a shared screen that another console deletes loses its key and its place in the list', async () => {
  const { other, labels, boundGuids } = await startKeys();
  await expect.poll(boundGuids).toContain(`"${MAIN}"`);
  moveScreenInList({ id: MAIN, atIndex: 2 });
  other('POST vexhub/screen/normal-delete', { body: { guidList: [MAIN] } });
  await expect.poll(labels).not.toContain('Main');
  await expect.poll(boundGuids).not.toContain(`"${MAIN}"`);
  expect(useScreenStore.getState().screenOrderData?.normalOrder).not.toContain(MAIN);
});

test('the keys spare a fixed screen, and delete nothing at all while a screen cannot be changed', async () => {
  const { service, toasts, labels, pressDelete } = await startKeys();
  const deleteAll = () => service.cause(A, 'deskCommand', { command: ScreenCommandCode.screenDeleteMuti, index: 0 });
  pressDelete('Left wing');
  await expect.poll(() => toasts).toEqual([expect.stringContaining('cannot be deleted')]);

  addEmptyScreen();
  for (const sn of [A, B]) service.cause(sn, 'condition', { status: DeviceBusinessState.underUpgrade });
  await expect.poll(() => findRow(MAIN)?.allowDelete).toBe(false);
  await expect.poll(labels).toContain('Screen 1');
  deleteAll();
  await expect.poll(() => toasts.at(-1)).toMatch(/busy/i);
  expect(labels()).toEqual(expect.arrayContaining(['Main', 'Confidence', 'Screen 1']));

  for (const sn of [A, B]) service.cause(sn, 'condition', { status: DeviceBusinessState.businessFree });
  await expect.poll(() => findRow(MAIN)?.allowDelete).toBe(true);
  service.faults.add({ kind: 'refusal', code: 8257, endpoint: 'POST vexhub/screen/normal-delete', times: 1 });
  deleteAll();
  await agree();
  // Only the screens that were to be deleted are named.
  await expect.poll(() => toasts.at(-1)).toContain('Main, Confidence)');
  deleteAll();
  await agree();
  await expect.poll(() => labels().toSorted()).toEqual(['Left wing', 'Right wing', 'Side LED']);
});

test('a screen that is created on a free key stays on it, and the desk learns the order of the list', async () => {
  const { desk, service } = await startKeys();
  const onDesk = () => service.state.desk.businessSnapshot.screens ?? [];
  currentRouteAtom.set(ROUTES.screen);
  desk.press('screens', 8);
  await expect.poll(() => useScreenStore.getState().currentEditScreen).toBeDefined();
  const initial = useScreenStore.getState().currentEditScreen ?? expect.unreachable();
  await saveScreen('screen', { ...initial, selectedInfo: [A] }, initial);
  await expect.poll(() => onDesk().find(({ name }) => name === 'Screen 1')?.index).toEqual([8]);

  moveScreenInList({ id: LEFT_WING, atIndex: 0 });
  await expect.poll(() => onDesk()[0]?.uid).toBe(LEFT_WING);
});

/** Gives the keys on which the service keeps the screens of this name, and those that the desk shows. */
const readKeysOf = ({ service }: Awaited<ReturnType<typeof startKeys>>, name: string) => {
  const { desk } = service.state;
  const shown = (desk.businessSnapshot.screens ?? []).filter((screen) => screen.name === name);
  const isKept = ({ businessId }: { businessId: unknown }) => shown.some(({ uid }) => uid === businessId);
  return {
    shown: shown.flatMap(({ index }) => index),
    kept: desk.keyPositions.filter(isKept).flatMap(({ positions }) => positions),
  };
};

test('an empty screen keeps its key when a slow service makes a true one of it', async () => {
  const live = await startKeys();
  addEmptyScreen();
  await expect.poll(() => readKeysOf(live, 'Screen 1').shown).toHaveLength(1);
  const { shown } = readKeysOf(live, 'Screen 1');
  live.other('POST vexhub/screen/normal-delete', { body: { guidList: [LEFT_WING] } });
  await expect.poll(live.labels).not.toContain('Left wing');
  live.service.faults.add({ kind: 'delay', endpoint: 'GET vexhub/screen/normal-screen', delayMs: 1000 });
  const guid = await createScreenFromEmpty(useScreenStore.getState().selectedId, A, ScreenType.normal);
  expect(readKeysOf(live, 'Screen 1')).toEqual({ shown, kept: shown });
  await expect.poll(() => live.service.state.desk.businessSnapshot.screens?.map(({ uid }) => uid)).toContain(guid);
  expect(readKeysOf(live, 'Screen 1')).toEqual({ shown, kept: shown });
});

test('an empty screen and a group that are created on a key stay on it', async () => {
  const live = await startKeys();
  currentRouteAtom.set(ROUTES.screen);
  async function createOn(key: number, entered: Partial<ScreenEditInfo>): Promise<void> {
    live.desk.press('screens', key);
    await expect.poll(() => useScreenStore.getState().currentEditScreen).toBeDefined();
    const initial = useScreenStore.getState().currentEditScreen ?? expect.unreachable();
    const kind = entered.screenType === ScreenType.superScreen ? 'superScreen' : 'screen';
    expect(await saveScreen(kind, { ...initial, ...entered }, initial)).toBeUndefined();
    closeScreenDialog();
  }
  await createOn(9, { screenName: 'Foyer', screenType: ScreenType.null });
  await expect.poll(() => readKeysOf(live, 'Foyer').shown).toEqual([9]);
  await createScreenFromEmpty(useScreenStore.getState().selectedId, A, ScreenType.AUX);
  await expect.poll(() => readKeysOf(live, 'Foyer')).toEqual({ shown: [9], kept: [9] });

  await createOn(11, { screenName: 'Both', screenType: ScreenType.superScreen, selectedInfo: [MAIN, LEFT_WING] });
  await expect.poll(() => readKeysOf(live, 'Both')).toEqual({ shown: [11], kept: [11] });
});

test('a screen that another console has made, and the desk does not show yet, stays when all are deleted by a key', async () => {
  const { desk, service, other } = await startKeys();
  const onDevice = () => service.state.devices[B]?.screenList.map(({ name }) => name);
  service.faults.add({ kind: 'delay', endpoint: 'PUT vexhub/video-station/data-change', delayMs: 1500, times: 3 });
  desk.hold('functions', 'DEL');
  other('PUT screen/create', { sn: B, body: { name: 'Spare' } });
  const spare = service.state.devices[B]?.screenList.find(({ name }) => name === 'Spare')?.guid ?? '';
  await expect.poll(() => findRow(spare)?.allowDelete).toBe(true);
  desk.press('screens', 'Main');
  await agree();
  await expect.poll(() => findRow(MAIN)).toBeUndefined();
  expect([findRow(spare)?.name, onDevice()]).toEqual(['Spare', expect.arrayContaining(['Spare'])]);
});

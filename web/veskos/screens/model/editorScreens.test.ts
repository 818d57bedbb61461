import { expect, test, vi } from 'vitest';
import { findRow, findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { readShare } from '../../../../tests/support/readShare';
import { send } from '../../api/client/send';
import { storeDeviceRecord } from '../../device/project/findDevices';
import { DeviceBusinessState, DeviceWorkMode } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { useEditorStore } from '../../layers/layerEditorStore';
import { getScreenViewOptions } from '../canvas/getScreenViewOptions';
import { useScreenStore } from '../stores/screenStore';
import { selectScreensForEdit } from './screenSelection';

vi.mock('../../foundation/logging/logger');

const [A, B] = ['SIM30006A', 'SIM30006B'];
const [MAIN, LEFT, AUX, RIGHT] = [`${A}-1`, `${A}-2`, `${A}-3`, `${B}-2`];
const { PGM, PVW } = RegionFlag;
const editor = useEditorStore.getState;

function readChoice() {
  const { screenEditSelectEdit, viewScreenList, activatedScreen, activatedScreenData, activeScreenDeviceInfo } =
    editor();
  expect(activatedScreenData?.guid).toBe(activatedScreen?.guid);
  const devices = activeScreenDeviceInfo.map(({ sn }) => sn);
  return [screenEditSelectEdit.selectScreenslist, viewScreenList, activatedScreen?.guid, devices];
}

test('selection, view and activated screen follow no other console, and never name a deleted screen', async () => {
  const { other } = await startLiveScreens();
  expect(readChoice()).toEqual([[MAIN], [MAIN], MAIN, [A, B]]);

  other('PUT screen/select', { sn: B, body: [{ screenId: 2, select: 1 }] });
  await expect.poll(() => readShare(findScreen(RIGHT))?.select).toBe(1);
  expect(readChoice()).toEqual([[MAIN], [MAIN], MAIN, [A, B]]);

  selectScreensForEdit([MAIN, RIGHT]);
  other('POST vexhub/screen/normal-delete', { body: { guidList: [MAIN] } });
  await expect.poll(readChoice).toEqual([[RIGHT], [RIGHT], RIGHT, [B]]);

  other('POST vexhub/screen/normal-delete', { body: { guidList: [RIGHT] } });
  await expect.poll(readChoice).toEqual([[], [], undefined, []]);
});

test('the echo of our own click does not take back a later one', async () => {
  await startLiveScreens();
  selectScreensForEdit([LEFT]);
  await send('PUT screen/select', [{ screenId: 2, select: 1 }], { sn: A });
  selectScreensForEdit([AUX, 'unknown']);
  await expect.poll(() => readShare(findScreen(LEFT))?.select).toBe(1);
  expect(readChoice()).toEqual([[AUX], [AUX], AUX, [A]]);
});

test('the edited scene follows the work mode both ways, and otherwise stays as the operator chose it', async () => {
  const { other } = await startLiveScreens();
  const setMode = (workMode: DeviceWorkMode) => {
    const device = readDeviceBaseInfo(A);
    if (device) storeDeviceRecord({ ...device, mode: { workMode } });
    return [editor().activatedScreen?.sceneType, getScreenViewOptions().get(MAIN)?.showPGMPVMTag];
  };
  expect(setMode(DeviceWorkMode.splicer)).toEqual([PGM, false]);
  expect(setMode(DeviceWorkMode.switch)).toEqual([PVW, true]);

  editor().setActivatedScreen({ guid: MAIN, sceneType: PGM });
  other('POST vexhub/screen/pgm-edit', { body: [{ screenGuid: MAIN, pgmEdit: 1 }] });
  await expect.poll(() => readShare(editor().activatedScreenData)?.pgmEdit).toBe(1);
  expect(editor().activatedScreen?.sceneType).toBe(PGM);
});

test('a busy device is told on its screens for as long as it is busy, and forbids little', async () => {
  const { service } = await startLiveScreens();
  const { isTake, underUpgrade, businessFree } = DeviceBusinessState;
  const setStatus = async (sn: string, status: DeviceBusinessState) => {
    service.cause(sn, 'condition', { status });
    await expect.poll(() => readDeviceBaseInfo(sn)?.status).toBe(status);
  };
  const name = readDeviceBaseInfo(B)?.deviceName;
  expect([findRow(MAIN)?.allowDelete, findRow(LEFT)?.allowDelete]).toEqual([true, false]);

  await setStatus(B, isTake);
  expect(editor().screensBlockage).toMatchObject([
    { guid: MAIN, isTransparent: true, message: [expect.stringContaining(`${name}: `)] },
  ]);
  expect(findRow(MAIN)?.allowDelete).toBe(true);
  selectScreensForEdit([MAIN, LEFT]);

  await setStatus(B, underUpgrade);
  await setStatus(A, isTake);
  expect(editor().screensBlockage.map(({ isTransparent }) => isTransparent)).toEqual([false, true]);
  await setStatus(A, businessFree);

  await setStatus(B, businessFree);
  expect(editor().screensBlockage).toEqual([]);
});

test('the screen page keeps its choice on a screen that exists', async () => {
  const { other } = await startLiveScreens();
  const chosen = () => [useScreenStore.getState().selectedId, ...useScreenStore.getState().selectedDevice];
  const { setSelectedDevice } = useScreenStore.getState();
  useScreenStore.setState({ selectedId: MAIN });
  setSelectedDevice([B]);
  expect(chosen()).toEqual([MAIN, B]);
  useScreenStore.setState({ selectedId: LEFT });
  expect(chosen()).toEqual([LEFT]);

  useScreenStore.setState({ selectedId: MAIN });
  setSelectedDevice([B]);
  other('POST vexhub/screen/normal-delete', { body: { guidList: [MAIN] } });
  await expect.poll(chosen).toEqual([RIGHT, B]);
});

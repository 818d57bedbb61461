import { expect, onTestFinished, test } from 'vitest';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { deviceManager } from '../../device/core/DeviceManager';
import { closeProject, openProject } from '../../device/project/projectActions';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { OnOff } from '../../foundation/enums/screen';
import { windowStorage } from '../../foundation/storage/pageStorage';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { getCurrentProjectId, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { activateScreen } from '../../layers/actions/activateScreen';
import { useEditorStore } from '../../layers/layerEditorStore';
import { useScreenStore } from '../stores/screenStore';
import { changeScreenList, changeScreenShares } from './changeScreenShares';
import { chooseScreens, keepChoosableTogether, setScreenChosen } from './chooseScreens';
import { setScreenViewState, setViewScreenList } from './screenView';

const readChosen = () => useEditorStore.getState().screenEditSelectEdit.selectScreenslist;

async function start() {
  const page = await startLiveScreens();
  const guidOn = (sn: string) => useScreenStore.getState().allScreen.find(({ snList }) => snList[0] === sn)?.guid ?? '';
  const listMarked = () =>
    Object.entries(page.service.state.devices).flatMap(([sn, { screenList }]) =>
      sn === 'SIM25116B' ? [] : screenList.filter(({ select }) => select).map(({ guid }) => `${sn} ${guid}`),
    );
  return { ...page, listMarked, main: guidOn('SIM30006A'), wall: guidOn('SIM25116A') };
}

test('who edits the programme of a screen stays there while another one joins the choice or leaves it', async () => {
  const { main, wall } = await start();
  await chooseScreens([main]);
  activateScreen({ guid: main, sceneType: RegionFlag.PGM });
  changeScreenShares('SIM30006A', (share) => ({ ...share, pgmEdit: OnOff.on }));
  for (const isChosen of [true, false]) {
    await setScreenChosen(wall, isChosen);
    expect(useEditorStore.getState().activatedScreen).toEqual({ guid: main, sceneType: RegionFlag.PGM });
  }
});

test('the choice is marked on every device of the screens, and taken off the others', async () => {
  const { main, wall, listMarked } = await start();
  await chooseScreens([wall]);
  expect(listMarked()).toEqual([`SIM25116A ${wall}`]);
  await chooseScreens([main]);
  expect(listMarked()).toEqual([`SIM30006A ${main}`, `SIM30006B ${main}`]);
  expect(useEditorStore.getState()).toMatchObject({ viewScreenList: [main], activatedScreen: { guid: main } });
});

test('a screen is chosen without a word while one of its devices is in standby', async () => {
  const { main, wall, service, toasts, listMarked } = await start();
  await chooseScreens([wall]);
  service.cause('SIM30006B', 'condition', { status: DeviceBusinessState.isStandby, isStrict: true });
  await expect.poll(() => findScreen(main)?.deviceList[1]?.deviceStatus).toBe(DeviceBusinessState.isStandby);
  await chooseScreens([main]);
  expect([readChosen(), listMarked(), toasts]).toEqual([[main], [`SIM30006A ${main}`], []]);
});

test('a screen that was let go stays out of the choice when its device refuses, and that is said', async () => {
  const { main, wall, service, toasts } = await start();
  await chooseScreens([main]);
  service.faults.add({ kind: 'refusal', sn: 'SIM30006A', code: ReplyCode.badParameter, message: 'no' });
  await chooseScreens([wall]);
  expect(readChosen()).toEqual([wall]);
  expect(toasts).toHaveLength(1);
});

test('of a device that cannot work on several screens at once, the newest choice stays', async () => {
  const { main, wall, other, listMarked } = await start();
  other('POST vexhub/screen/normal-create', { body: { name: 'Lobby', snList: ['SIM25116A'] } });
  const [lobby, wing] = ['SIM25116A-2', 'SIM30006A-2'];
  await expect.poll(() => findScreen(lobby)).toBeDefined();
  await chooseScreens([main, wing, wall]);
  await setScreenChosen(lobby, true);
  expect(readChosen()).toEqual([main, wing, lobby]);
  expect(listMarked()).not.toContain(`SIM25116A ${wall}`);

  // A screen on both boxes gives way on the one, and so does not take the other from anybody.
  deviceManager.changeDeviceSection('SIM25116B', DeviceStoreKey.xml, () => readDeviceXml('SIM25116A'));
  const shares = { left: ['SIM25116A'], both: ['SIM25116A', 'SIM25116B'], right: ['SIM25116B'] };
  const allScreen = Object.entries(shares).map(
    ([guid, snList]) => ({ ...findScreen(wall), guid, snList }) as ScreenRecord,
  );
  useScreenStore.setState({ allScreen });
  expect(keepChoosableTogether(['right', 'both', 'left'])).toEqual(['right', 'left']);
  expect(keepChoosableTogether(['right', 'left', 'both'])).toEqual(['both']);
});

test('a screen list from before the choice brings no old screen back into it', async () => {
  const { main, wall } = await start();
  const stale = deviceManager.getDeviceStoreByKey('SIM30006A', DeviceStoreKey.screenList) ?? [];
  expect(readChosen()).toEqual([main]);
  await chooseScreens([wall]);
  changeScreenList('SIM30006A', () => stale);
  expect(readChosen()).toEqual([wall]);
});

test('after a reload the console goes on with its own choice, and without one with the marks of the devices', async () => {
  const { main, wall, other } = await start();
  await chooseScreens([wall]);
  other('PUT screen/select', { sn: 'SIM30006A', body: [{ screenId: 1, select: OnOff.on }] });
  await expect.poll(() => findScreen(main)?.deviceList[0]?.screenInfo.select).toBe(OnOff.on);
  const id = getCurrentProjectId() ?? '';
  const stored = windowStorage.getItem('vesko:chosen-screens') ?? '';
  closeProject();
  // A page that is loaded again has not seen the end of its project.
  windowStorage.setItem('vesko:chosen-screens', stored);
  openProject(id);
  await expect.poll(() => [findScreen(main), findScreen(wall)].every(Boolean)).toBe(true);
  expect(readChosen()).toEqual([wall]);

  closeProject();
  openProject(id);
  await expect.poll(() => readChosen().toSorted()).toEqual([main, wall].toSorted());
});

test('a canvas that does not follow the choice keeps its screens until the operator changes them', async () => {
  onTestFinished(() => setScreenViewState(OnOff.on));
  const { main, wall } = await start();
  const readView = () => {
    const { viewScreenList, activatedScreen } = useEditorStore.getState();
    return [viewScreenList, activatedScreen?.guid];
  };
  setScreenViewState(OnOff.off);
  await chooseScreens([wall]);
  expect([readChosen(), readView()]).toEqual([[wall], [[main], main]]);

  setViewScreenList([main, wall]);
  expect(readView()).toEqual([[main, wall], main]);
  setViewScreenList([]);
  expect(readView(), 'nothing that is out of sight is edited').toEqual([[], undefined]);
  setViewScreenList([wall]);
  expect(readView()).toEqual([[wall], wall]);

  await chooseScreens([main]);
  setScreenViewState(OnOff.on);
  expect(readView()).toEqual([[main], main]);
});

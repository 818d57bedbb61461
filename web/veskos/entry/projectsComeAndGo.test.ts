import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { createRandom } from '../../../simulator/createRandom';
import { findDevice } from '../../../simulator/model/applyCommand';
import type { Command } from '../../../simulator/model/command';
import type { DeviceState } from '../../../simulator/model/state';
import { Seeded } from '../../../tests/support/livePresets';
import { A, B, MAIN } from '../../../tests/support/showBench';
import { startVirtualPage } from '../../../tests/support/virtual/virtualPage';
import { pass, passUntil } from '../../../tests/support/virtual/virtualTime';
import { isEqual } from '../../common/isEqual';
import { diskRequestAtom } from '../api/files/chooseFiles';
import { useDeviceListStore } from '../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../api/stores/projectDevices';
import { isInputConnector } from '../device/connectors/connectorDirection';
import { closeProject, openProject } from '../device/project/projectActions';
import { changeSourceBackup } from '../device/settings/changeSourceBackup';
import { hdmiDriverSection } from '../devices/outputs/outputDrivers';
import { ConfigManage } from '../foundation/config/configManage';
import { DeviceBusinessState } from '../foundation/enums/device';
import { RegionFlag } from '../foundation/enums/deviceData';
import type { OnOff } from '../foundation/enums/screen';
import { PictureType } from '../foundation/enums/source';
import { readDeviceInterfaceList } from '../foundation/stores/readDeviceSections';
import { importEdidWithDialog } from '../inputs/attributes/edidFiles';
import { listInputsOnAir } from '../inputs/sources/inputsOnAir';
import { uploadSdpWithDialog } from '../inputs/streams/sdpFiles';
import { sendLayerWindowChange } from '../layers/actions/layerWindows';
import { selectLayers } from '../layers/actions/selectLayers';
import { importGalleryPictures } from '../layers/gallery/chooseImport';
import { layerHistoryAtom } from '../layers/history/layerHistory';
import { useEditorStore } from '../layers/layerEditorStore';
import { layerLayouts } from '../layers/layouts/layoutLibrary';
import { resourceNoticesAtom, setErrMsgVisible } from '../layers/resourceNotices';
import { presetsAtom } from '../scenes/list/presets';
import { loadPresetFromList } from '../scenes/load/loadPresetFromList';
import { createPresetForm } from '../scenes/save/presetForm';
import { savePreset } from '../scenes/save/savePreset';
import { pressFreeze } from '../scenes/switching/holdScreens';
import { moveTBar } from '../scenes/switching/moveTBar';
import { cutScreens, takeWithProjectEffect } from '../scenes/switching/switchScreens';
import { releasesAtom } from '../screens/model/releases';
import { changeOutputs } from '../screens/mosaic/changeOutputs';
import { failedMosaicsAtom, noteMosaicOutcome } from '../screens/mosaic/failedMosaics';
import { useScreenStore } from '../screens/stores/screenStore';

vi.mock('../foundation/logging/logger');

/** The only device of another project. */
const WALL = 'SIM25116B';

const isLoaded = (deviceCount = 2) => {
  const { readiness, project } = useProjectDeviceStore.getState();
  const { deviceList } = useDeviceListStore.getState();
  const isReady = ({ sn }: { sn: string }) => readiness[sn]?.stage === 'ready';
  return project !== undefined && deviceList.length >= deviceCount && deviceList.every(isReady);
};

/** What the page shows of its project, and what it remembers of the operator's work there. */
const readPage = (findDevice = (_: string): DeviceState | undefined => undefined) => ({
  devices: useDeviceListStore.getState().deviceList.map(({ sn, status }) => `${sn} ${status}`),
  screens: useScreenStore.getState().allScreen.map(({ guid, name, snList }) => `${guid} ${name} ${snList}`),
  layers: useEditorStore
    .getState()
    .layerList.map(({ sn, layerId, window }) => {
      const held = findDevice(sn)?.layerList.find((layer) => layer.layerId === layerId);
      return `${sn} ${layerId} ${isEqual(window, held?.window) ? 'as its device has it' : JSON.stringify(window)}`;
    })
    .toSorted(),
  presets: presetsAtom.get().map(({ serial, name }) => `${serial} ${name}`),
  history: layerHistoryAtom.get(),
  layouts: layerLayouts.atom.get(),
  notices: resourceNoticesAtom.get(),
  failures: failedMosaicsAtom.get(),
  previews: useEditorStore.getState().keyFrameList,
  releases: releasesAtom.get(),
});

/** The page as it is before it has a project. */
const EMPTY = readPage();

beforeAll(async () => (await startVirtualPage()).stop());

test.each([1, 2, 3, 4, 5, 6])(
  'after projects and devices have come and gone, the page is as after a start: %i',
  async (seed) => {
    const page = await startVirtualPage([WALL]);
    const random = createRandom(seed);
    const pick = <Item>(items: readonly Item[]) => items[Math.floor(random() * items.length)] as Item;
    const fresh = readPage(page.device);
    const identify = useProjectDeviceStore.getState().project?.identify ?? '';

    /** Notes every change that is sent to the first two devices from now on. Gives the function that ends this. */
    function noteChanges(): () => void {
      const answer = vi.spyOn(page.service, 'answer');
      return () => {
        const isTheirs = (command: Command) =>
          [A, B].includes(findDevice(page.service.state, command)?.baseInfo.sn ?? '') ||
          [A, B].some((sn) => JSON.stringify(command.body ?? '').includes(sn));
        const changes = answer.mock.calls.filter(
          // The desk belongs to the console, and not to a project.
          ([command]) => !/^GET|video-station|login/.test(command.name) && isTheirs(command),
        );
        answer.mockRestore();
        sentInVain.push(...changes.map(([{ name }]) => name));
      };
    }
    /** Compares the page with a fresh start. */
    async function compare(): Promise<void> {
      await passUntil('all is loaded', isLoaded, 60_000);
      await pass(3000);
      expect(readPage(page.device)).toEqual(fresh);
    }
    /** Moves a layer of the preview twice. Whatever comes next may find the second request under way. */
    async function move(): Promise<void> {
      const layer = useEditorStore
        .getState()
        .layerList.find(
          ({ layerIdObj, enable }) =>
            enable && layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === RegionFlag.PVW,
        );
      if (!layer) return;
      const { sn, layerId, window } = layer;
      selectLayers([{ sn, id: layerId }]);
      for (const step of [20, -20]) {
        sendLayerWindowChange({ data: [{ sn, layerId, window: { ...window, x: window.x + step } }], phase: 'stop' });
        await pass(random() * 600);
      }
    }
    async function replace(): Promise<void> {
      const sn = pick([A, B]);
      page.service.cause(sn, 'condition', { status: DeviceBusinessState.isApplyRestore });
      await pass(300 + random() * 500);
      page.service.cause(sn, 'condition', { status: DeviceBusinessState.businessFree });
    }
    /** Another console takes the two devices out of the project, and puts them back. */
    async function leave(): Promise<void> {
      const { name = '', snList = [] } = useProjectDeviceStore.getState().project ?? {};
      const setMembers = (members: string[]) =>
        page.other('PUT vexhub/project', { body: { identify, name, snList: members } });
      setMembers(snList.filter((sn) => sn !== A && sn !== B));
      const areGone = () => !useDeviceListStore.getState().deviceList.some(({ sn }) => sn === A || sn === B);
      await passUntil('they have left', areGone);
      const endNotes = noteChanges();
      await pass(2500);
      endNotes();
      setMembers(snList);
      await pass(2500);
    }
    async function reopen(): Promise<void> {
      closeProject();
      const endNotes = noteChanges();
      await pass(random() * 2000);
      endNotes();
      expect(readPage()).toEqual(EMPTY);
      openProject(identify);
      await compare();
    }
    /** Turns to another project, whose only device is an LED wall, and back. */
    async function visit(): Promise<void> {
      openProject('PRJ2');
      const endNotes = noteChanges();
      const isThere = () => useDeviceListStore.getState().deviceList.some(({ sn }) => sn === WALL);
      await passUntil('the other project is open', () => isThere() && isLoaded(1), 60_000);
      await pass(1000);
      endNotes();
      openProject(identify);
      await compare();
    }
    /** Leaves marks that belong to the project or to its devices. */
    async function leaveMarks(): Promise<void> {
      await move();
      for (const _ of ['on', 'off']) await Promise.all([pressFreeze(), pass(500)]);
      await Promise.all([layerLayouts.load(A), pass(500)]);
      noteMosaicOutcome(MAIN, false);
      setErrMsgVisible({ msg: 'Too many', overResourceOutputs: [] }, { guid: MAIN, screenScene: RegionFlag.PVW });
    }
    const sentInVain: string[] = [];

    const comeAndGo = [replace, leave, reopen];
    const steps = [leaveMarks, pick(comeAndGo), move, pick(comeAndGo), leaveMarks, pick(comeAndGo)];
    for (const step of [...steps, leaveMarks, visit, move, reopen]) await step();
    await page.stop();
    expect(sentInVain).toEqual([]);
  },
);

/** Moves a layer of the preview, as by the end of a drag. */
function moveLayer(): void {
  const layer = useEditorStore
    .getState()
    .layerList.find(({ layerIdObj }) => layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === RegionFlag.PVW);
  const { sn, layerId, window } = layer ?? expect.unreachable();
  sendLayerWindowChange({ data: [{ sn, layerId, window: { ...window, x: window.x + 20 } }], phase: 'stop' });
}

/** Finds an input about which nobody is asked, since it is not on air. */
const findInput = () =>
  readDeviceInterfaceList(A)
    .map((one) => ({ ...one, sn: A }))
    .find((one) => isInputConnector(one) && listInputsOnAir([one]).length === 0) ?? expect.unreachable();

test.each<[string, () => unknown]>([
  ['pictures for a gallery', () => importGalleryPictures(A, PictureType.LOGO)],
  ['an EDID', () => importEdidWithDialog(findInput())],
  ['a stream', () => uploadSdpWithDialog(findInput(), () => {})],
])('the choice of %s comes to nothing once its project is closed', async (_, choose) => {
  const page = await startVirtualPage();
  const identify = useProjectDeviceStore.getState().project?.identify ?? '';
  const answers: ((answer: object) => void)[] = [];
  const act = vi.fn(async () => ({ code: 0, data: [] }));
  const selectFiles = () => new Promise((resolve) => answers.push(resolve));
  const desktopBridge = { selectFiles, handleGalleryImport: act, edidImportByPath: act };
  Object.assign(window, { desktopBridge });
  onTestFinished(() => void Reflect.deleteProperty(window, 'desktopBridge'));
  const answer = () => answers.pop()?.({ code: 0, data: { fileList: ['/camera.bin'] } });
  void choose();
  answer();
  await pass(1000);
  expect(act).toHaveBeenCalledOnce();

  void choose();
  closeProject();
  openProject(identify);
  await passUntil('the project is open again', isLoaded, 60_000);
  answer();
  vi.spyOn(ConfigManage, 'getExpandCfg').mockReturnValue({ isBigConsole: true } as never);
  void choose();
  expect(diskRequestAtom.get()).toBeDefined();
  closeProject();
  expect(diskRequestAtom.get()).toBeUndefined();
  await pass(1000);
  expect(act).toHaveBeenCalledOnce();
  await page.stop();
});

test.each<[string, () => unknown]>([
  ['cut', cutScreens],
  ['take', takeWithProjectEffect],
  ['movement of the T-bar', () => moveTBar({ from: 0, to: 30 })],
  ['load', () => loadPresetFromList(Seeded.film)],
  ['save', () => savePreset(createPresetForm(undefined), {})],
])('a %s that waits for an edit ends with its project', async (_, press) => {
  const page = await startVirtualPage();
  const identify = useProjectDeviceStore.getState().project?.identify ?? '';
  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 1000, times: 1 });
  moveLayer();
  await pass(100);
  void press();
  await pass(100);
  const answer = vi.spyOn(page.service, 'answer');
  closeProject();
  openProject(identify);
  await passUntil('the project is open again', isLoaded, 60_000);
  await pass(5000);

  const changes = answer.mock.calls.filter(([{ name }]) => /^POST vexhub\/(screen|preset)/.test(name));
  expect(changes.map(([{ name }]) => name)).toEqual([]);
  expect(useEditorStore.getState()).toMatchObject({ screenBlockList: [], isTBarStart: false });
  await page.stop();
});

const setBackup = (enable: OnOff) => changeSourceBackup(A, (old) => ({ ...old, enable }));
const findOutput = () =>
  readDeviceInterfaceList(A).flatMap((one) => (one.interfaceId === 105 ? { ...one, sn: A } : []));

test.each<[string, () => unknown]>([
  ['the backups of sources', () => [setBackup(1), setBackup(0)]],
  [
    'the driver of an output',
    () => hdmiDriverSection.setting.set(findOutput(), (old) => ({ ...old, deEmphasisLevel: 3 })),
  ],
])('changes of %s that their project does not outlast end without a word or a reading', async (_, change) => {
  const page = await startVirtualPage();
  page.meetNext('command', { kind: 'slowAnswer', delayMs: 1500 });
  void change();
  await pass(500);
  const answer = vi.spyOn(page.service, 'answer');
  closeProject();
  await pass(5000);
  const sent = answer.mock.calls.map(([{ name }]) => name).filter((name) => /interface|backup/.test(name));
  expect([page.toasts, sent]).toEqual([[], []]);
  await page.stop();
});

const lowerOutputs = (y: number) =>
  changeOutputs(MAIN, (outputs) => outputs.map((output) => ({ ...output, pos: { ...output.pos, y } })));

test.each<[string, () => unknown, request: string]>([
  ['a layer', cutScreens, 'POST vexhub/screen/cut'],
  ['the outputs of a screen', () => lowerOutputs(40), 'PUT vexhub/screen/mosaic'],
])('an unanswered edit of %s keeps nothing of the next project waiting', async (_, press, request) => {
  const page = await startVirtualPage();
  const identify = useProjectDeviceStore.getState().project?.identify ?? '';
  for (const _ of ['layer', 'outputs']) page.meetNext('command', { kind: 'slowAnswer', delayMs: 60_000 });
  moveLayer();
  void lowerOutputs(20);
  await pass(100);
  closeProject();
  openProject(identify);
  await passUntil('the project is open again', isLoaded, 60_000);
  // The operator sees the screens before the press.
  await pass(500);
  const answer = vi.spyOn(page.service, 'answer');
  void press();
  await pass(500);
  expect(answer.mock.calls.map(([{ name }]) => name)).toContain(request);
  // Nor does the next project get the mark of a failure that comes after all.
  await pass(60_000);
  expect(failedMosaicsAtom.get()).toEqual([]);
  await page.stop();
});

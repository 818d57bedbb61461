import { beforeAll, expect, test, vi } from 'vitest';
import { createRandom } from '../../../simulator/createRandom';
import { Seeded } from '../../../tests/support/livePresets';
import { A, B, MAIN } from '../../../tests/support/showBench';
import { startVirtualPage } from '../../../tests/support/virtual/virtualPage';
import { pass, passUntil } from '../../../tests/support/virtual/virtualTime';
import { useDeviceListStore } from '../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../api/stores/projectDevices';
import { closeProject, openProject } from '../device/project/projectActions';
import { DeviceBusinessState } from '../foundation/enums/device';
import { RegionFlag } from '../foundation/enums/deviceData';
import { screenFuncStatusStore } from '../foundation/stores/screenFuncStatusStore';
import { layerDispatcher } from '../layers/actions/layerDispatcher';
import { sendLayerWindowChange } from '../layers/actions/layerWindows';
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
const readPage = () => ({
  devices: useDeviceListStore.getState().deviceList.map(({ sn, status }) => `${sn} ${status}`),
  screens: useScreenStore.getState().allScreen.map(({ guid, name, snList }) => `${guid} ${name} ${snList}`),
  layers: useEditorStore
    .getState()
    .layerList.map(({ sn, layerId, window }) => `${sn} ${layerId} ${JSON.stringify(window)}`)
    .toSorted(),
  presets: presetsAtom.get().map(({ serial, name }) => `${serial} ${name}`),
  history: layerHistoryAtom.get(),
  layouts: layerLayouts.atom.get(),
  notices: resourceNoticesAtom.get(),
  failures: failedMosaicsAtom.get(),
  previews: useEditorStore.getState().keyFrameList,
  releases: screenFuncStatusStore.getState().releasedScreens,
});

beforeAll(async () => (await startVirtualPage()).stop());

test.each([1, 2, 3, 4, 5, 6])(
  'after projects and devices have come and gone, the page is as after a start: %i',
  async (seed) => {
    const page = await startVirtualPage([WALL]);
    const random = createRandom(seed);
    const pick = <Item>(items: readonly Item[]) => items[Math.floor(random() * items.length)] as Item;
    const fresh = readPage();
    const identify = useProjectDeviceStore.getState().project?.identify ?? '';

    /** Moves a layer of the preview there and back, so that the devices end as they were. */
    async function move(): Promise<void> {
      const layer = useEditorStore
        .getState()
        .layerList.find(
          ({ layerIdObj, enable }) =>
            enable && layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === RegionFlag.PVW,
        );
      if (!layer) return;
      const { sn, layerId, window } = layer;
      layerDispatcher({ type: 'layerSelect', params: { selectedLayerIds: [{ sn, id: layerId }] } });
      for (const x of [window.x + 20, window.x]) {
        sendLayerWindowChange({ data: [{ sn, layerId, window: { ...window, x } }], phase: 'stop' });
        await pass(600);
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
      for (const members of [snList.filter((sn) => sn !== A && sn !== B), snList]) {
        page.other('PUT vexhub/project', { body: { identify, name, snList: members } });
        await pass(2500);
      }
    }
    async function reopen(): Promise<void> {
      closeProject();
      const answer = vi.spyOn(page.service, 'answer');
      await pass(random() * 2000);
      // The desk belongs to the console, and not to a project.
      const changes = answer.mock.calls.filter(([{ name }]) => !/^GET|video-station/.test(name));
      answer.mockRestore();
      sentWhileClosed.push(...changes.map(([{ name }]) => name));
      openProject(identify);
      await passUntil('the project is open again', isLoaded, 60_000);
    }
    /** Turns to another project, whose only device is an LED wall, and back. */
    async function visit(): Promise<void> {
      openProject('PRJ2');
      const isThere = () => useDeviceListStore.getState().deviceList.some(({ sn }) => sn === WALL);
      await passUntil('the other project is open', () => isThere() && isLoaded(1), 60_000);
      await pass(1000);
      openProject(identify);
      await passUntil('the project is open again', isLoaded, 60_000);
    }
    /** Leaves marks that belong to the project or to its devices. */
    async function leaveMarks(): Promise<void> {
      await move();
      for (const _ of ['on', 'off']) await Promise.all([pressFreeze(), pass(500)]);
      await Promise.all([layerLayouts.load(A), pass(500)]);
      noteMosaicOutcome(MAIN, false);
      setErrMsgVisible({ msg: 'Too many', overResourceOutputs: [] }, { guid: MAIN, screenScene: RegionFlag.PVW });
    }
    const sentWhileClosed: string[] = [];

    const comeAndGo = [replace, leave, reopen];
    const steps = [leaveMarks, pick(comeAndGo), move, pick(comeAndGo), leaveMarks, pick(comeAndGo)];
    for (const step of [...steps, leaveMarks, visit, move, reopen]) await step();
    await passUntil('all is loaded again', isLoaded, 60_000);
    await pass(5000);
    const { history, ...shown } = readPage();
    const { history: none, ...expected } = fresh;
    await page.stop();
    expect({ history, sentWhileClosed }).toEqual({ history: none, sentWhileClosed: [] });
    expect(shown).toEqual(expected);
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
  const answer = vi.spyOn(page.service, 'answer');
  void press();
  await pass(500);
  expect(answer.mock.calls.map(([{ name }]) => name)).toContain(request);
  await page.stop();
});

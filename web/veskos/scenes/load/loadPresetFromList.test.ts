import { expect, onTestFinished, test, vi } from 'vitest';
import type { Fault } from '../../../../simulator/faults';
import {
  readMarks,
  Seeded,
  startLivePresets,
  untilDetailsRead,
  untilUnderWay,
} from '../../../../tests/support/livePresets';
import { readShown } from '../../../../tests/support/liveSwitching';
import { OPENING, PREPARED } from '../../../../tests/support/looks';
import { readShare } from '../../../../tests/support/readShare';
import { A, B, LEFT_WING, MAIN } from '../../../../tests/support/showBench';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { DEVICE_REPORT_CHANNEL, deviceReportBus } from '../../device/reports/reportBus';
import { SOURCE_ID } from '../../foundation/config/runtimeConfig';
import { DeviceBusinessState, DeviceType } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { SwitchEffectType } from '../../foundation/enums/presets';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { readDeviceBaseInfo, readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import type { PageReport } from '../../foundation/types/pageReport';
import { commitLayerWindows } from '../../layers/actions/layerWindows';
import { useEditorStore } from '../../layers/layerEditorStore';
import { selectScreensForEdit } from '../../screens/model/screenSelection';
import { findPreset } from '../list/presets';
import { pressFreeze } from '../switching/holdScreens';
import { cutScreens } from '../switching/switchScreens';
import { findScreens } from '../switching/switchTargets';
import { transitionsAtom } from '../switching/transitions';
import { loadPresetFromList } from './loadPresetFromList';
import { isLoadingToAir, listLoads, PGM_OCCUPANCY_TIMEOUT_MS } from './PresetLoad';

const { PGM, PVW } = RegionFlag;
const APPLY = 'POST vexhub/preset/apply';
const FILM = ['Film', 'Film'];
const PANEL_TALK = ['Backdrop', 'Backdrop', 'Guest', 'Host', 'Remote guest', 'Wide shot'];
const KEYNOTE_LAYER = 98304;

const aimAtAir = () =>
  useEditorStore.setState({ loadToState: PGM, switchEffect: { type: SwitchEffectType.FADE, time: 200 } });

test('a load into the preview waits for the last edit, is drawn before the answer, and leaves the air alone', async () => {
  const { service, expectTruePage, readOnAir, toasts } = await startLivePresets();
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 200, times: 1 });
  service.faults.add({ kind: 'delay', endpoint: APPLY, delayMs: 500 });
  const window = { x: 10, y: 10, width: 640, height: 360 };
  const edit = commitLayerWindows([{ sn: A, layerId: KEYNOTE_LAYER, window }]);
  const load = loadPresetFromList(Seeded.film);

  await untilUnderWay();
  expect(service.state.devices[A]?.layerList.find(({ layerId }) => layerId === KEYNOTE_LAYER)?.window).toEqual(window);
  expect([readShown(PVW), readMarks().Film]).toEqual([FILM, undefined]);

  expect([await edit, await load]).toEqual([true, true]);
  await expectTruePage();
  expect([readShown(PVW), readOnAir(), readMarks()]).toEqual([FILM, OPENING, { Opening: 'pgm', Film: 'pvw' }]);
  expect(useEditorStore.getState().screenEditSelectEdit.selectScreenslist).toContain(LEFT_WING);
  expect(toasts).toEqual([]);
});

test.each([SwitchEffectType.FADE, SwitchEffectType.CUT])(
  'a load into the programme fades by its own effect, also with effect %i for takes, and then frees the cut',
  async (type) => {
    const { expectTruePage, readOnAir } = await startLivePresets();
    aimAtAir();
    useEditorStore.setState({ switchEffect: { type, time: 200 } });
    const load = loadPresetFromList(Seeded.film);
    await untilUnderWay();
    expect(isLoadingToAir()).toBe(true);
    expect(transitionsAtom.get()[MAIN]?.incoming.map(({ general }) => general.name)).toContain('Film');

    expect(await load).toBe(true);
    expect([readOnAir(), readShown(PVW)]).toEqual([FILM, PREPARED]);
    expect(await cutScreens()).toBe(true);
    await expectTruePage();
  },
);

test.each([
  [
    PVW,
    'end on the newest, and those between are never sent',
    [true, false, false, true],
    [Seeded.panelTalk, Seeded.film],
  ],
  [PGM, 'are refused during the first: none goes on air later', [true, false, false, false], [Seeded.panelTalk]],
] as const)('quick loads into region %i %s', async (region, _, outcomes, sent) => {
  const { expectTruePage, readSent, toasts } = await startLivePresets();
  if (region === PGM) aimAtAir();
  const first = loadPresetFromList(Seeded.panelTalk);
  await untilUnderWay();
  const others = [Seeded.slides, Seeded.keynote, Seeded.film].map((serial) => loadPresetFromList(serial));

  expect(await Promise.all([first, ...others])).toEqual(outcomes);
  await expectTruePage();
  expect(readSent(APPLY)).toMatchObject(sent.map((serial) => [{ data: { serial } }, {}]));
  expect(readShown(region)).toEqual(region === PGM ? PANEL_TALK : FILM);
  expect(toasts).toEqual(Array(region === PGM ? 3 : 0).fill('Loading preset… Please wait.'));
});

test('a load to air that waits for an edit is not lost to a later one into the preview', async () => {
  const { service, expectTruePage, readOnAir, readSent } = await startLivePresets();
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 300, times: 1 });
  const window = { x: 10, y: 10, width: 640, height: 360 };
  const edit = commitLayerWindows([{ sn: A, layerId: KEYNOTE_LAYER, window }]);
  aimAtAir();
  const toAir = loadPresetFromList(Seeded.film);
  useEditorStore.setState({ loadToState: PVW });
  const toPreview = loadPresetFromList(Seeded.panelTalk);

  expect(await Promise.all([edit, toAir, toPreview])).toEqual([true, true, true]);
  await expectTruePage();
  expect([readOnAir(), readShown(PVW), readSent(APPLY).length]).toEqual([FILM, PANEL_TALK, 2]);
});

test('a running preset is not loaded again while another one waits for other screens', async () => {
  const { other, expectTruePage, readSent } = await startLivePresets();
  const screens = [{ guid: LEFT_WING, layers: [] }];
  const kind = { loadType: 1, type: 1, sourceRegion: RegionFlag.PVW } as const;
  other('POST vexhub/preset/create', { body: [{ sn: A, data: { serial: 9, name: 'Wing', ...kind, screens } }] });
  await expect.poll(() => findPreset(9)).toBeDefined();
  await untilDetailsRead();
  const first = loadPresetFromList(Seeded.panelTalk);
  await untilUnderWay();
  const others = [9, Seeded.panelTalk].map((serial) => loadPresetFromList(serial));

  expect(await Promise.all([first, ...others])).toEqual([true, true, false]);
  await expectTruePage();
  expect(readSent(APPLY).map((body) => (body as { data: { serial: number } }[])[0]?.data.serial)).toEqual([3, 9]);
});

test('captions that are to be added to a waiting look do not take its place, but come after it', async () => {
  const { expectTruePage, toasts } = await startLivePresets();
  const first = loadPresetFromList(Seeded.slides);
  await untilUnderWay();
  const others = [Seeded.panelTalk, Seeded.captions].map((serial) => loadPresetFromList(serial));

  expect(await Promise.all([first, ...others])).toEqual([true, true, true]);
  await expectTruePage();
  expect([readShown(PVW), toasts]).toEqual([[...PANEL_TALK, 'Caption left', 'Caption right'].toSorted(), []]);
});

test('the T-bar and a frozen screen each refuse with their reason, in this order', async () => {
  const { other, readSent, toasts } = await startLivePresets();
  aimAtAir();
  other('POST vexhub/screen/freeze', { body: { screenGuidList: [MAIN], freeze: 1 } });
  await expect.poll(() => readDeviceScreenList(A).some(({ freeze }) => freeze)).toBe(true);

  useEditorStore.setState({ screenBlockList: [{ guid: MAIN, loadingType: ScreenLoadingType.tbar, exchanging: [] }] });
  await loadPresetFromList(Seeded.film);
  useEditorStore.setState({ screenBlockList: [] });
  await loadPresetFromList(Seeded.film);

  expect(toasts).toEqual([
    'Sending PVW to PGM… Please do not load any presets.',
    'Failed to load preset: Screen frozen. Please unfreeze it and retry.',
  ]);
  expect([readSent(APPLY), readShown(PGM), readShown(PVW)]).toEqual([[], OPENING, PREPARED]);
});

test('a frozen screen of a switcher takes no preset on air, also when the first device of the project is no switcher', async () => {
  const { other, readSent, toasts } = await startLivePresets();
  aimAtAir();
  other('POST vexhub/screen/freeze', { body: { screenGuidList: [MAIN], freeze: 1 } });
  await expect.poll(() => readShare(findScreens([MAIN])[0])?.freeze).toBe(1);
  const isSwitcher = ({ type }: DeviceRecord) => Number(type === DeviceType.switch);
  useDeviceListStore.setState(({ deviceList }) => ({
    deviceList: deviceList.toSorted((a, b) => isSwitcher(a) - isSwitcher(b)),
  }));
  expect(useDeviceListStore.getState().deviceList[0]?.type).not.toBe(DeviceType.switch);
  expect(await loadPresetFromList(Seeded.film)).toBe(false);
  expect([toasts, readSent(APPLY)]).toEqual([[expect.stringContaining('Screen frozen')], []]);
});

test.each<[string, Fault, isLoaded: boolean, told?: RegExp]>([
  ['a refusal', { kind: 'refusal', code: ReplyCode.galleryLoading }, false, /gallery is initializing/],
  ['a broken connection', { kind: 'disconnect' }, false, /^Failed to load preset\./],
  ['an answer that breaks off', { kind: 'cutOff' }, true],
  ['an answer that never ends', { kind: 'stall' }, true],
  ['all reports lost', { kind: 'dropReports' }, true],
  ['the states lost', { kind: 'dropReports', tag: Tag.BLOCK_STATUS_TAG }, true],
  ['the layer list lost', { kind: 'dropReports', tag: Tag.layerListTag }, true],
  ['the marks lost', { kind: 'dropReports', tag: Tag.sceneOnScreenDisplayTag }, true],
])('after %s the page shows what is on air, and the next load works', async (_, fault, isLoaded, told) => {
  const { service, expectTruePage, toasts } = await startLivePresets();
  aimAtAir();
  service.faults.add({ ...fault, endpoint: APPLY, times: 1 });

  expect(await loadPresetFromList(Seeded.film)).toBe(isLoaded);
  expect(readShown(PGM)).toEqual(isLoaded ? FILM : OPENING);
  await expectTruePage();
  expect(toasts).toEqual(told ? [expect.stringMatching(told)] : []);
  expect(await loadPresetFromList(Seeded.panelTalk)).toBe(true);
});

test('a load that only one device of two carries out is shown as it is, and the other device is named', async () => {
  const { service, expectTruePage, toasts } = await startLivePresets();
  const carryOut = service.carryOut.bind(service);
  vi.spyOn(service, 'carryOut').mockImplementation((command) =>
    carryOut(command.name === APPLY ? { ...command, body: (command.body as unknown[]).slice(0, 1) } : command),
  );

  expect(await loadPresetFromList(Seeded.film)).toBe(false);
  await expectTruePage();
  const { deviceName } = service.state.devices[B]?.baseInfo ?? {};
  expect(toasts).toEqual([`${deviceName}: The preset failed to load on some screens.`]);
  expect(readMarks().Film).toBeUndefined();
});

test('a device that has not loaded is named also when another one gives no answer', async () => {
  const { service, toasts } = await startLivePresets();
  const carryOut = service.carryOut.bind(service);
  vi.spyOn(service, 'carryOut').mockImplementation((command) =>
    carryOut(command.name === APPLY ? { ...command, body: [] } : command),
  );
  service.faults.add({ kind: 'refusal', code: ReplyCode.badParameter, endpoint: 'GET node/list-detail', sn: B });

  expect(await loadPresetFromList(Seeded.film)).toBe(false);
  const [loser, silent] = [A, B].map((sn) => service.state.devices[sn]?.baseInfo.deviceName);
  expect(toasts).toEqual([expect.stringContaining(`${loser}: The preset failed to load`)]);
  expect(toasts[0]).toContain(`No answer from ${silent}`);
});

test('a preset that a busy device refuses names that device', async () => {
  const { service, toasts } = await startLivePresets();
  service.cause(B, 'condition', { status: DeviceBusinessState.isStandby, isStrict: true });
  await expect.poll(() => readDeviceBaseInfo(B)?.status).toBe(DeviceBusinessState.isStandby);
  expect([await loadPresetFromList(Seeded.film), toasts]).toEqual([
    false,
    [expect.stringMatching(/preset\. Stage right: /)],
  ]);
});

test('a request that nobody answers is taken back, and ends when the service dies', async () => {
  const { service, simulator, toasts } = await startLivePresets();
  aimAtAir();
  service.faults.add({ kind: 'drop', endpoint: APPLY });
  const load = loadPresetFromList(Seeded.film);
  await untilUnderWay();
  const waiting = loadPresetFromList(Seeded.slides);
  expect(readShown(PGM)).toEqual(FILM);
  await expect.poll(() => readShown(PGM)).toEqual(OPENING);

  await simulator.stop();
  expect([await load, await waiting]).toEqual([false, false]);
  expect(toasts.at(-1)).toMatch(/No answer from/);
  expect([isLoadingToAir(), readShown(PGM)]).toEqual([false, OPENING]);
});

test('a device that never comes free holds the page only for the occupancy time', async () => {
  const { service, toasts } = await startLivePresets();
  aimAtAir();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const load = loadPresetFromList(Seeded.film);
  await expect.poll(() => service.state.devices[B]?.baseInfo.status, { interval: 1 }).toBe(DeviceBusinessState.isTake);
  service.cause(B, 'condition', { status: DeviceBusinessState.isTimeConsuming });
  await expect.poll(() => readMarks().Film).toBe('pgm');
  expect(isLoadingToAir()).toBe(true);

  vi.advanceTimersByTime(PGM_OCCUPANCY_TIMEOUT_MS);
  expect(await load).toBe(false);
  expect(isLoadingToAir()).toBe(false);
  expect(toasts.at(-1)).toMatch(/No answer from/);
});

test('a load into the programme lasts until its take has ended, though its devices were free before that', async () => {
  const { service, expectTruePage, readOnAir, toasts } = await startLivePresets();
  aimAtAir();
  service.faults.add({ kind: 'delay', endpoint: APPLY, delayMs: 200 });
  const load = loadPresetFromList(Seeded.film);
  await untilUnderWay();
  const seq = listLoads()[0]?.seq ?? 0;
  for (const status of [DeviceBusinessState.isScenePresets, DeviceBusinessState.businessFree]) {
    for (const sn of [A, B]) {
      const protocolHeader = { sn, seq, source: SOURCE_ID };
      const report = { tag: Tag.BLOCK_STATUS_TAG, protocolHeader, protocolData: { sn, status } };
      deviceReportBus.emit(DEVICE_REPORT_CHANNEL, report as PageReport);
    }
  }

  await expect.poll(() => service.state.devices[A]?.baseInfo.status, { interval: 1 }).toBe(DeviceBusinessState.isTake);
  expect(isLoadingToAir()).toBe(true);
  expect([await load, readOnAir(), toasts]).toEqual([true, FILM, []]);
  await expectTruePage();
});

test('reports of an older load that come again, in reverse, do not stay on the page', async () => {
  const { expectTruePage } = await startLivePresets();
  const heard: PageReport[] = [];
  const stopHearing = deviceReportBus.on(DEVICE_REPORT_CHANNEL, (report) => heard.push(report));
  await loadPresetFromList(Seeded.panelTalk);
  await expectTruePage();
  stopHearing();
  await loadPresetFromList(Seeded.film);
  await expectTruePage();

  for (const report of heard.toReversed()) deviceReportBus.emit(DEVICE_REPORT_CHANNEL, report);
  await expectTruePage();
});

test('the load of another console is followed, also when its last reports are lost', async () => {
  const { service, expectTruePage } = await startLivePresets();
  const body = [A, B].map((sn) => ({ sn, data: { presetId: Seeded.film, targetRegion: PVW } }));
  const command = { name: APPLY, body, query: new URLSearchParams(), headers: { source: 'other' } };
  service.carryOut(command, ({ tag }) => tag !== Tag.presetApplyTag);

  await expect.poll(() => readShown(PVW)).toEqual(FILM);
  await expectTruePage();
});

test('a device that went away frozen keeps no preset off the air once the others are released', async () => {
  const { service, readSent } = await startLivePresets();
  aimAtAir();
  selectScreensForEdit([MAIN]);
  await pressFreeze();
  await expect.poll(() => readDeviceScreenList(B).some(({ freeze }) => freeze)).toBe(true);
  service.cause(B, 'condition', { online: 0 });
  await expect.poll(() => readDeviceBaseInfo(B)?.online).toBe(0);
  await pressFreeze();
  await loadPresetFromList(Seeded.film);
  expect(readSent(APPLY)).toHaveLength(1);
});

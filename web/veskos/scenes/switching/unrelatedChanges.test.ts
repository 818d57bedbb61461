import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { reportLayerResources } from '../../../../simulator/model/layers/layerReports';
import { Seeded } from '../../../../tests/support/livePresets';
import { PREPARED, readLookOnAir } from '../../../../tests/support/looks';
import { A, B, LEFT_WING, MAIN } from '../../../../tests/support/showBench';
import { startVirtualPage } from '../../../../tests/support/virtual/virtualPage';
import { pass, runOut } from '../../../../tests/support/virtual/virtualTime';
import { deviceManager } from '../../device/core/DeviceManager';
import { getChosenSource } from '../../device/sources/layerSource';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { EditTargetKind, LayerResourceDisplayState, LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { SourceBackupSwitchMode } from '../../foundation/enums/interface';
import { LayerTemplateType } from '../../foundation/enums/layer';
import { SwitchEffectType } from '../../foundation/enums/presets';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { SourceReference } from '../../foundation/types/layer';
import type { SourceBackupRecord } from '../../foundation/types/sourceBackup';
import { createLayers } from '../../layers/actions/createLayers';
import { deleteLayers } from '../../layers/actions/deleteLayers';
import { commitLayerWindows, sendLayerWindowChange } from '../../layers/actions/layerWindows';
import { replaceLayerSource } from '../../layers/actions/replaceLayerSource';
import { opacitySection } from '../../layers/attributes/effectSections';
import { undoLayerEdit } from '../../layers/history/layerHistory';
import { useEditorStore } from '../../layers/layerEditorStore';
import { chooseScreens } from '../../screens/model/chooseScreens';
import { loadPresetFromList } from '../load/loadPresetFromList';
import { createPresetForm } from '../save/presetForm';
import { savePreset } from '../save/savePreset';
import { moveTBar } from './moveTBar';
import { cutScreens, takeWithProjectEffect } from './switchScreens';

vi.mock('../../foundation/logging/logger');

let page: Awaited<ReturnType<typeof startVirtualPage>>;

const WINDOW = { x: 0, y: 0, width: 640, height: 360 };
const input = LayerSourceType.input as const;

beforeEach(async () => {
  page = await startVirtualPage();
  onTestFinished(page.stop);
  const layerIdObj = { type: LayerTypeBit.normal, sceneType: RegionFlag.PVW, attachScreenId: 2 };
  const source = { general: { sourceId: 1, sourceType: input } };
  expect(await runOut(createLayers(A, [{ layerIdObj, source, window: WINDOW }]))).toBeTruthy();
  await pass(1000);
});

const findLayerOf = (isMeant: (layer: ReturnType<typeof useEditorStore.getState>['layerList'][number]) => boolean) =>
  useEditorStore.getState().layerList.find(isMeant) ?? expect.unreachable();
const findShown = (name: string) => findLayerOf(({ general }) => general.name === name);
const findOnWing = () =>
  findLayerOf(
    ({ layerIdObj: { screenGuid, sceneType, type } }) =>
      screenGuid === LEFT_WING && sceneType === RegionFlag.PVW && type === LayerTypeBit.normal,
  );

const toKey = ({ sn, layerId }: ReturnType<typeof findShown>) => ({ sn, id: layerId });

const moveTo = (x: number, { sn, layerId, window } = findOnWing()) => [{ sn, layerId, window: { ...window, x } }];

const refuse = (endpoint: 'PUT layers/window' | 'PUT layers/opacity') =>
  page.service.faults.add({ kind: 'refusal', code: 77, endpoint, times: 1 });

/** Drags a layer to and fro, of which the device takes each place late. */
async function drag(): Promise<void> {
  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 200 });
  for (let x = 0; x < 100; x++) {
    sendLayerWindowChange({ phase: 'move', data: moveTo(x) });
    await pass(20);
  }
  sendLayerWindowChange({ phase: 'stop', data: moveTo(300) });
}

const loseSignal = () =>
  page.service.cause(A, 'signal', { interfaceId: findShown('Keynote').source.general.sourceId, signal: 'none' });

const CHANGES: [string, () => unknown][] = [
  ['a hand drags a layer of another screen', drag],
  [
    'an edit on another screen is refused',
    () => {
      refuse('PUT layers/window');
      void commitLayerWindows(moveTo(200));
    },
  ],
  [
    'a knob on another screen is refused',
    () => {
      refuse('PUT layers/opacity');
      void opacitySection.setting.set([findOnWing()], () => 40);
    },
  ],
  [
    'an edit on another screen has no answer',
    () => {
      page.service.faults.add({ kind: 'stall', endpoint: 'PUT layers/window', times: 1 });
      void commitLayerWindows(moveTo(200));
    },
  ],
  ['a backup takes over from the source of a layer', loseSignal],
  [
    'somebody gives a layer another number',
    () => page.other('PUT layers/serial', { sn: A, body: [{ layerId: findShown('Keynote').layerId, serial: 7 }] }),
  ],
  [
    'somebody locks the ratio of a layer',
    () =>
      page.other('PUT layers/aspect-ratio', {
        sn: A,
        body: [{ layerId: findShown('Keynote').layerId, aspectRatio: 1, locked: OnOff.on }],
      }),
  ],
];

const readAir = () => readLookOnAir(page.service);

/** Takes up a click that was made at an earlier moment, as a busy page does. */
function takeUpClick<Result>(clickedAtMs: number, press: () => Result): Result {
  vi.stubGlobal('event', { timeStamp: clickedAtMs, view: null });
  const result = press();
  vi.stubGlobal('event', undefined);
  return result;
}

/** Another console gives the source of a layer a backup, which takes over by itself if nothing else is said. */
async function pairSources(changes: Partial<SourceBackupRecord> = {}): Promise<void> {
  const { sourceId } = getChosenSource<SourceReference>(findShown('Keynote').source);
  const pair = {
    id: 1,
    switchMode: SourceBackupSwitchMode.auto,
    primaryFirst: OnOff.on,
    primarySourceId: sourceId,
    primarySourceType: input,
    backupSourceId: sourceId + 1,
    backupSourceType: input,
    usingSourceId: sourceId,
    usingSourceType: input,
    ...changes,
  } as const;
  const body = { sourceBackup: { enable: OnOff.on, backup: [pair] } };
  page.other('PUT system/ctrl/source-backup', { sn: A, body });
  await pass(1000);
}

test.each(CHANGES)('CUT that a busy page takes up late goes out though %s meanwhile', async (_, change) => {
  await pairSources();
  const clickedAtMs = performance.now();
  await pass(100);
  const changed = Promise.resolve(change());
  await pass(100);
  expect([await runOut(takeUpClick(clickedAtMs, () => cutScreens())), readAir()]).toEqual([true, PREPARED]);
  await runOut(changed);
});

test.each(CHANGES)('CUT that waits for an edit goes out though %s meanwhile', async (_, change) => {
  await pairSources();
  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 500, times: 1 });
  void commitLayerWindows(moveTo(20, findShown('Keynote')));
  await pass(50);
  const cut = cutScreens();
  await pass(50);
  const changed = Promise.resolve(change());
  expect([await runOut(cut), readAir()]).toEqual([true, PREPARED]);
  await runOut(changed);
});

test('CUT that waits for an edit goes out when another console has taken its own change back', async () => {
  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 500, times: 1 });
  void commitLayerWindows(moveTo(20, findShown('Keynote')));
  await pass(50);
  const cut = cutScreens();
  const { layerId, opacity } = findShown('Keynote');
  for (const value of [opacity - 50, opacity]) {
    await pass(50);
    page.other('PUT layers/opacity', { sn: A, body: [{ layerId, opacity: value }] });
  }
  expect([await runOut(cut), readAir()]).toEqual([true, PREPARED]);
});

test.each(CHANGES)('a preset is loaded though %s meanwhile', async (_, change) => {
  await pairSources();
  const changed = Promise.resolve(change());
  await pass(100);
  expect(await runOut(loadPresetFromList(Seeded.captions))).toBe(true);
  await runOut(changed);
});

const loadTo = (loadToState: RegionFlag) => {
  useEditorStore.setState({ loadToState });
  return loadPresetFromList(Seeded.panelTalk);
};

test.each<[string, () => Promise<boolean>]>([
  ['TAKE', takeWithProjectEffect],
  ['a preset for the PGM', () => loadTo(RegionFlag.PGM)],
  ['a preset for the PVW', () => loadTo(RegionFlag.PVW)],
])('%s ends no drag and drops no edit on another screen of its device', async (_, press) => {
  useEditorStore.setState({ switchEffect: { type: SwitchEffectType.FADE, time: 4000 } });
  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/opacity', delayMs: 300 });
  const knobs = [30, 40].map((value) => opacitySection.setting.set([findOnWing()], () => value));
  const dragged = drag();
  await pass(100);
  const pressed = press();
  await runOut(dragged);
  expect([await runOut(pressed), await Promise.all(knobs), page.toasts]).toEqual([true, [true, true], []]);
  await pass(1000);
  const { layerId, window, opacity } = findOnWing();
  const held = page.device(A).layerList.find((layer) => layer.layerId === layerId);
  expect([window.x, opacity, held]).toMatchObject([300, 40, { window, opacity }]);
});

test.each<[string, () => Promise<unknown>]>([
  ['SAVE', () => savePreset({ ...createPresetForm(undefined), name: 'New' }, {})],
  ['CUT', () => cutScreens()],
])('%s that waits for edits loses none to a TAKE of another console on another screen', async (_, press) => {
  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 400, times: 1 });
  const edits = [600, 700].map((x) => commitLayerWindows(moveTo(x, findShown('Keynote'))));
  await pass(50);
  void press();
  await pass(50);
  const switchEffect = { type: SwitchEffectType.FADE, time: 3000 };
  page.other('POST vexhub/screen/take', { body: [{ screenGuid: LEFT_WING, switchEffect }] });
  expect(await runOut(Promise.all(edits))).toEqual([true, true]);
});

const fadeWing = () => {
  const switchEffect = { type: SwitchEffectType.FADE, time: 8000 };
  page.other('POST vexhub/screen/take', { body: [{ screenGuid: LEFT_WING, switchEffect }] });
};
const workOn = (status: DeviceBusinessState) => () => {
  for (const sn of [A, B]) page.service.cause(sn, 'condition', { status });
};

test.each<[string, () => void]>([
  ['another screen fades', fadeWing],
  ['logs are packed', workOn(DeviceBusinessState.isInTheCompressedLog)],
  ['the project is exported', workOn(DeviceBusinessState.theProjectFileIsBeingCreated)],
  ['a still is captured', workOn(DeviceBusinessState.isCaptureImage)],
])('while %s on its devices, a screen is edited, loaded, saved, cut and moved by the T-bar', async (_, begin) => {
  begin();
  await pass(500);
  const startMs = performance.now();
  const done = [
    await runOut(commitLayerWindows(moveTo(200, findShown('Keynote')))),
    await runOut(savePreset({ ...createPresetForm(undefined), name: 'New' }, {})),
    await runOut(loadPresetFromList(Seeded.panelTalk)),
    await runOut(cutScreens()),
  ];
  moveTBar({ from: 0, to: 50 });
  await pass(200);
  const places = [A, B].map((sn) => page.device(sn).screenList.find(({ guid }) => guid === MAIN)?.tbar.percent);
  expect([done, places, page.toasts]).toEqual([[true, undefined, true, true], [50, 50], []]);
  expect(performance.now() - startMs).toBeLessThan(4000);
});

test('while TAKE fades, another screen of its device is edited', async () => {
  useEditorStore.setState({ switchEffect: { type: SwitchEffectType.FADE, time: 4000 } });
  const taken = takeWithProjectEffect();
  await pass(1000);
  const edits = [commitLayerWindows(moveTo(200)), deleteLayers([toKey(findOnWing())])];
  expect([await runOut(Promise.all(edits)), await runOut(taken), page.toasts]).toEqual([[true, true], true, []]);
});

/** The device of "Keynote" has no resources left for it. */
function darkenKeynote(): void {
  page.service.happen((step) => {
    const device = step.getDevice(A);
    const layers = device.layerList.filter(({ general }) => general.name === 'Keynote');
    for (const { general } of layers) general.resource = LayerResourceDisplayState.noResource;
    reportLayerResources(step, device, layers);
  });
}

test('two quick CUTs both count though a layer goes dark through the first', async () => {
  const onAir = readAir();
  const sent: string[] = [];
  page.onSend((name) => {
    if (name.endsWith('screen/cut') && sent.push(name) === 1) setTimeout(darkenKeynote, 15);
  });
  const cuts = [cutScreens(), cutScreens()];
  expect([await runOut(Promise.all(cuts)), readAir(), page.toasts]).toEqual([[true, true], onAir, []]);
});

const showBackup = (usingSourceId: number) =>
  pairSources({ switchMode: SourceBackupSwitchMode.manual, backupSourceId: usingSourceId, usingSourceId });

/** Another console moves the crop that a layer shows, of which no report of that layer tells. */
async function moveCrop(): Promise<void> {
  const crop = { xRatio: 0, yRatio: 0, widthRatio: 90_000, heightRatio: 90_000 };
  page.other('PUT interface/crop-source', { sn: A, body: { cropId: 1001, name: 'Speaker close-up', crop } });
  await pass(1000);
}

const showCrop = async () => {
  const crop = { sourceId: 1001, sourceType: LayerSourceType.crop } as const;
  expect(await runOut(replaceLayerSource(toKey(findShown('Keynote')), crop))).toBe(true);
};

const _BY_HAND: [string, () => Promise<void>, () => Promise<void>][] = [
  ['moves a crop', showCrop, moveCrop],
  ['puts the backup on air', () => pairSources(), () => showBackup(5)],
  ['changes the backup that runs', () => showBackup(5), () => showBackup(6)],
];

const _moveKeynote = () => commitLayerWindows(moveTo(700, findShown('Keynote')));
const _fill = (layer: ReturnType<typeof findShown>) =>
  replaceLayerSource(toKey(layer), { sourceId: 3, sourceType: input });

test.each<[string, () => unknown]>([
  [
    'a drag is cancelled',
    () => {
      for (const phase of ['move', 'cancel'] as const)
        sendLayerWindowChange({ phase, data: moveTo(300, findShown('Keynote')) });
    },
  ],
  ['an undo finds nothing to take back', undoLayerEdit],
])('CUT goes out though %s right before', async (_, act) => {
  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 500, times: 1 });
  void commitLayerWindows(moveTo(20));
  await pass(50);
  void act();
  expect([await runOut(cutScreens()), readAir()]).toEqual([true, PREPARED]);
});

test('CUT takes the look without a layer that was deleted by two presses', async () => {
  page.service.faults.add({ kind: 'delay', endpoint: 'DELETE layers', delayMs: 500, times: 1 });
  const key = toKey(findShown('Keynote'));
  for (let count = 0; count < 2; count++) void deleteLayers([key]);
  expect([await runOut(cutScreens()), readAir()]).toEqual([true, PREPARED.filter((name) => name !== 'Keynote')]);
});

test('CUT waits for no undo on another screen', async () => {
  await runOut(chooseScreens([LEFT_WING]));
  useEditorStore.setState({ viewScreenList: [LEFT_WING] });
  expect(await runOut(commitLayerWindows(moveTo(200)))).toBe(true);
  page.service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 4000, times: 1 });
  const undone = undoLayerEdit();
  await pass(200);
  await runOut(chooseScreens([MAIN]));
  expect([await runOut(cutScreens()), readAir()]).toEqual([true, PREPARED]);
  expect(await runOut(undone)).toBe(true);
  await pass(1000);
  expect(findOnWing().window.x).toBe(0);
});

const LAYOUT_ON_WING = {
  guid: LEFT_WING,
  sceneType: RegionFlag.PVW,
  templateId: 1,
  templateType: LayerTemplateType.DEFAULT,
  moduleType: EditTargetKind.LAYER,
};

const loadOnWing = (targetRegion: RegionFlag.PVW | RegionFlag.PGM) => {
  const { guid: presetId } = page.device(A).presetList.find(({ name }) => name === 'Wing') ?? expect.unreachable();
  page.other('POST vexhub/preset/apply', { body: [{ sn: A, data: { presetId, targetRegion } }] });
};

test.each<[string, () => unknown]>([
  ['a preset into the PVW', () => loadOnWing(RegionFlag.PVW)],
  ['a preset into the PGM', () => loadOnWing(RegionFlag.PGM)],
  ['a layout', () => page.other('PUT layers/template/select', { sn: A, body: LAYOUT_ON_WING })],
])('Undo takes back the last step though another console brings %s to another screen', async (_, change) => {
  const form = { ...createPresetForm(undefined), name: 'Wing', screens: [LEFT_WING] };
  expect(await runOut(savePreset(form, {}))).toBeUndefined();
  const { x } = findShown('Keynote').window;
  expect(await runOut(commitLayerWindows(moveTo(x + 40, findShown('Keynote'))))).toBe(true);
  await pass(500);
  change();
  await pass(3000);
  expect([await runOut(undoLayerEdit()), findShown('Keynote').window.x, page.toasts]).toEqual([true, x, []]);
});

/** Leaves the page as it is before a device has listed its presets for the first time. */
function forgetPresets(sn: string): void {
  const listed = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.dataLoadList) ?? [];
  const others = listed.filter((key) => key !== DeviceStoreKey.presetList);
  deviceManager.updateDeviceStoreByKey(sn, DeviceStoreKey.presetList, []);
  deviceManager.updateDeviceStoreByKey(sn, DeviceStoreKey.dataLoadList, others);
}

test('a preset waits for no device that has none of its screens', async () => {
  forgetPresets('SIM25116A');
  const sent: string[] = [];
  page.onSend((name) => name === 'POST vexhub/preset/apply' && sent.push(name));
  void loadPresetFromList(Seeded.film);
  await pass(10);
  expect(sent).toHaveLength(1);
});

test('CUT stays behind a preset of which a device has yet to list its part, and airs it whole', async () => {
  forgetPresets(B);
  const pressed = Promise.all([loadPresetFromList(Seeded.panelTalk), cutScreens()]);
  await pass(300);
  void deviceManager.reloadSections(B, [DeviceStoreKey.presetList]);
  expect([await runOut(pressed), page.toasts]).toEqual([[true, true], []]);
  await pass(1000);
  const findLoaded = (sn: string) => page.device(sn).presetList.find(({ serial }) => serial === Seeded.panelTalk);
  expect([A, B].map(findLoaded)).toMatchObject([{ currentRegion: RegionFlag.PGM }, { currentRegion: RegionFlag.PGM }]);
});

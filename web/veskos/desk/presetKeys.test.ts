import { expect, onTestFinished, test } from 'vitest';
import { startCommandWorker } from '../../../tests/support/commandWorker';
import { Seeded, startLivePresets } from '../../../tests/support/livePresets';
import { A, B, MAIN } from '../../../tests/support/showBench';
import { pause } from '../../common/pause';
import { ROUTES } from '../foundation/config/routes';
import { FuncCommandCode, PresetCommandCode } from '../foundation/enums/commands';
import { DeviceBusinessState, DeviceOnlineState } from '../foundation/enums/device';
import { RegionFlag } from '../foundation/enums/deviceData';
import { SceneSettingOption } from '../foundation/enums/editor';
import { DataChangeCommandTag } from '../foundation/enums/messages';
import { DeviceReportTag } from '../foundation/enums/reportTags';
import { ScreenLoadingType } from '../foundation/enums/screen';
import { currentRouteAtom } from '../foundation/stores/currentRoute';
import { readDeviceBaseInfo } from '../foundation/stores/readDeviceSections';
import { useEditorStore } from '../layers/layerEditorStore';
import { readPresetList } from '../scenes/list/changePresets';
import { findPreset, findShare, presetsAtom } from '../scenes/list/presets';
import { closePresetDialog, presetDialogAtom } from '../scenes/panel/presetDialog';
import { createPresetForm } from '../scenes/save/presetForm';
import { savePreset } from '../scenes/save/savePreset';
import { PageMessageKind, ResultAction, WorkerMessageType } from '../worker/protocol';
import { deleteQuestionAtom } from '../workspace/switching/askToDelete';

/** Says yes to what the page asks before a key deletes everything. */
async function agree(): Promise<void> {
  await expect.poll(() => deleteQuestionAtom.get()).toBeDefined();
  deleteQuestionAtom.get()?.remove();
}

const DELETE = 'POST vexhub/preset/delete';
const CLEAR = 'POST vexhub/video-station/position/clearBinding';

async function startPresetKeys() {
  const live = await startLivePresets();
  const { desk, service } = live;
  desk.connect();
  await expect.poll(() => desk.readLitKeys('presets')).toHaveProperty('Opening');
  return {
    ...live,
    onKeys: () => desk.read().keys.presets.flatMap(({ label }) => label ?? []),
    onPage: () => presetsAtom.get().map(({ name }) => name),
    onDevices: () => [A, B].map((sn) => service.state.devices[sn]?.presetList.map(({ name }) => name) ?? []),
    pressDelete(label: string) {
      desk.press('functions', 'DEL');
      desk.press('presets', label);
    },
  };
}

test('a delete key takes its preset off both devices, the page and the desk, and all go after DEL was held', async () => {
  const { desk, onKeys, onPage, onDevices, pressDelete, toasts, readSent } = await startPresetKeys();
  pressDelete('Film');
  pressDelete('Film');
  await expect.poll(onKeys).not.toContain('Film');
  await expect.poll(onPage).not.toContain('Film');
  expect([onDevices().flat().includes('Film'), onKeys().length, readSent(DELETE).length]).toEqual([false, 5, 1]);

  desk.hold('functions', 'DEL');
  desk.press('presets', 'Opening');
  await agree();
  await expect.poll(onKeys).toEqual([]);
  await expect.poll(onPage).toEqual([]);
  expect([onDevices(), toasts]).toEqual([[[], []], []]);
});

test('a preset that another console has saved, and the desk does not show yet, stays when all go after DEL was held', async () => {
  const { desk, service, other, onPage, onDevices } = await startPresetKeys();
  service.faults.add({ kind: 'delay', endpoint: 'PUT vexhub/video-station/data-change', delayMs: 1500, times: 3 });
  desk.hold('functions', 'DEL');
  const kind = { type: 1, loadType: 1, sourceRegion: RegionFlag.PVW } as const;
  const data = { ...kind, serial: 77, name: 'Encore', screens: [{ guid: MAIN, layers: [] }] };
  other('POST vexhub/preset/create', { body: [A, B].map((sn) => ({ sn, data })) });
  await expect.poll(onPage).toContain('Encore');
  desk.press('presets', 'Opening');
  await agree();
  await expect.poll(onPage).not.toContain('Opening');
  expect([onPage(), onDevices()]).toEqual([['Encore'], [['Encore'], ['Encore']]]);
});

test('a key does nothing to another preset that has got the serial of the one it shows', async () => {
  const { desk, service, other, onKeys, onPage, pressDelete, readSent, toasts } = await startPresetKeys();
  service.faults.add({ kind: 'delay', endpoint: 'PUT vexhub/video-station/data-change', delayMs: 1500, times: 3 });
  const kind = { type: 1, loadType: 1, sourceRegion: RegionFlag.PVW } as const;
  const data = { ...kind, serial: Seeded.film, name: 'Outro', screens: [{ guid: MAIN, layers: [] }] };
  other('POST vexhub/preset/create', { body: [A, B].map((sn) => ({ sn, data })) });
  await expect.poll(onPage).toContain('Outro');
  await pause(300);
  expect(onKeys()).toContain('Film');
  desk.press('presets', 'Film');
  pressDelete('Film');
  const told = (action: string) => `${action} (Film): This preset has been deleted or replaced.`;
  await expect.poll(() => toasts).toEqual([told('Switch Preset'), told('Delete preset')]);
  expect([readSent('POST vexhub/preset/apply'), readSent(DELETE)]).toEqual([[], []]);
});

test('a key does nothing to what another console has just saved over its preset under the same name', async () => {
  const { desk, other, pressDelete, readSent, toasts } = await startPresetKeys();
  const readGuids = () => [A, B].map((sn) => findShare(sn, Seeded.film)?.guid);
  const before = readGuids();
  const kind = { type: 1, loadType: 1, sourceRegion: RegionFlag.PVW } as const;
  const data = { ...kind, serial: Seeded.film, name: 'Film', screens: [{ guid: MAIN, layers: [] }] };
  other('POST vexhub/preset/create', { body: [A, B].map((sn) => ({ sn, data })) });
  await expect.poll(() => readGuids().every((guid, at) => guid && guid !== before[at]), { interval: 5 }).toBe(true);
  desk.press('presets', 'Film');
  pressDelete('Film');
  await expect.poll(() => toasts).toEqual(Array(2).fill(expect.stringContaining('has been deleted or replaced')));
  expect([readSent('POST vexhub/preset/apply'), readSent(DELETE)]).toEqual([[], []]);
});

test('a key loads or deletes what this page has saved over its preset, though the desk has not heard of that yet', async () => {
  const { desk, service, readSent, toasts, pressDelete, onPage } = await startPresetKeys();
  service.faults.add({ kind: 'delay', endpoint: 'PUT vexhub/video-station/data-change', delayMs: 1500, times: 3 });
  expect(await savePreset(createPresetForm(findPreset(Seeded.film)), { serial: Seeded.film })).toBeUndefined();
  desk.press('presets', 'Film');
  pressDelete('Film');
  await expect.poll(() => readSent('POST vexhub/preset/apply')).toHaveLength(1);
  await expect.poll(onPage).not.toContain('Film');
  expect(toasts).toEqual([]);
});

test('a key loads its preset also while the desk still shows the old name', async () => {
  const { desk, service, other, onKeys, onPage, readSent, toasts } = await startPresetKeys();
  service.faults.add({ kind: 'delay', endpoint: 'PUT vexhub/video-station/data-change', delayMs: 1500, times: 3 });
  const body = [A, B].map((sn) => ({ sn, data: [{ guid: findShare(sn, Seeded.film)?.guid ?? '', name: 'Movie' }] }));
  other('POST vexhub/preset/update-name', { body });
  await expect.poll(onPage).toContain('Movie');
  await pause(300);
  expect(onKeys()).toContain('Film');
  desk.press('presets', 'Film');
  await expect.poll(() => readSent('POST vexhub/preset/apply')).toHaveLength(1);
  expect(toasts).toEqual([]);
});

test('a key loads nothing when the page hears of the new preset before the press', async () => {
  const { postToPage, readSent, toasts } = await startPresetKeys();
  const shown = { serial: Seeded.film, name: 'Film', guids: ['of another preset'] };
  const extra = { ...shown, isMeantToLoad: false, pressedAtMs: Date.now() };
  postToPage({ type: PageMessageKind.preset, payload: { tag: PresetCommandCode.playPreset, data: { extra } } });
  await expect.poll(() => toasts).toEqual([expect.stringContaining('has been deleted or replaced')]);
  expect(readSent('POST vexhub/preset/apply')).toEqual([]);
});

test('a device that names a deleted preset by a number of its own takes no other preset off its key', async () => {
  const { simulator, service, onKeys, readSent, toWorker } = await startPresetKeys();
  // The number of "Film" is the serial of "Keynote".
  service.happen(({ state }) => {
    for (const preset of state.devices[A]?.presetList ?? []) preset.presetId = 7 - preset.serial;
  });
  await readPresetList(A);
  await expect.poll(() => findShare(A, Seeded.film)?.presetId).toBe(Seeded.keynote);
  // The worker gets the numbers a moment after the page, and the deletion must not overtake them.
  await expect.poll(() => JSON.stringify(toWorker)).toMatch(/"name":"Film","presetId":2/);

  service.happen(({ state }) => {
    for (const device of Object.values(state.devices)) {
      device.presetList = device.presetList.filter(({ serial }) => serial !== Seeded.film);
    }
  });
  const report = (tag: DeviceReportTag, body: unknown) =>
    simulator.sockets.broadcast({ tag, header: { sn: A, seq: 0, source: '' }, body });
  report(DeviceReportTag.sceneDeleteTag, [{ presetId: Seeded.keynote }]);
  await expect.poll(onKeys).not.toContain('Film');
  // The page may read the device again at any time, and must find the new name there too.
  service.happen(({ state }) => {
    const keynote = state.devices[A]?.presetList.find(({ serial }) => serial === Seeded.keynote);
    if (keynote) keynote.name = 'Speech';
  });
  report(DeviceReportTag.sceneRenameTag, [{ guid: `${A}-p2`, name: 'Speech' }]);
  await expect.poll(onKeys).toContain('Speech');
  expect(readSent(CLEAR)).not.toMatchObject([{ businessObjects: [{ id: String(Seeded.keynote) }] }]);
});

test('a preset that was not deleted stays, and the operator is told which', async () => {
  const { service, onKeys, onPage, pressDelete, toasts } = await startPresetKeys();
  service.faults.add({ kind: 'refusal', code: 4711, endpoint: DELETE, times: 1 });
  pressDelete('Film');
  await expect.poll(() => toasts).toEqual([expect.stringMatching(/^Delete preset \(Film\): .*4711/)]);
  expect([onKeys().includes('Film'), onPage().includes('Film')]).toEqual([true, true]);
});

test('of presets that are deleted together, the operator is told of those that stay', async () => {
  const { desk, service, onKeys, onPage, toasts } = await startPresetKeys();
  await savePreset({ ...createPresetForm(undefined), name: 'Wing', screens: [`${B}-2`] }, {});
  await expect.poll(onKeys).toContain('Wing');
  await pause(300);
  service.cause(B, 'condition', { online: DeviceOnlineState.offline });
  await expect.poll(() => readDeviceBaseInfo(B)?.online).toBe(DeviceOnlineState.offline);
  desk.hold('functions', 'DEL');
  desk.press('presets', 'Opening');
  await agree();
  await expect
    .poll(() => toasts)
    .toEqual([expect.stringMatching('did not follow'), expect.stringMatching(/^Delete preset \(Wing\): /)]);
  expect(onPage()).toEqual(['Wing']);
});

test('a key that names a preset which is gone, or whose screens are held, loads nothing', async () => {
  const { desk, service, toasts, readSent } = await startPresetKeys();
  const setBlocks = (loadingType: ScreenLoadingType) =>
    useEditorStore.setState({ screenBlockList: loadingType ? [{ guid: MAIN, loadingType, exchanging: [] }] : [] });
  service.cause(A, 'deskCommand', { command: PresetCommandCode.playPreset, index: 1, payload: { id: 77 } });
  setBlocks(ScreenLoadingType.tbar);
  await Promise.resolve();
  desk.press('presets', 'Film');
  await expect
    .poll(() => toasts)
    .toEqual([
      'Switch Preset: This preset has been deleted or replaced.',
      expect.stringMatching(/^Switch Preset \(Film\): Sending PVW/),
    ]);
  expect(readSent('POST vexhub/preset/apply')).toEqual([]);
});

test('a preset key that follows SAVE before the desk shows it names the target, and one that means to load later still loads', async () => {
  const { desk, service, readSent, toWorker } = await startPresetKeys();
  currentRouteAtom.set(ROUTES.editor);
  onTestFinished(closePresetDialog);
  await expect.poll(() => JSON.stringify(toWorker)).toContain(ROUTES.editor);
  const endpoint = 'PUT vexhub/video-station/data-change';
  service.faults.add({ kind: 'delay', endpoint, delayMs: 1700, times: 1 });
  desk.press('functions', 'SAVE');
  // The service is slow to tell the desk that its keys are in save mode.
  await new Promise((resolve) => setTimeout(resolve, 1200));
  desk.press('presets', 'Film');
  await expect.poll(() => presetDialogAtom.get()).toMatchObject({ kind: 'save', serial: Seeded.film });
  await expect.poll(() => desk.readLitKeys('functions')).toHaveProperty('SAVE');
  expect(readSent('POST vexhub/preset/apply')).toEqual([]);

  // Such a command comes from a key of a custom layout, which always loads.
  await new Promise((resolve) => setTimeout(resolve, 1000));
  const payload = { id: Seeded.keynote };
  service.cause(A, 'deskCommand', { command: PresetCommandCode.playPreset, index: 1, payload });
  await expect.poll(() => readSent('POST vexhub/preset/apply')).toHaveLength(1);
  expect(presetDialogAtom.get()).toMatchObject({ kind: 'save', serial: Seeded.film });
});

test('a preset key that the desk sends as a target, after the save has ended, loads nothing and says so', async () => {
  const { desk, readSent, toWorker, toasts } = await startPresetKeys();
  currentRouteAtom.set(ROUTES.editor);
  await expect.poll(() => JSON.stringify(toWorker)).toContain(ROUTES.editor);
  desk.press('functions', 'SAVE');
  await expect.poll(() => desk.readLitKeys('functions')).toHaveProperty('SAVE');
  closePresetDialog();
  desk.press('presets', 'Film');
  await expect.poll(() => toasts).toEqual([expect.stringContaining('Press it again')]);
  expect(readSent('POST vexhub/preset/apply')).toEqual([]);
});

test('a preset key that follows a second SAVE names the target, though the end of the first is not answered yet', async () => {
  const { desk, service, readSent, toWorker } = await startPresetKeys();
  currentRouteAtom.set(ROUTES.editor);
  onTestFinished(closePresetDialog);
  await expect.poll(() => JSON.stringify(toWorker)).toContain(ROUTES.editor);
  desk.press('functions', 'SAVE');
  await expect.poll(() => desk.readLitKeys('functions')).toHaveProperty('SAVE');
  await new Promise((resolve) => setTimeout(resolve, 500));
  const endpoint = 'PUT vexhub/video-station/data-change';
  const count = readSent(endpoint).length;
  service.faults.add({ kind: 'delay', endpoint, delayMs: 1500, times: 2 });
  desk.press('functions', 'SAVE');
  await expect.poll(() => readSent(endpoint).length).toBeGreaterThan(count);
  desk.press('functions', 'SAVE');
  await expect.poll(() => presetDialogAtom.get()).toEqual({ kind: 'save' });
  // The desk has left its save mode, and sends the key as one that loads.
  const payload = { id: Seeded.film };
  service.cause(A, 'deskCommand', { command: PresetCommandCode.playPreset, index: 1, payload });
  await expect.poll(() => presetDialogAtom.get()).toMatchObject({ kind: 'save', serial: Seeded.film });
  expect(readSent('POST vexhub/preset/apply')).toEqual([]);
});

test('a preset key after a SAVE that cannot begin on this page loads nothing, and the next one loads', async () => {
  const { desk, toasts, readSent } = await startPresetKeys();
  currentRouteAtom.set(ROUTES.screen);
  desk.press('functions', 'SAVE');
  desk.press('presets', 'Film');
  await expect
    .poll(() => toasts)
    .toEqual([expect.stringMatching(/^Save preset: /), expect.stringMatching(/^Save preset \(Film\): /)]);
  expect(readSent('POST vexhub/preset/apply')).toEqual([]);
  desk.press('presets', 'Film');
  await expect.poll(() => readSent('POST vexhub/preset/apply')).toHaveLength(1);
});

test('a SAVE of a small console that cannot begin on this page leaves the preset keys of the large desk alone', async () => {
  const { desk, toasts, postToPage, readSent, toWorker } = await startPresetKeys();
  currentRouteAtom.set(ROUTES.screen);
  const data = { extra: { isMeantToBegin: false }, isMiniAndInProject: { isOrlanMini: true } };
  postToPage({ type: PageMessageKind.func, payload: { tag: FuncCommandCode.presetSave, data } });
  desk.press('presets', 'Film');
  await expect.poll(() => readSent('POST vexhub/preset/apply')).toHaveLength(1);
  expect(toasts).toEqual([expect.stringMatching(/^Save preset: /)]);
  // The small console is told again what is lit.
  const payload = expect.objectContaining({ command: DataChangeCommandTag.rePutDataChangeTag });
  expect(toWorker).toContainEqual(expect.objectContaining({ type: WorkerMessageType.DATA_CHANGE_MSG, payload }));
});

test('a key loads its preset after the one that is just being loaded', async () => {
  const { desk, readSent, toasts } = await startPresetKeys();
  desk.press('presets', 'Opening');
  await expect.poll(() => readDeviceBaseInfo(A)?.status).not.toBe(DeviceBusinessState.businessFree);
  desk.press('presets', 'Film');
  await expect.poll(() => readSent('POST vexhub/preset/apply')).toHaveLength(2);
  expect(toasts).toEqual([]);
});

test('a preset that the devices refuse to load, or do not answer for, is named', async () => {
  const { desk, service, toasts } = await startPresetKeys();
  const endpoint = 'POST vexhub/preset/apply';
  service.faults.add({ kind: 'refusal', code: 4711, endpoint, times: 1 });
  desk.press('presets', 'Film');
  await expect.poll(() => toasts).toEqual([expect.stringMatching(/^Switch Preset \(Film\): .*4711/)]);
  service.cause(B, 'condition', { online: DeviceOnlineState.offline });
  await expect.poll(() => readDeviceBaseInfo(B)?.online).toBe(DeviceOnlineState.offline);
  desk.press('presets', 'Film');
  await expect.poll(() => toasts.at(-1)).toMatch(/^Switch Preset \(Film\): .*offline/);
});

test('a preset that a small console plays itself only brings its screens into view', async () => {
  const { postToPage, readSent } = await startPresetKeys();
  const tag = PresetCommandCode.playPreset;
  const data = { action: ResultAction.selectedScreenSync, extra: { screenGuids: [`${A}-2`] } };
  const readChoice = () => useEditorStore.getState().screenEditSelectEdit.selectScreenslist;
  useEditorStore.setState({ sceneSettingCheckbox: [] });
  postToPage({ type: PageMessageKind.preset, payload: { tag, data } });
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(readChoice()).toEqual([MAIN]);
  useEditorStore.setState({ sceneSettingCheckbox: [SceneSettingOption.screenView] });
  postToPage({ type: PageMessageKind.preset, payload: { tag, data } });
  await expect.poll(readChoice).toEqual([`${A}-2`]);
  expect(readSent('POST vexhub/preset/apply')).toEqual([]);
});

test('of save keys that bounce the last counts', async () => {
  const { press, posted } = startCommandWorker();
  for (const index of [1, 2, 3]) press(PresetCommandCode.savePreset, { index });
  const readSaved = () => posted.flatMap((one) => (one.type === PageMessageKind.preset ? one.payload.data.extra : []));
  await expect.poll(readSaved).toEqual([{ keyId: 3, presetId: 0 }]);
});

import { expect, test, vi } from 'vitest';
import {
  readMarks,
  Seeded,
  startLivePresets,
  untilDetailsRead,
  untilUnderWay,
} from '../../../../tests/support/livePresets';
import { emitReport } from '../../../../tests/support/liveReports';
import { readShown } from '../../../../tests/support/liveSwitching';
import { OPENING, PREPARED } from '../../../../tests/support/looks';
import { A, B, LEFT_WING, MAIN } from '../../../../tests/support/showBench';
import { pause } from '../../../common/pause';
import type { Body } from '../../api/contract/index';
import { deviceManager } from '../../device/core/DeviceManager';
import { markOrphan } from '../../device/presets/orphanShares';
import { isInputParam, listPresetParams } from '../../device/presets/paramTree';
import type { AggregatedPreset } from '../../device/presets/presetList';
import { noteMissedReports } from '../../device/reread/missedReports';
import { getChosenSource } from '../../device/sources/layerSource';
import { DeviceBusinessState, DeviceOnlineState } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { PresetLoadType, SwitchEffectType } from '../../foundation/enums/presets';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDeviceLayerList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { KeyPositionBinding } from '../../foundation/types/deskConfig';
import type { LayerRecord, SourceReference } from '../../foundation/types/layer';
import { commitLayerWindows } from '../../layers/actions/layerWindows';
import { useEditorStore } from '../../layers/layerEditorStore';
import { deleteScenes, renameScene } from '../list/changePresets';
import { isOwnSave } from '../list/notePreset';
import { findPreset, findShare, presetsAtom } from '../list/presets';
import { loadPresetFromList } from '../load/loadPresetFromList';
import type { LayerChoice } from './presetCreateParams';
import { createPresetForm, findContentFlaw, listLayerChoices, listOmitted } from './presetForm';
import { savePreset } from './savePreset';

const { PGM, PVW } = RegionFlag;
const CREATE = 'POST vexhub/preset/create';
const BIND = 'POST vexhub/video-station/position/singleBinding';
const NEW = 7;

const get = (serial: number) => findPreset(serial) as AggregatedPreset;
const readNames = () => presetsAtom.get().map(({ name }) => name);

test('a new preset holds the last edit, lies on both devices, and loads again', async () => {
  const { service, expectTruePage } = await startLivePresets();
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 300, times: 1 });
  const window = { x: 10, y: 10, width: 640, height: 360 };
  void commitLayerWindows([{ sn: A, layerId: 98304, window }]);

  expect(await savePreset(createPresetForm(undefined), {})).toBeUndefined();
  await untilDetailsRead();
  expect(get(NEW)).toMatchObject({ name: 'Preset 1', sceneInfoList: [{ sn: A }, { sn: B }] });
  expect(get(NEW).sceneInfoList[0]?.detail?.layers).toContainEqual(expect.objectContaining({ window }));

  await loadPresetFromList(Seeded.film);
  await loadPresetFromList(NEW);
  await expectTruePage();
  expect(readShown(PVW)).toEqual(PREPARED);
});

test('a new preset that the service has kept without its key is put there afterwards', async () => {
  const { service, other, answer, readSent, loseAnswer, toasts } = await startLivePresets();
  const habitId = service.state.desk.habits[0]?.id ?? 0;
  const projectId = readDeviceBaseInfo(A)?.projectInfo?.identify ?? '';
  const save = (keyPosition: number) =>
    savePreset(createPresetForm(undefined), { key: { keyPosition, habitId, projectId } });
  const isOf = (serial: number) => (binding: KeyPositionBinding) =>
    binding.businessType === CommandCategory.preset && binding.businessId === String(serial);
  const readKeys = (serial: number) => service.state.desk.keyPositions.find(isOf(serial))?.positions;

  let keyless = NEW;
  const carryOut = service.carryOut.bind(service);
  const spy = vi.spyOn(service, 'carryOut').mockImplementation((command, isLost) => {
    const reply = carryOut(command, isLost);
    if (command.name === CREATE) {
      service.happen(({ state }) => {
        for (const binding of state.desk.keyPositions.filter(isOf(keyless))) binding.positions = [];
      });
    }
    return reply;
  });
  expect(await save(40)).toBeUndefined();
  await expect.poll(() => readKeys(NEW)).toEqual([40]);
  expect(readSent(BIND)).toMatchObject([{ keyPosition: 40, businessObjects: [{ id: String(NEW) }] }]);

  expect(toasts).toEqual([]);

  keyless = NEW + 1;
  service.faults.add({ kind: 'refusal', endpoint: BIND, code: 8210, times: 1 });
  expect(await save(41)).toBeUndefined();
  await expect.poll(() => toasts).toEqual([expect.stringContaining('Bind to button: Request refused')]);

  // Before the request could be sent again, another console has laid a preset on the same key.
  keyless = NEW + 2;
  loseAnswer(BIND, () => {
    const body = readSent(BIND).at(-1) as Body<typeof BIND>;
    const film = body.businessObjects.map((object) => ({ ...object, id: String(Seeded.film) }));
    other(BIND, { body: { ...body, businessObjects: film } });
  });
  expect(await save(42)).toBeUndefined();
  await expect.poll(() => readKeys(Seeded.film)).toContain(42);

  spy.mockRestore();
  expect(await save(43)).toBeUndefined();
  await expect.poll(() => readKeys(NEW + 3)).toEqual([43]);
  expect(readSent(BIND)).toHaveLength(3);
  expect(readKeys(Seeded.film)).toContain(42);

  // That the keys cannot be read says nothing of what lies there.
  toasts.splice(0);
  const endpoint = 'GET vexhub/video-station/habit/positions';
  service.faults.add({ kind: 'refusal', endpoint, code: 8210 });
  answer.mockClear();
  expect(await save(44)).toBeUndefined();
  await expect.poll(() => answer.mock.calls.some(([{ name }]) => name === endpoint)).toBe(true);
  await pause(100);
  expect([readKeys(NEW + 4), toasts]).toEqual([[44], []]);
});

test('a relative preset of the programme holds the chosen layers only, and needs at least one', async () => {
  const { readSent } = await startLivePresets();
  const form = { ...createPresetForm(undefined), sourceRegion: PGM, loadType: PresetLoadType.relative } as const;
  const choices = listLayerChoices(form);
  expect(findContentFlaw({ ...form, omittedLayers: choices })).toBe('preset-save-noData');

  const omittedLayers = choices.filter(({ label }) => !label.endsWith(' Speaker'));
  const omittedParams = listPresetParams(readDeviceXml(A)).flatMap(({ value }) => (isInputParam(value) ? [] : value));
  await savePreset({ ...form, omittedLayers, omittedParams, effectValue: ['effect'] }, {});
  await untilDetailsRead();
  const saved = get(NEW).sceneInfoList.flatMap(({ detail }) => detail?.layers ?? []);
  expect(saved.map(({ general }) => general.name)).toEqual(['Speaker', 'Speaker']);
  const data = {
    params: ['1-1-3-1', '1-1-3-2', '1-1-3'],
    interfaces: [saved[0]?.source.general.sourceId],
    switchEffect: { type: 1, time: 0 },
  };
  expect(readSent(CREATE)).toMatchObject([[{ data }, {}]]);
});

type Live = Awaited<ReturnType<typeof startLivePresets>>;

const listSpeakers = (layers: readonly LayerRecord[]) =>
  layers.filter(({ general, layerIdObj }) => general.name === 'Speaker' && layerIdObj.sceneType === PGM);

function rename({ other }: Live): void {
  for (const sn of [A, B]) {
    const body = listSpeakers(readDeviceLayerList(sn)).map(({ layerId }) => ({ layerId, general: { name: 'Host' } }));
    other('PUT layers/general', { sn, body });
  }
}

/** Changes the speakers on their devices, which only a reading tells. */
const changeUnreported =
  (change: (layer: LayerRecord) => void, isMissed = false) =>
  async ({ service }: Live) => {
    service.happen(({ getDevice }) => {
      for (const layer of [A, B].flatMap((sn) => listSpeakers(getDevice(sn).layerList))) change(layer);
    });
    if (isMissed) for (const sn of [A, B]) noteMissedReports(sn, [DeviceStoreKey.layerList]);
    await Promise.all([A, B].map((sn) => deviceManager.reloadSections(sn, [DeviceStoreKey.layerList])));
  };

function replace({ window, source }: LayerRecord): void {
  window.x += 100;
  getChosenSource<SourceReference>(source).sourceId += 1;
}

function giveName({ general }: LayerRecord): void {
  general.name = 'Host';
}

test.each([
  ['given it a new name', 'Host', rename],
  ['moved it and given it another source, which only a reading tells', 'Speaker', changeUnreported(replace)],
  ['given it a new name, which only a reading tells', 'Host', changeUnreported(giveName)],
  ['given it a new name while reports were missed', 'Host', changeUnreported(giveName, true)],
])('a layer that was left out stays out, though another console has %s', async (_, name, change) => {
  const live = await startLivePresets();
  const form = { ...createPresetForm(undefined), sourceRegion: PGM, loadType: PresetLoadType.relative } as const;
  const omittedLayers = listLayerChoices(form).filter(({ label }) => label.endsWith(' Speaker'));
  await change(live);
  await expect
    .poll(() => listOmitted({ ...form, omittedLayers }).map(({ label }) => label))
    .toEqual(omittedLayers.map(({ label }) => label.replace('Speaker', name)));
  await savePreset({ ...form, omittedLayers }, {});
  await untilDetailsRead();
  const saved = get(NEW).sceneInfoList.flatMap(({ detail }) => detail?.layers ?? []);
  expect(saved.map(({ general }) => general.name)).not.toContain(name);
  expect(saved.length).toBeGreaterThan(0);
});

test('a preset that is saved over itself goes on without what it did not hold', async () => {
  await startLivePresets();
  useEditorStore.setState({ switchEffect: { type: SwitchEffectType.FADE, time: 800 } });
  const offered = listPresetParams(readDeviceXml(A)).map(({ value }) => value);
  const form = { ...createPresetForm(undefined), sourceRegion: PVW, loadType: PresetLoadType.relative } as const;
  const kept = {
    omittedLayers: listLayerChoices(form).slice(1),
    omittedParams: offered.filter((value) => !isInputParam(value)),
    effectValue: ['time'] as const,
  };
  expect(kept.omittedLayers.length).toBeGreaterThan(0);
  expect(await savePreset({ ...form, ...kept }, {})).toBeUndefined();
  await untilDetailsRead();
  expect(createPresetForm(get(NEW))).toEqual({ ...form, ...kept });
});

function renumber({ other }: Live): void {
  for (const sn of [A, B]) {
    const body = listSpeakers(readDeviceLayerList(sn)).map(({ layerId }) => ({ layerId, serial: 40 }));
    other('PUT layers/serial', { sn, body });
  }
}

/** Gives the speakers the number of another layer, which gets theirs. */
function exchangeNumbers({ other }: Live): void {
  for (const sn of [A, B]) {
    const layers = readDeviceLayerList(sn);
    const [speaker = expect.unreachable()] = listSpeakers(layers);
    const isBackdrop = ({ serial, layerIdObj: id }: LayerRecord) =>
      serial === 1 && id.screenGuid === MAIN && id.sceneType === PGM;
    const backdrop = layers.find(isBackdrop) ?? expect.unreachable();
    const body = [
      { layerId: speaker.layerId, serial: backdrop.serial },
      { layerId: backdrop.layerId, serial: speaker.serial },
    ];
    other('PUT layers/serial', { sn, body });
  }
}

test.each([
  ['name', rename],
  ['number', renumber],
  ['number, and another layer its own,', exchangeNumbers],
])('a preset that is saved over itself keeps the layer that has got another %s since', async (_, change) => {
  const live = await startLivePresets();
  useEditorStore.setState({ activatedScreen: { guid: MAIN, sceneType: PGM } });
  const form = { ...createPresetForm(undefined), loadType: PresetLoadType.relative };
  const before = listLayerChoices(form);
  const omittedLayers = before.filter(({ label }) => !label.endsWith(' Speaker'));
  const readNames = (choices: readonly LayerChoice[]) => choices.map(({ label }) => label.replace(/^\d+ /, '')).sort();
  await savePreset({ ...form, omittedLayers }, {});
  await untilDetailsRead();
  change(live);
  await expect.poll(() => listLayerChoices(form)).not.toEqual(before);
  await live.expectTruePage();
  expect(readNames(createPresetForm(get(NEW)).omittedLayers)).toEqual(readNames(omittedLayers));
});

test('a load restores only what its preset holds, and is drawn so before the answer', async () => {
  const { service, expectTruePage } = await startLivePresets();
  const readWindow = () => readDeviceLayerList(A).find(({ layerId }) => layerId === 98304)?.window;
  const omittedParams = listPresetParams(readDeviceXml(A)).flatMap(({ value, description }) =>
    description === 'preset-param-layer-size' ? [] : value,
  );
  const form = createPresetForm(undefined);
  expect(findContentFlaw({ ...form, omittedParams: [...omittedParams, '1-1-1-3'] })).toBe('preset-save-noData');
  const saved = readWindow();
  expect(await savePreset({ ...form, omittedParams }, {})).toBeUndefined();
  await untilDetailsRead();

  await commitLayerWindows([{ sn: A, layerId: 98304, window: { x: 10, y: 20, width: 640, height: 360 } }]);
  const restored = { x: 10, y: 20, width: saved?.width, height: saved?.height };
  const answer = service.answer.bind(service);
  service.answer = async (command) => {
    if (command.name === 'POST vexhub/preset/apply') await expect.poll(readWindow).toEqual(restored);
    return answer(command);
  };
  expect(await loadPresetFromList(NEW)).toBe(true);
  await expectTruePage();
  expect(readWindow()).toEqual(restored);
});

test('a preset that is saved while the effect is a cut does not fade when it is loaded into the programme', async () => {
  const { readSent, expectTruePage } = await startLivePresets();
  useEditorStore.setState({ switchEffect: { type: SwitchEffectType.CUT, time: 800 }, loadToState: PGM });
  expect(await savePreset(createPresetForm(undefined), {})).toBeUndefined();
  expect(await loadPresetFromList(NEW)).toBe(true);
  const auxiliary = { switchEffect: { type: SwitchEffectType.CUT } };
  expect(readSent('POST vexhub/preset/apply')).toMatchObject([[{ data: { auxiliary } }, { data: { auxiliary } }]]);
  await expectTruePage();
});

test('overwritten with the screen of one device, a preset loads nothing of its old look on the other', async () => {
  const { expectTruePage, readOnAir, service } = await startLivePresets();
  const old = findShare(A, Seeded.film);
  // The page then knows the new preset by reading it alone.
  service.faults.takeReportDelaysMs = () => [500];
  const form = { ...createPresetForm(get(Seeded.film)), screens: [LEFT_WING] };
  expect(await savePreset(form, { serial: Seeded.film })).toBeUndefined();
  emitReport(A, DeviceReportTag.sceneCreateTag, old);
  expect(findShare(A, Seeded.film)?.guid).not.toBe(old?.guid);

  useEditorStore.setState({ loadToState: PGM });
  expect(await loadPresetFromList(Seeded.film)).toBe(true);
  await expectTruePage();
  expect([readOnAir(), readMarks().Film, readNames().length]).toEqual([OPENING, 'both', 6]);
});

test('a preset whose device does not say of which kind it is can be overwritten', async () => {
  await startLivePresets();
  const film = get(Seeded.film);
  const sceneInfoList = film.sceneInfoList.map((share) => ({ ...share, loadType: 0 as PresetLoadType }));
  const form = createPresetForm({ ...film, sceneInfoList });
  expect(await savePreset(form, { serial: Seeded.film })).toBeUndefined();
  expect(findShare(A, Seeded.film)?.loadType).toBe(PresetLoadType.absolute);
});

test('a new preset does not overwrite one whose report was lost', async () => {
  const { service } = await startLivePresets();
  const data = {
    serial: NEW,
    name: 'Theirs',
    loadType: 1,
    type: 1,
    sourceRegion: PVW,
    screens: [{ guid: MAIN, layers: [] }],
  };
  const command = { name: CREATE, body: [{ sn: A, data }], query: new URLSearchParams(), headers: { source: 'other' } };
  service.carryOut(command, () => true);

  await savePreset({ ...createPresetForm(undefined), screens: [LEFT_WING] }, {});
  expect(readNames().slice(-2)).toEqual(['Theirs', 'Preset 1']);
});

test.each([
  [CREATE, () => savePreset(createPresetForm(undefined), {}), ['Film', 'Name captions', 'Preset 1']],
  ['POST vexhub/preset/update-name', () => renameScene(get(Seeded.film), 'Trailer'), ['Trailer', 'Name captions']],
  ['POST vexhub/preset/delete', () => deleteScenes([get(Seeded.film), get(Seeded.captions)]), []],
])('%s gives its refusal and changes nothing, and works without its reports', async (endpoint, act, lastNames) => {
  const { service, expectTruePage } = await startLivePresets();
  const before = readNames();
  service.faults.add({ kind: 'refusal', endpoint, code: 8210, times: 1 });
  expect(await act()).toMatchObject({ code: 8210 });
  expect(readNames()).toEqual(before);

  service.faults.add({ kind: 'dropReports', endpoint });
  expect(await act()).toBeUndefined();
  expect(readNames().slice(4)).toEqual(lastNames);
  await expectTruePage();
});

test('a preset of a device without a preview goes on air only when the operator aims there', async () => {
  const { readSent, toasts } = await startLivePresets();
  const screens = useEditorStore.getState().screenListModel.flatMap(({ sn, guid }) => (sn === 'SIM25116A' ? guid : []));
  expect(await savePreset({ ...createPresetForm(undefined), screens }, {})).toBeUndefined();
  expect(readSent(CREATE)).toMatchObject([[{ sn: 'SIM25116A', data: { type: 2, loadType: 1, sourceRegion: PGM } }]]);

  expect(await loadPresetFromList(NEW)).toBe(false);
  expect(toasts).toEqual([expect.stringContaining('This device has no PVW')]);
  useEditorStore.setState({ loadToState: PGM });
  expect(await loadPresetFromList(NEW)).toBe(true);
});

test('a preset that another console deletes on one device is gone, and a new one does not get its other half', async () => {
  const { other, expectTruePage } = await startLivePresets();
  const { captions } = Seeded;
  other('POST vexhub/preset/delete', { body: [{ sn: A, data: [findShare(A, captions)?.guid ?? ''] }] });
  await expectTruePage();
  expect([findPreset(captions), findShare(B, captions)?.name]).toEqual([undefined, 'Name captions']);
  expect(await loadPresetFromList(captions)).toBe(false);

  expect(await savePreset({ ...createPresetForm(undefined), screens: [LEFT_WING] }, {})).toBeUndefined();
  await expectTruePage();
  expect(get(captions).name).toBe('Preset 1');
  expect(findShare(B, captions)).toMatchObject({ name: 'Preset 1', screens: [] });
});

test('a preset that was deleted on one device is whole again after a backup has brought it back', async () => {
  const { service } = await startLivePresets();
  const readHolders = () => findPreset(Seeded.captions)?.sceneInfoList.map(({ sn }) => sn);
  const readAnew = () => deviceManager.changeDeviceSection(B, DeviceStoreKey.presetList, (presets) => [...presets]);
  markOrphan(B, findShare(B, Seeded.captions)?.guid ?? '');
  readAnew();
  expect(readHolders()).toEqual([A]);

  service.cause(B, 'condition', { status: DeviceBusinessState.isApplyRestore });
  await expect.poll(() => readDeviceBaseInfo(B)?.status).toBe(DeviceBusinessState.isApplyRestore);
  readAnew();
  expect(readHolders()).toEqual([A, B]);
});

test.each([
  ['a device', DeviceOnlineState.online, 'This preset contains nothing'],
  ['an offline device', DeviceOnlineState.offline, 'The device is offline'],
])('a preset that lacks %s of its screen is loaded on the others, and names it', async (_, online, reason) => {
  const { service, toasts, readSent } = await startLivePresets();
  // The page does not know the share of one device, as after a start when the preset has been deleted there.
  deviceManager.changeDeviceSection(A, DeviceStoreKey.presetList, (old) =>
    old.filter(({ serial }) => serial !== Seeded.film),
  );
  service.cause(A, 'condition', { online });
  await expect.poll(() => readDeviceBaseInfo(A)?.online).toBe(online);
  const told = `${readDeviceBaseInfo(A)?.deviceName}: ${reason}`;
  for (const loadToState of [PVW, PGM]) {
    useEditorStore.setState({ loadToState });
    expect(await loadPresetFromList(Seeded.film)).toBe(true);
  }
  expect(readSent('POST vexhub/preset/apply')).toMatchObject([[{ sn: B }], [{ sn: B }]]);
  expect(toasts).toEqual([expect.stringContaining(told), expect.stringContaining(told)]);
});

test('saving overwrites no preset of which an offline device holds a part, and saves a new one without that', async () => {
  const { service, readSent, toasts } = await startLivePresets();
  service.cause(B, 'condition', { online: DeviceOnlineState.offline });
  await expect.poll(() => readDeviceBaseInfo(B)?.online).toBe(DeviceOnlineState.offline);
  const name = readDeviceBaseInfo(B)?.deviceName;
  const save = (serial?: number) => savePreset({ ...createPresetForm(undefined), name: 'New' }, { serial });
  expect([await save(Seeded.film), readSent(CREATE)]).toEqual([expect.stringContaining(`${name} is offline`), []]);
  expect([await save(), readSent(CREATE)]).toMatchObject([undefined, [[{ sn: A }]]]);
  expect(toasts).toEqual([`${name}: The device is offline.`]);
});

test('a preset that another console has put in the place of the chosen one is not overwritten unseen', async () => {
  const { service, other, readSent } = await startLivePresets();
  await savePreset(createPresetForm(undefined), {});
  const [body] = readSent(CREATE) as [never];
  service.faults.add({ kind: 'dropReports', endpoint: CREATE, times: 1 });
  other(CREATE, { body });
  const readHeld = () => service.state.devices[A]?.presetList.find(({ serial }) => serial === NEW)?.guid;
  const held = readHeld();
  expect(findShare(A, NEW)?.guid).not.toBe(held);
  const refusal = await savePreset(createPresetForm(get(NEW)), { serial: NEW });
  expect(refusal).toBe('This preset has been deleted or replaced.');
  expect(readHeld()).toBe(held);
  expect(await savePreset(createPresetForm(get(NEW)), { serial: NEW })).toBeUndefined();
});

test("what one device has kept of a refused save counts as this console's, until another one saves over it", async () => {
  const { service, other, readSent } = await startLivePresets();
  const carryOut = service.carryOut.bind(service);
  let isHalfDone = true;
  vi.spyOn(service, 'carryOut').mockImplementation((command, isLost) => {
    if (command.name !== CREATE || !isHalfDone) return carryOut(command, isLost);
    isHalfDone = false;
    carryOut({ ...command, body: (command.body as unknown[]).slice(0, 1) }, isLost);
    return { code: 8210, message: 'refused', data: {} };
  });
  const { film } = Seeded;
  expect(await savePreset(createPresetForm(get(film)), { serial: film })).toMatchObject({ code: 8210 });
  await expect.poll(() => isOwnSave(get(film))).toBe(true);
  other(CREATE, { body: readSent(CREATE)[0] as never });
  await expect.poll(() => isOwnSave(get(film))).toBe(false);
});

test.each([
  ['the same screens, on a slow device', {}, 300],
  ['other screens', { screens: [LEFT_WING] }, 0],
])('two quick saves are two presets on each device: %s', async (_, fields, delayMs) => {
  const { service } = await startLivePresets();
  for (const sn of [A, B]) service.faults.add({ kind: 'delay', endpoint: 'GET preset', delayMs, sn, times: 1 });
  const save = (name: string) => savePreset({ ...createPresetForm(undefined), name, ...fields }, {});
  const first = savePreset({ ...createPresetForm(undefined), name: 'One' }, {});
  expect(await Promise.all([first, save('Two')])).toEqual([undefined, undefined]);
  const listNew = (sn: string) => service.state.devices[sn]?.presetList.filter(({ serial }) => serial >= NEW) ?? [];
  expect(listNew(A).map(({ serial }) => serial)).toEqual([NEW, NEW + 1]);
  expect(
    [A, B].map((sn) =>
      listNew(sn)
        .map(({ name }) => name)
        .sort(),
    ),
  ).toEqual([['One', 'Two'], 'screens' in fields ? ['One'] : ['One', 'Two']]);
});

test('a preset that is pressed while it is saved over loads as it was saved', async () => {
  const { service, toasts } = await startLivePresets();
  service.faults.add({ kind: 'delay', endpoint: CREATE, delayMs: 100, times: 1 });
  const save = savePreset(createPresetForm(get(Seeded.film)), { serial: Seeded.film });
  const load = loadPresetFromList(Seeded.film);
  expect([await save, await load, toasts]).toEqual([undefined, true, []]);
  expect(readShown(PVW)).toEqual(PREPARED);
});

test.each([
  ['renamed', () => renameScene(get(Seeded.film), 'Trailer'), 'Trailer'],
  ['deleted', () => deleteScenes([get(Seeded.film)]), undefined],
])('a preset that is %s while it is saved over stays so', async (_, act, name) => {
  const { service, expectTruePage, readSent } = await startLivePresets();
  service.faults.add({ kind: 'delay', endpoint: CREATE, delayMs: 1500, times: 1 });
  const save = savePreset(createPresetForm(get(Seeded.film)), { serial: Seeded.film });
  await expect.poll(() => readSent(CREATE)).toHaveLength(1);
  expect([await act(), await save]).toEqual([undefined, undefined]);
  await expectTruePage();
  expect(findPreset(Seeded.film)?.name).toBe(name);
});

test('a preset that is pressed again after a save over it loads as it was saved, though its old look still loads', async () => {
  const { service, expectTruePage, toasts } = await startLivePresets();
  service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/preset/apply', delayMs: 300, times: 1 });
  const first = loadPresetFromList(Seeded.film);
  await untilUnderWay();
  const save = savePreset({ ...createPresetForm(get(Seeded.film)), sourceRegion: PGM }, { serial: Seeded.film });
  expect(await Promise.all([first, save, loadPresetFromList(Seeded.film)])).toEqual([true, undefined, true]);
  await expectTruePage();
  expect([readShown(PVW), toasts]).toEqual([OPENING, []]);
});

test('a preset that another console saves meanwhile does not pass for the own one, whose request was lost', async () => {
  const { service, other, readSent } = await startLivePresets();
  service.faults.add({ kind: 'disconnect', endpoint: CREATE, times: 1 });
  const save = savePreset(createPresetForm(undefined), {});
  await expect.poll(() => readSent(CREATE), { interval: 1 }).toHaveLength(1);
  const [body] = structuredClone(readSent(CREATE)) as [{ data: { name: string } }[]];
  for (const { data } of body) data.name = 'Theirs';
  other(CREATE, { body: body as never });
  expect(await save).toBeDefined();
  expect(readNames().at(-1)).toBe('Theirs');
});

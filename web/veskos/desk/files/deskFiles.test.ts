/*
 * Runs the desk's configuration code against a live page and a simulated service, from listing and
 * creating to sharing, file transfer and leaving the editor. A test opens a desk of one model,
 * lets the page act, then compares the stores, the newest toast and the service's own state.
 * Faults laid on an endpoint delay, refuse or cut a request, and a desk chosen in the middle of a
 * request shows what late answers may still touch. The stores, the toast and the mocked question
 * to the operator are shared between tests, so openDesk resets the first, and tests clear the
 * others where an older value could pass for a new one.
 */
import { createHash } from 'node:crypto';
import { copyFileSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { FileHost } from '../../../../core/back/files/fileHost';
import { createKeyConfigRequests } from '../../../../core/back/files/keyConfigFiles';
import { systemClock } from '../../../../platform/clock';
import { createDefaultLayout } from '../../../../simulator/model/desk/defaultLayouts';
import { startLivePage } from '../../../../tests/support/livePage';
import { toastStore } from '../../../kit/toast/toast';
import { askOperator } from '../../api/changes/askOperator';
import { putVideoStationKeyCustom } from '../../api/endpoints/stationRequests';
import { ConsoleKeyCode as Key } from '../../foundation/enums/desk';
import { ConfigType, ConfigUseState, ConsoleDeviceModel, ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { DiscoveredConsole } from '../../foundation/types/deskConfig';
import { followDeskConfig } from '../configuration/followDeskConfig';
import { VIRTUAL_ORLANMINI_DEVICE } from '../constants';
import { onImportImage } from '../editor/importKeyPicture';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { applyConfig, createConfig, deleteConfigs, renameConfig, shareConfigs } from './configActions';
import { loadConfigList, refreshConfigList } from './configList';
import { exportConfigs, importConfigs, sendToConsole } from './configTransfer';
import { buildNewConfig } from './createConfig';
import { openConfiguration } from './openConfiguration';
import { hasUnsavedChanges, leaveEditor, leaveWithoutSaving, leaveWithSaving, stayInEditor } from './unsavedChanges';

// The operator refuses unless a test gives another answer, so an export here does not replace
// existing files by default.
vi.mock('../../api/changes/askOperator', () => ({ askOperator: vi.fn(async () => false) }));

/**
 * The simulator keeps the configurations of this console under its sn, apart from those of the
 * service's own desk.
 */
const MINI = 'SIM29711A';
const read = CustomConfigStore.getState;
const listNames = () => read().customConfigList.map(({ configName }) => configName);
/**
 * Gives 0 for a name that is not listed, so a wrong name shows up only in what the call with that
 * id does.
 */
const findId = (name: string) => read().customConfigList.find(({ configName }) => configName === name)?.configID ?? 0;
const readToast = () => toastStore.getState().newest?.text;

/**
 * Opens a page with the list of one model loaded, and undoes the stores when the test ends. The
 * model is set before the list is loaded, because the request takes it from the desk that is
 * chosen at that moment.
 */
async function openDesk(consoleType = ConsoleType.skelda) {
  const page = await startLivePage();
  onTestFinished(() => {
    // With true the initial state replaces the whole state instead of being merged into it, so
    // keys that a test has added go too.
    CustomConfigStore.setState(CustomConfigStore.getInitialState(), true);
    useConsoleConfigStore.setState(useConsoleConfigStore.getInitialState(), true);
  });
  const isMini = consoleType === ConsoleType.orlanmini;
  useConsoleConfigStore.setState({ consoleType, orlanminiSelectedSn: isMini ? MINI : undefined });
  // Nothing is given back on success. A failure here stops the test before it can blame the step
  // it is about.
  expect(await loadConfigList()).toBeUndefined();
  return page;
}

// An area counts as kept if at least one of its keys still has a function. The large panel keeps
// 11 as well as 13. On the small console only one area is freed by the builder, and the others are
// copied, so the empty list also says that the copied custom areas bring no functions along.
test.for([
  [ConsoleType.skelda, [13]],
  [ConsoleType.skeldapro, [11, 13]],
  [ConsoleType.orlanmini, []],
] as const)('a new configuration of %s keeps its functions only in the areas %j', ([type, kept]) => {
  const deviceModel = ConsoleDeviceModel[type];
  const layout = createDefaultLayout(deviceModel);
  // Each control of the layout gets an event, so that the empty event lists expected below are the
  // work of the builder.
  const bind = { event: 102, midiPreCondition: 122 };
  // The areas get their place as an id, since the builder has to take ids off again.
  const standard = {
    configID: 1,
    configName: '',
    isDefault: true,
    deviceModel,
    keyFuncList: [],
    customFuncs: [],
    areaList: layout.areaList.map((area, id) => ({ ...area, id })),
    customBinds: (layout.customBinds ?? []).map((one) => ({ ...one, bindEventList: [bind] })),
    musicMIDIInfos: [],
  };
  const { areaList, customBinds } = buildNewConfig(standard, type);
  const custom = areaList.filter(({ areaType }) => areaType === CommandCategory.custom);
  const hasFunctions = custom.filter(({ keyList }) => keyList.some(({ keyMode }) => keyMode !== Key.unbind));
  expect(hasFunctions.map(({ areaFixId }) => areaFixId).sort()).toEqual(kept);
  // The test is for the property itself, so an id left behind as undefined would fail too.
  expect(areaList.filter((area) => 'id' in area)).toEqual([]);
  // The builder puts the fixed areas first and the others after them, and this shows that none is
  // lost or doubled in the split.
  expect(areaList).toHaveLength(standard.areaList.length);
  expect(customBinds?.flatMap(({ bindEventList }) => bindEventList)).toEqual([]);
});

// Loading the list opens the configuration in use, unless something was opened since loading
// began. Both moments matter: the operator may be first, or may follow an opening that the page
// has just started and whose answer is still to come.
test.for(['before', 'after'] as const)(
  'what the operator opens %s the new list has come stays open',
  async (moment) => {
    await openDesk();
    const configID = findId('Tour');
    // Without this the loading would open nothing, and there would be no race to test.
    CustomConfigStore.setState({ isConfiguring: true });
    // Resolves at the first change of the store, which is the new list. It has to listen before
    // the loading starts, and what subscribe returns ends the listening after the test.
    const listed = new Promise((resolve) => onTestFinished(CustomConfigStore.subscribe(resolve)));
    const loading = loadConfigList();
    if (moment === 'after') await listed;
    // A turn of the timer lets the waiting promise steps run first. After the list has come, the
    // page has thus begun to open the configuration in use before the operator opens another.
    await new Promise((resolve) => setTimeout(resolve));
    void openConfiguration(configID);
    await loading;
    // One more reading gives a late answer time to arrive, and shows that a new list does not
    // close what is open.
    await refreshConfigList();
    expect(read().config?.configID).toBe(configID);
  },
);

// Of two readings only the later one is stored, but the earlier still gives its entries to its
// caller. Loading goes on with those, so the default configuration is fetched even if the list in
// the store came from the other reading.
test('the page loads whole also when the list is read again meanwhile', async () => {
  await openDesk();
  CustomConfigStore.setState({ defaultConfig: undefined, config: undefined, isConfiguring: true });
  await Promise.all([loadConfigList(), refreshConfigList()]);
  expect(read().defaultConfig).toBeDefined();
  // Loading starts this opening without waiting for it, so it has to be polled for.
  await expect.poll(() => read().config).toBeDefined();
});

test('configurations are made, named, put in use and deleted', async () => {
  const { service } = await openDesk();
  expect(listNames()).toEqual(['DefaultConfig', 'Tour']);
  const configID = (await createConfig()) ?? 0;
  // The number comes from the service, which is asked for it by the blank at the end of the name
  // that was sent.
  expect(listNames()).toContain('Configuration File 1');

  await openConfiguration(configID);
  // An empty name and one that another configuration has are both refused, and the list below
  // shows that neither left a trace.
  expect([await renameConfig(configID, ''), await renameConfig(configID, 'Tour')]).toEqual([false, false]);
  expect(await renameConfig(configID, 'Gala')).toBe(true);
  expect(listNames()).toEqual(['DefaultConfig', 'Tour', 'Gala']);
  // The open configuration has the new name too, or its next save would bring the old one back.
  expect([read().config?.configName, read().draftConfig?.configName]).toEqual(['Gala', 'Gala']);

  await applyConfig(configID);
  expect(read().customConfigList.map(({ state }) => state === ConfigUseState.used)).toEqual([false, false, true]);
  // The configuration in use cannot be deleted, so a failure with a code comes back.
  expect(await deleteConfigs([configID])).toMatchObject({ code: expect.any(Number) });
  await openConfiguration(findId('Tour'));
  expect(await deleteConfigs([findId('Tour')])).toBeUndefined();
  // Deleting the open configuration opens the one in use in its place, here Gala.
  expect([listNames(), read().config?.configName]).toEqual([['DefaultConfig', 'Gala'], 'Gala']);

  // With nothing in use the service lets Gala go, and the page has only the default configuration
  // to fall back on.
  service.happen(({ state }) => {
    for (const config of state.desk.configs) config.state = ConfigUseState.unuse;
  });
  expect(await deleteConfigs([configID])).toBeUndefined();
  expect(read().config?.configName).toBe('DefaultConfig');
});

test('of two configurations that are put in use quickly, the last stays in use', async () => {
  const { service } = await openDesk();
  const endpoint = 'PUT vexhub/video-station/key/active-custom-config';
  // Only the first request is held, for 100 ms. Were both sent at once, the first would arrive
  // after the second and win.
  service.faults.add({ kind: 'delay', endpoint, delayMs: 100, times: 1 });
  const [first, last] = [findId('Tour'), findId('DefaultConfig')];
  await Promise.all([applyConfig(first), applyConfig(last)]);
  expect(service.state.desk.configs.find(({ configID }) => configID === last)?.state).toBe(ConfigUseState.used);
});

test('what was named or made on one desk does not show on the next', async () => {
  await openDesk(ConsoleType.orlanmini);
  const configID = (await createConfig()) ?? 0;
  const changes = [renameConfig(configID, 'Gala'), createConfig()];
  // Nothing was awaited since the two changes began, so the desk changes while both are under way.
  // The rename is still reported as done on its own desk, but the creation gives no id, as that
  // would mean nothing on the new desk.
  useConsoleConfigStore.setState({ orlanminiSelectedSn: VIRTUAL_ORLANMINI_DEVICE.sn });
  expect(await Promise.all(changes)).toEqual([true, undefined]);
  expect(listNames()).not.toContain('Gala');
});

test('what was deleted on one desk takes nothing with the same id from the next', async () => {
  const { service } = await openDesk(ConsoleType.orlanmini);
  const configID = (await createConfig()) ?? 0;
  // The virtual small console shows configurations of the service's own desk, so one of those gets
  // the id that is about to be deleted elsewhere.
  service.happen(({ state }) => {
    const own = state.desk.configs.find(({ deviceModel }) => deviceModel === ConsoleDeviceModel.orlanmini);
    if (own) own.configID = configID;
  });
  const deletion = deleteConfigs([configID]);
  useConsoleConfigStore.setState({ orlanminiSelectedSn: VIRTUAL_ORLANMINI_DEVICE.sn });
  expect(await deletion).toBeUndefined();
  // Taking the id out of whatever list is shown when the answer comes would remove this entry.
  expect(read().customConfigList).toContainEqual(expect.objectContaining({ configID }));
});

test('a change that was lost does not count as made because the next desk chosen looks so', async () => {
  const { service } = await openDesk(ConsoleType.orlanmini);
  const configID = (await createConfig()) ?? 0;
  // The answer to the deletion is lost, so only a list could tell whether it was done. The next
  // desk's list lacks this id anyway, and must not be taken as proof.
  service.faults.add({ kind: 'disconnect', endpoint: 'DELETE vexhub/video-station/key/custom' });
  const deletion = deleteConfigs([configID]);
  useConsoleConfigStore.setState({ orlanminiSelectedSn: VIRTUAL_ORLANMINI_DEVICE.sn });
  expect(await deletion).toMatchObject({ isInDoubt: true });
});

test('what waited to be put in use, and was lost, does not count as done because the next desk chosen uses its own', async () => {
  const { service } = await openDesk(ConsoleType.orlanmini);
  const configID = (await createConfig()) ?? 0;
  // The next desk gets the same id, already in use, so that reading its list would make the lost
  // change look done.
  service.happen(({ state }) => {
    const next = state.desk.configs.find(({ deviceModel }) => deviceModel === ConsoleDeviceModel.orlanmini);
    Object.assign(next ?? expect.unreachable(), { configID, state: ConfigUseState.used });
  });
  service.faults.add({ kind: 'disconnect', endpoint: 'PUT vexhub/video-station/key/active-custom-config' });
  const [first, second] = [applyConfig(configID), applyConfig(configID)];
  useConsoleConfigStore.setState({ orlanminiSelectedSn: VIRTUAL_ORLANMINI_DEVICE.sn });
  await first;
  // The first change leaves a toast as well. It is cleared so that the text read below belongs to
  // the second, which had to wait its turn.
  toastStore.setState({ newest: undefined });
  await second;
  expect(readToast()).toMatch('may have been done');
});

test('the default configuration has all knobs and faders, also where the service names none', async () => {
  const { service } = await openDesk();
  const configID = findId('DefaultConfig');
  // The service now names no controls for the default configuration, and the page has to add them
  // when it loads.
  service.happen(({ state }) => {
    for (const config of state.desk.configs) if (config.configID === configID) config.customBinds = [];
  });
  expect(await loadConfigList()).toBeUndefined();
  const config = await openConfiguration(configID, { fillsDefaultEvents: true });
  expect(config?.customBinds.filter(({ bindEventList }) => bindEventList.length > 0)).not.toEqual([]);
  const newID = await createConfig();
  // The new configuration is built from the default one in the store, so the controls added there
  // reach the service with it.
  expect(service.state.desk.configs.find((one) => one.configID === newID)?.customBinds).toHaveLength(12);
});

test('what is put in use on the virtual small console is followed, although the service does not name it', async () => {
  await openDesk(ConsoleType.orlanmini);
  useConsoleConfigStore.setState({ orlanminiSelectedSn: VIRTUAL_ORLANMINI_DEVICE.sn });
  // What starts the following also gives the function that ends it, which is handed on to run
  // after the test.
  onTestFinished(followDeskConfig());
  expect(await loadConfigList()).toBeUndefined();
  const configID = await createConfig();
  await applyConfig(configID ?? 0);
  // The configuration in use is followed after the change has been answered, so it may come a
  // little later.
  await expect.poll(() => useConsoleConfigStore.getState().activeConfig?.configID).toBe(configID);
});

test('the keys of a small console follow what another console has saved in the configuration in use', async () => {
  await openDesk(ConsoleType.orlanmini);
  onTestFinished(followDeskConfig());
  const configID = await createConfig();
  await applyConfig(configID ?? 0);
  const readType = () => useConsoleConfigStore.getState().activeConfig?.areaList[0]?.areaType;
  // The area type has to be known first, or the change to another type would prove nothing.
  await expect.poll(readType).toBe(CommandCategory.screen);
  const { activeConfig } = useConsoleConfigStore.getState();
  if (!activeConfig) return expect.unreachable();
  // The copy is deep because the area is changed below. Changing the store's own object would make
  // the last check pass without any report from the service. The field taken off belongs to the
  // page and is not sent.
  const { miniSn: _ofPage, ...saved } = structuredClone(activeConfig);
  Object.assign(saved.areaList[0] ?? {}, { areaType: CommandCategory.preset });
  // The request goes straight to the endpoint, past the page's own saving, so the page can learn
  // of it only from the service.
  await putVideoStationKeyCustom(saved, { sn: MINI });
  await expect.poll(readType).toBe(CommandCategory.preset);
});

test('what arrives of the desk before is not shown for the new one', async () => {
  await openDesk();
  const opening = openConfiguration(findId('Tour'));
  const loading = loadConfigList({ isStart: true });
  // The stores are emptied and the model changed before any answer is in. Whatever fills them
  // afterwards could only come from the desk before.
  CustomConfigStore.setState({ config: undefined, defaultConfig: undefined, customConfigList: [] });
  useConsoleConfigStore.setState({ consoleType: ConsoleType.orlan });
  await Promise.all([opening, loading]);
  expect([read().config, read().defaultConfig, listNames()]).toEqual([undefined, undefined, []]);
});

test('sharing tells which consoles did not take the configurations', async () => {
  await openDesk();
  const consoleAt = (host: number): DiscoveredConsole => ({
    deviceIp: `192.168.0.${host}`,
    consoleModel: ConsoleDeviceModel.pc,
  });
  await shareConfigs([findId('Tour')], [consoleAt(22)]);
  expect(readToast()).toMatch('successfully');
  // The console at 22 takes the configuration again and is not mentioned. The other two fail for
  // different reasons, and each gets its own sentence.
  await shareConfigs([findId('Tour')], [22, 23, 24].map(consoleAt));
  expect(readToast()).toBe(
    'Sending failed: The quantity of 192.168.0.23 files reaches the upper limit. Sending failed: 192.168.0.24 is offline.',
  );
});

/** Plays the shell's dialogs, in which someone chooses these paths. */
function answerDialogs(bridge: Record<string, unknown>): void {
  // The code under test looks for the bridge on window, which is made here if the environment has
  // none.
  vi.stubGlobal('window', Object.assign(globalThis.window ?? {}, { desktopBridge: bridge }));
  onTestFinished(() => void vi.unstubAllGlobals());
}

test('a configuration goes into a folder and comes back, and another file does not', async () => {
  await openDesk();
  const folder = mkdtempSync(join(tmpdir(), 'desk-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  // The stubbed dialog reads this variable each time it is asked, so one stub can answer with the
  // folder first and with files later.
  let fileList = [folder];
  // The real check of the files is used, so the refusals below are the shell's own. It needs
  // nothing from the host here.
  const { handleCustomKeyImport } = createKeyConfigRequests({} as FileHost);
  answerDialogs({ selectFiles: async () => ({ code: 0, data: { fileList } }), handleCustomKeyImport });
  await exportConfigs([findId('Tour')]);
  expect(readdirSync(folder)).toEqual(['Tour.Skelda Profile']);
  expect(readToast()).toMatch('exported successfully');

  fileList = [join(folder, 'Tour.Skelda Profile')];
  await importConfigs();
  expect(listNames()).toEqual(['DefaultConfig', 'Tour', 'Tour 1']);
  const taken: string[] = [];
  const lost = join(folder, 'Lost.Skelda Profile');
  // The first file is imported once more and reported as taken, then the missing one ends the
  // import. The reason names only what is not there, and the list grows from 3 to 4.
  expect(await sendToConsole([...fileList, lost], undefined, (path) => taken.push(path))).toMatch(
    /^Lost\.Skelda Profile: /,
  );
  expect([taken, listNames().length]).toEqual([fileList, 4]);
  const renamed = readFileSync(fileList[0] ?? '');
  // The model is changed at byte 16, and the digest of everything from there on is written anew
  // into the 16 bytes before it. The file is therefore sound, and only its model contradicts its
  // name.
  renamed.writeUInt16LE(ConsoleDeviceModel.orlan, 16);
  createHash('md5').update(renamed.subarray(16)).digest().copy(renamed);
  // The first is refused for its extension before the shell is asked, the second by the shell for
  // its model, the third by the shell as damaged.
  for (const [name, content, text] of [
    ['Tour.Orlan Profile', 'no configuration', /format/],
    ['Renamed.Skelda Profile', renamed, /format/],
    ['Damaged.Skelda Profile', 'no configuration', /Failed to import/],
  ] as const) {
    fileList = [join(folder, name)];
    writeFileSync(fileList[0] ?? '', content);
    // A toast left by the round before could otherwise match the text expected now.
    toastStore.setState({ newest: undefined });
    await importConfigs();
    expect(readToast()).toMatch(text);
  }
  expect(listNames()).toHaveLength(4);
});

test('a file that got lost does not pass for the one before it, which the list did not show yet', async () => {
  const { service } = await openDesk();
  const folder = mkdtempSync(join(tmpdir(), 'desk-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  answerDialogs({ selectFiles: async () => ({ code: 0, data: { fileList: [folder] } }) });
  await exportConfigs([findId('Tour')]);
  const paths = ['Tour', 'Copy'].map((name) => join(folder, `${name}.Skelda Profile`));
  copyFileSync(paths[0] ?? '', paths[1] ?? '');
  const list = 'GET vexhub/video-station/key/custom-config-list';
  // The list fails once after the first import, so that file can turn up as new only when the
  // second one is being looked for.
  service.faults.add({ kind: 'refusal', code: 8210, endpoint: list, times: 1 });
  // Called when a file is taken, so the connection is cut just for the file after the first.
  const loseNext = () =>
    service.faults.add({ kind: 'disconnect', endpoint: 'PUT vexhub/video-station/key/custom/import', times: 1 });
  // At place 1 more than one new entry is needed. The list shows a single new one, the first
  // file's, and 1 is not more than 1, so the copy is reported as missing.
  expect(await sendToConsole(paths, undefined, loseNext)).toMatch(/^Copy/);
  expect(service.state.desk.configs.filter(({ configName }) => configName.startsWith('Tour'))).toHaveLength(2);
});

test('a picture for a key is stored nowhere when another desk was chosen before its file', async () => {
  const { service } = await openDesk();
  const use = vi.fn();
  const picture = { fileData: new Uint8Array(8), name: 'Logo', type: 'png' };
  const selectFiles = vi.fn(async () => ({ code: 0, data: { fileList: ['/disk/Logo.png'] } }));
  answerDialogs({ selectFiles, handleGalleryImport: async () => ({ code: 0, data: [picture] }) });
  // The picture's bytes are only filler, so its size is given here instead of being read from
  // them.
  vi.stubGlobal('createImageBitmap', async () => ({ width: 64, height: 64, close() {} }));
  const answer = vi.spyOn(service, 'answer');
  const readStored = () => answer.mock.calls.filter(([{ name }]) => name.endsWith('key/image/import')).length;
  await onImportImage(findId('Tour'), use, () => {});
  expect(readStored()).toBe(1);
  // The other desk is chosen while the dialog is open, after the import began and before it has a
  // file.
  selectFiles.mockImplementationOnce(async () => {
    useConsoleConfigStore.setState({ consoleType: ConsoleType.skeldapro });
    return { code: 0, data: { fileList: ['/disk/Logo.png'] } };
  });
  await onImportImage(findId('Tour'), use, () => {});
  expect(readStored()).toBe(1);
});

// The two models take different ways: the service writes the files of the first itself, while the
// shell fetches and writes those of the small console. Both have to ask before they replace
// anything.
test.each([ConsoleType.skelda, ConsoleType.orlanmini])(
  'older files of console %s are replaced by an export only once the operator has agreed',
  async (consoleType) => {
    const { simulator } = await openDesk(consoleType);
    const folder = mkdtempSync(join(tmpdir(), 'desk-'));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    const shell = createKeyConfigRequests({ service: { https: simulator.httpUrl }, clock: systemClock } as FileHost);
    answerDialogs({ ...shell, selectFiles: async () => ({ code: 0, data: { fileList: [folder] } }) });
    const configIDs = [(await createConfig()) ?? 0, (await createConfig()) ?? 0];
    // Drops the calls counted so far but keeps the refusing answer.
    vi.mocked(askOperator).mockClear();
    await exportConfigs(configIDs);
    const names = readdirSync(folder);
    expect([names.length, vi.mocked(askOperator).mock.calls]).toEqual([2, []]);
    const older = join(folder, names[1] ?? '');
    // The content serves as a mark: it stays after a refusal and is gone once the operator has
    // agreed.
    writeFileSync(older, 'older');
    await exportConfigs(configIDs);
    expect(askOperator).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ names }));
    expect(readFileSync(older, 'utf8')).toBe('older');
    // Agrees to one question only, after which the mock refuses again.
    vi.mocked(askOperator).mockResolvedValueOnce(true);
    await exportConfigs(configIDs);
    expect(readFileSync(older, 'utf8')).not.toBe('older');
  },
);

test('the files of a small console pass through the shell', async () => {
  const { service, simulator } = await openDesk(ConsoleType.orlanmini);
  // Looks the configurations up at each call, so the counts below are those of that moment on the
  // console.
  const own = () => service.state.devices[MINI]?.desk?.configs ?? [];
  const folder = mkdtempSync(join(tmpdir(), 'desk-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  let fileList = [folder];
  const shell = createKeyConfigRequests({ service: { https: simulator.httpUrl }, clock: systemClock } as FileHost);
  answerDialogs({ ...shell, selectFiles: async () => ({ code: 0, data: { fileList } }) });
  await exportConfigs(own().map(({ configID }) => configID));
  expect(readToast()).toMatch('exported successfully');

  fileList = readdirSync(folder).map((name) => join(folder, name));
  expect(fileList).toHaveLength(1);
  await importConfigs();
  expect(own()).toHaveLength(2);
  expect(listNames()).toHaveLength(2);
  fileList = [join(folder, 'Lost.Orlan Mini Profile')];
  await importConfigs();
  expect(readToast()).toMatch('Failed to import');

  const [name = ''] = readdirSync(folder);
  for (const copy of ['Second', 'Third']) copyFileSync(join(folder, name), join(folder, `${copy}.Orlan Mini Profile`));
  // The order is fixed here, as the outcome depends on which file is sent second.
  fileList = [name, 'Second.Orlan Mini Profile', 'Third.Orlan Mini Profile'].map((file) => join(folder, file));
  // The real method is kept before the spy takes its place. Calling it through the service inside
  // the spy would call the spy again without end.
  const send = service.answer.bind(service);
  let count = 0;
  vi.spyOn(service, 'answer').mockImplementation((request) => {
    // The count goes up only for import requests, as the name is compared first. The refusal is
    // laid just before the second one is passed on, so it hits that one.
    const isSecond = request.name === 'POST vexhub/video-station/key/custom/import-stream' && ++count === 2;
    if (isSecond) service.faults.add({ kind: 'refusal', code: 1, endpoint: request.name, times: 1 });
    return send(request);
  });
  await importConfigs();
  // The console had 2 and takes the first file, which makes 3. The refusal ends the import, so the
  // reason names the third file too, although it was not sent.
  expect([own().length, readToast()]).toEqual([
    3,
    expect.stringMatching(/^Second\.Orlan Mini Profile, Third\.Orlan Mini Profile: Failed to import/),
  ]);
});

test.for([
  [ConsoleType.skelda, 'Skelda', 'PUT vexhub/video-station/key/custom/import'],
  [ConsoleType.orlanmini, 'Orlan Mini', 'POST vexhub/video-station/key/custom/import-stream'],
] as const)(
  'what is imported late on console %s, without an answer, is not imported again',
  async ([type, model, endpoint]) => {
    const { service } = await openDesk(type);
    const name = `Gala.${model} Profile`;
    const data = [{ name, type: '', fileData: new Uint8Array(8) }];
    answerDialogs({
      selectFiles: async () => ({ code: 0, data: { fileList: [`/disk/${name}`] } }),
      handleCustomKeyImport: async () => ({ code: 0, data }),
    });
    const before = listNames().length;
    // Only the first attempt loses its connection, and the second could go through.
    service.faults.add({ kind: 'disconnect', endpoint, times: 1 });
    await importConfigs();
    expect(readToast()).toMatch('may have been done');
    // The import shows up at the service only now, under an id the page has not seen. The small
    // console keeps its list with its device, the other model with the service's own desk.
    service.happen(({ state }) => {
      const { configs } = (type === ConsoleType.orlanmini && state.devices[MINI]?.desk) || state.desk;
      const first = configs.find(({ deviceModel }) => deviceModel === ConsoleDeviceModel[type]) ?? expect.unreachable();
      configs.push({ ...first, configID: 99, configName: 'Gala', isDefault: false });
    });
    await importConfigs();
    // The list has grown by exactly one, the late entry, and the operator is told of a success.
    expect([listNames().length, readToast()]).toEqual([before + 1, expect.stringMatching('imported successfully')]);
  },
);

test('unsaved changes are asked about, and a refused save goes nowhere', async () => {
  const { service } = await openDesk();
  const go = vi.fn();
  // Brings the editor to the point where it asks: the draft differs from what was opened, and
  // leaving is held back until one of the three answers is given.
  async function edit(): Promise<void> {
    await openConfiguration(findId('Tour'));
    CustomConfigStore.setState(({ draftConfig }) => ({
      configType: ConfigType.customConfig,
      draftConfig: draftConfig && { ...draftConfig, customFuncs: [] },
    }));
    go.mockClear();
    leaveEditor(go);
    expect([read().showUnsaveWarningModal, go.mock.calls.length]).toEqual([true, 0]);
  }
  await edit();
  stayInEditor();
  expect([hasUnsavedChanges(), go.mock.calls.length]).toEqual([true, 0]);

  await edit();
  // The refused save must keep both the draft and the operator where they are, or the changes
  // would be lost.
  service.faults.add({ kind: 'refusal', code: 1, endpoint: 'PUT vexhub/video-station/key/custom', times: 1 });
  await leaveWithSaving();
  expect([hasUnsavedChanges(), go.mock.calls.length]).toEqual([true, 0]);

  await edit();
  leaveWithoutSaving();
  expect([hasUnsavedChanges(), go.mock.calls.length]).toEqual([false, 1]);
  await edit();
  await leaveWithSaving();
  expect([hasUnsavedChanges(), go.mock.calls.length]).toEqual([false, 1]);
  // Nothing is unsaved after the save, so leaving goes ahead without a question. This is the
  // second call since the last edit cleared the count.
  leaveEditor(go);
  expect(go).toHaveBeenCalledTimes(2);
});

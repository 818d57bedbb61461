/*
 * Drives saving in the editor against a simulated desk and compares the open configuration, its
 * draft and what the service has stored. Each test begins with startEditor, which leaves a fresh
 * copy of the active configuration open, then edits the draft and saves it or saves it as another.
 * Faults, writes from another console and changes of the open desk are timed to fall before or
 * during a save. The stores are shared by the whole module, so the order of steps within a test
 * matters.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startLiveDesk } from '../../../../tests/support/liveDesk';
import { toastStore } from '../../../kit/toast/toast';
import { askOperator } from '../../api/changes/askOperator';
import { OWN_DESK } from '../../api/contract/desk/addressees';
import { deleteCustomKeyConfig, setActiveCustomKeyConfig } from '../../api/endpoints/stationRequests';
import { ControlKind, ConsoleKeyCode as Key } from '../../foundation/enums/desk';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { openConfiguration } from '../files/openConfiguration';
import { findKeyConfig } from '../keys/paging';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { bindControl } from './controlEdits';
import { changeDraft } from './editorActions';
import { bindKey } from './keyEdits';
import { saveAsAnotherConfig, saveConfig } from './saveConfiguration';
import { noteStored } from './storedConfiguration';

// The operator says no by default, so a save that asks when a test does not expect it gives false
// and fails there.
vi.mock('../../api/changes/askOperator', () => ({ askOperator: vi.fn(async () => false) }));

const KEY = { key: 73, areaFixId: 10, pageIndex: 0, keyIndex: 1 };
const read = CustomConfigStore.getState;
const putOnKey = (keyMode: Key) => changeDraft((config) => bindKey(config, { keyMode }, KEY));

/** Starts the editor with a copy of the default configuration. */
async function startEditor() {
  const live = await startLiveDesk();
  // Registered before the first step that can fail, so the store is also reset after a broken
  // start. With true the initial state replaces the current one instead of being merged into it.
  onTestFinished(() => CustomConfigStore.setState(CustomConfigStore.getInitialState(), true));
  live.desk.connect();
  await expect.poll(() => useConsoleConfigStore.getState().activeConfig).toBeDefined();
  await openConfiguration(useConsoleConfigStore.getState().activeConfig?.configID ?? 0);
  expect(await saveAsAnotherConfig()).toBe(true);
  // Read only after the copy is saved, since that has become the open configuration and has an id
  // of its own.
  const { configID = 0, deviceModel = 0 } = read().config ?? {};
  // Looks up the open id at each call, so after a further Save as it finds the new configuration
  // and not the first copy.
  const findSaved = () => live.service.state.desk.configs.find((config) => config.configID === read().config?.configID);
  return { ...live, configID, deviceModel, findSaved };
}

test('a saved change reaches the keys of the live desk, and an unsaved one does not', async () => {
  const { configID, deviceModel, findSaved } = await startEditor();
  await setActiveCustomKeyConfig({ configID, deviceModel }, OWN_DESK);
  const findLiveMode = () => findKeyConfig(KEY, useConsoleConfigStore.getState().activeConfig)?.keyMode;
  await expect.poll(() => useConsoleConfigStore.getState().activeConfig?.configID).toBe(configID);
  putOnKey(Key.swap);
  // The draft has Swap by now, but both the live desk and the service still have FTB.
  expect([findLiveMode(), findKeyConfig(KEY, findSaved())?.keyMode]).toEqual([Key.ftb, Key.ftb]);

  // Not awaited, so that the next save meets this one while it is running and is turned down.
  const saving = saveConfig();
  expect(await saveConfig()).toBe(false);
  // Changed while the save is under way. The save keeps Swap, which it began with, and FRZ stays
  // in the draft as an unsaved change.
  putOnKey(Key.frz);
  expect(await saving).toBe(true);
  await expect.poll(findLiveMode).toBe(Key.swap);
  expect([read().config, read().draftConfig].map((config) => findKeyConfig(KEY, config)?.keyMode)).toEqual([
    Key.swap,
    Key.frz,
  ]);
});

test('a configuration that was deleted elsewhere stays open, and can be saved as a new one', async () => {
  const { configID, findSaved } = await startEditor();
  await deleteCustomKeyConfig({ configIDs: [configID] }, OWN_DESK);
  putOnKey(Key.swap);
  expect(await saveConfig()).toBe(false);
  expect(toastStore.getState().newest).toMatchObject({ kind: 'error' });
  // The failed save must not cost the operator the edit.
  expect(findKeyConfig(KEY, read().draftConfig)?.keyMode).toBe(Key.swap);
  expect(await saveAsAnotherConfig()).toBe(true);
  expect(findKeyConfig(KEY, findSaved())?.keyMode).toBe(Key.swap);
  expect(read().customConfigList.map((entry) => entry.configID)).toContain(findSaved()?.configID);
});

test('what another console has saved meanwhile is replaced only if the operator wants that', async () => {
  const { findSaved, other } = await startEditor();
  putOnKey(Key.swap);
  expect(await saveConfig()).toBe(true);
  expect(askOperator).not.toHaveBeenCalled();

  // Built from the stored configuration, so it has the same id and replaces that one on the
  // service.
  const theirs = bindKey(findSaved() ?? expect.unreachable(), { keyMode: Key.frz }, KEY);
  await other('PUT vexhub/video-station/key/custom', { body: theirs });
  putOnKey(Key.ftb);
  // The refusal has to come first: it leaves FRZ stored and FTB in the draft, so the next save
  // meets the same conflict and asks again. The consent then stores FTB.
  for (const [answer, kept] of [
    [false, Key.frz],
    [true, Key.ftb],
  ] as const) {
    vi.mocked(askOperator).mockResolvedValueOnce(answer);
    expect(await saveConfig()).toBe(answer);
    expect(findKeyConfig(KEY, findSaved())?.keyMode).toBe(kept);
  }
  // Once theirs has been replaced there is nothing left to ask about, and the count stays at the
  // two questions of the loop.
  expect(await saveConfig()).toBe(true);
  expect(askOperator).toHaveBeenCalledTimes(2);
});

test('a save that the service makes long after it was given up is not taken for that of another console', async () => {
  const { service, readSent, other } = await startEditor();
  const endpoint = 'PUT vexhub/video-station/key/custom';
  // Earlier tests may have left calls on the shared mock, and the last line here expects none.
  vi.mocked(askOperator).mockClear();
  putOnKey(Key.swap);
  service.faults.add({ kind: 'disconnect', endpoint, times: 1 });
  expect(await saveConfig()).toBe(false);
  // Sends the body of the failed save once more, as if the service had carried it out late. What
  // is stored then equals what this editor sent itself, so the next save goes through without a
  // question.
  await other(endpoint, { body: readSent(endpoint).at(-1) as never });
  putOnKey(Key.frz);
  expect([await saveConfig(), vi.mocked(askOperator).mock.calls]).toEqual([true, []]);
});

test('an area that was new in the last save keeps its id, even when the answer with that was lost', async () => {
  const { findSaved } = await startEditor();
  const readIds = () => findSaved()?.areaList.map(({ id }) => id);
  const given = readIds();
  // Without at least one real id, the comparison at the end could pass on two lists of undefined.
  expect(given).toContainEqual(expect.any(Number));
  // This is how a lost answer leaves the page.
  noteStored(undefined);
  const { config = expect.unreachable() } = read();
  // Takes the ids from both the configuration and the draft, so the editor can't simply send back
  // ones that it holds.
  const unread = { ...config, areaList: config.areaList.map(({ id: _, ...area }) => area) };
  CustomConfigStore.setState({ config: unread, draftConfig: unread });
  putOnKey(Key.swap);
  expect(await saveConfig()).toBe(true);
  expect(readIds()).toEqual(given);
});

test('functions that conflict are not saved, and the service never hears of conflicts', async () => {
  const { findSaved, readSent } = await startEditor();
  const bind = (id: number, midiPreCondition: number) =>
    changeDraft((config) =>
      bindControl(config, { id, keyMode: id, name: '', midiPreCondition }, { index: 0 }, ControlKind.knob),
    );
  bind(202, 312);
  expect(await saveConfig()).toBe(true);
  // Only the event and its precondition reach the service, without any mark about conflicts.
  expect(findSaved()?.customBinds[0]?.bindEventList).toEqual([{ event: 202, midiPreCondition: 312 }]);
  // A second function on the same knob, whose place 310 conflicts with the 312 of the first.
  bind(203, 310);
  // Counted after the first save, which did send a request, so that only the two refused tries are
  // measured.
  const sentCount = readSent('PUT vexhub/video-station/key/custom').length;
  expect([await saveConfig(), await saveAsAnotherConfig()]).toEqual([false, false]);
  expect(readSent('PUT vexhub/video-station/key/custom')).toHaveLength(sentCount);
});

test('a configuration that is opened during Save as stays open', async () => {
  const { service, configID } = await startEditor();
  const endpoint = 'POST vexhub/video-station/key/custom';
  // The delay keeps the request open long enough for another configuration to be opened before the
  // answer comes.
  service.faults.add({ kind: 'delay', delayMs: 100, endpoint, times: 1 });
  const saving = saveAsAnotherConfig();
  const other = service.state.desk.configs.find((config) => config.configID !== configID)?.configID ?? 0;
  await openConfiguration(other);
  // The copy is still made, but it does not push aside what the operator has opened since.
  expect([await saving, read().config?.configID]).toEqual([true, other]);
});

test('the operator is told when the new configuration of Save as cannot be opened', async () => {
  const { service, configID } = await startEditor();
  // Refuses only reading, so the copy is stored and Save as gives true, while opening it fails.
  // The earlier configuration stays open.
  service.faults.add({ kind: 'refusal', code: 7, endpoint: 'GET vexhub/video-station/key/custom' });
  expect(await saveAsAnotherConfig()).toBe(true);
  expect(read().config?.configID).toBe(configID);
  expect(toastStore.getState().newest).toMatchObject({ kind: 'error' });
});

test('a copy stays on its desk when another one is chosen during Save as', async () => {
  const { service } = await startEditor();
  const MINI = 'SIM29711A';
  const countConfigs = () =>
    [service.state.desk, service.state.devices[MINI]?.desk].map((desk) => desk?.configs.length);
  const [own = 0, others] = countConfigs();
  CustomConfigStore.setState(({ draftConfig }) => ({
    customConfigList: [],
    draftConfig: draftConfig && { ...draftConfig, resourceDir: undefined },
  }));
  const saving = saveAsAnotherConfig();
  // The other desk is chosen after Save as has begun but before it ends. The counts show that the
  // copy went to the desk that was chosen at the start, and that the mini console got none.
  useConsoleConfigStore.setState({ consoleType: ConsoleType.orlanmini, orlanminiSelectedSn: MINI });
  expect(await saving).toBe(true);
  expect(countConfigs()).toEqual([own + 1, others]);
});

/*
 * Checks how one setting for each model is made from what devices tell, and how a change goes from
 * the page to the service and back. The first tests feed hand-made entries straight to the
 * functions that resolve, merge and build. The later ones start a live console, make its service
 * delay, refuse or drop something, and then compare three places: the store that the page shows,
 * the body that would be sent next, and the setting that the service keeps. Order matters in them:
 * a fault is added before the request it should meet, and the synchronous part of a change is
 * checked before its promise is awaited.
 */
import { expect, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { emitReport } from '../../../../tests/support/liveReports';
import { ModelId } from '../../foundation/enums/device';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { OneCtrlMultiEntry } from '../../foundation/types/deviceSettings';
import { deviceManager } from './DeviceManager';
import {
  buildOneCtrlMultiRequest,
  changeUniformControl,
  mergeAdvanceCtrl,
  pushUniformControlOnEnter,
  readWholeUniformControl,
  resolveModelAdvanceCtrl,
  useMultiDeviceSync,
} from './uniformControl';

const { Fyrn3, Selm2, Selm1 } = ModelId;
const [A, B] = ['SIM30006A', 'SIM30006B'];

/**
 * An empty master gives an entry that is off. The choice of a primary device is always filled in,
 * so these entries are resolved without looking up a device description.
 */
const entry = (modelId: ModelId, updateTime: number, master: string, choosesMaster: 0 | 1): OneCtrlMultiEntry => ({
  modelId,
  nodeId: 1,
  updateTime,
  isSupportSelectMaster: choosesMaster,
  advanceCtrl: [{ enable: master ? 1 : 0, master }],
});

test('models whose primary device cannot be chosen all follow the newest setting among them', () => {
  // Fyrn3 chooses its own primary device and keeps 'A', although its time is the oldest. Selm2 and
  // Selm1 share one setting: time 9 beats time 5, so 'new' replaces 'old' for both.
  const entries = [entry(Fyrn3, 1, 'A', 1), entry(Selm2, 5, 'old', 0), entry(Selm1, 9, 'new', 0)];
  const expected = [
    { modelId: Fyrn3, enable: 1, masterDevice: 'A' },
    { modelId: Selm2, enable: 1, masterDevice: 'new' },
    { modelId: Selm1, enable: 1, masterDevice: 'new' },
  ];
  expect(resolveModelAdvanceCtrl(entries, A)).toEqual(expected);
  const known = { modelId: Selm2, enable: 0, masterDevice: '' };
  // A model that is already in the list keeps its place, because setting an existing key of a Map
  // does not move it. Selm2 therefore stays first and the other two follow in the order of the
  // entries.
  expect(mergeAdvanceCtrl([known], entries, A).map(({ modelId }) => modelId)).toEqual([Selm2, Fyrn3, Selm1]);
  // Merging makes new objects. Writing into the old one would change state that the store has
  // already handed out.
  expect(known.enable).toBe(0);
});

test('a request has the newest setting of each model, by ascending model id', () => {
  const entries = [entry(Fyrn3, 2, 'late', 1), entry(Fyrn3, 1, 'early', 1), entry(Selm2, 5, '', 0)];
  // Newest first, the entries are Selm2 at 5, 'late' at 2 and 'early' at 1. The first of each
  // model is kept, which drops 'early', and only then are they sorted by id.
  expect(buildOneCtrlMultiRequest(entries).advanceCtrl).toEqual([
    { modelId: Selm2, enable: 0, masterDevice: '' },
    { modelId: Fyrn3, enable: 1, masterDevice: 'late' },
  ]);
});

test('of two settings with the same time, the one that is shown is also sent', () => {
  // Both have time 5. The merge lets the later entry overwrite, so 'other' is shown. The request
  // sorts upwards and then reverses, which puts 'other' first as well; a plain downward sort is
  // stable and would send 'one'.
  const entries = ['one', 'other'].map((master) => entry(Fyrn3, 5, master, 1));
  const sent = buildOneCtrlMultiRequest(entries).advanceCtrl;
  expect(sent).toEqual(mergeAdvanceCtrl([], entries, A));
});

test('a change is shown at once, taken back when it is refused, and told by the devices', async () => {
  await startLiveConsole();
  const read = () => useMultiDeviceSync.getState().curWorkInfo.advanceCtrl.find(({ modelId }) => modelId === Fyrn3);
  expect(read()).toMatchObject({ enable: 0 });

  // Not awaited on purpose: the change is put into the store before the function first waits, so
  // the next line can see it while the request is still open.
  const refused = changeUniformControl([Fyrn3], { enable: 1, masterDevice: 'nobody' });
  expect(read()).toMatchObject({ enable: 1 });
  expect((await refused)?.message).toContain('not in the project');
  // The refused change is dropped and the list is made again from what the devices told, so both
  // fields go back, not just the one that was refused.
  expect(read()).toMatchObject({ enable: 0, masterDevice: '' });

  expect(await changeUniformControl([Fyrn3], { enable: 1, masterDevice: B })).toBeUndefined();
  await expect
    .poll(() => readWholeUniformControl()?.advanceCtrl)
    .toContainEqual({ modelId: Fyrn3, enable: 1, masterDevice: B });
  expect(useMultiDeviceSync.getState().isEnabled).toBe(true);
  // The small device has reported too, although it has no uniform control, and is left out.
  expect(readWholeUniformControl()?.advanceCtrl.map(({ modelId }) => modelId)).toEqual([ModelId.Yorv2, Fyrn3]);
});

test('a report about another model does not take back a change that is still under way', async () => {
  const { service } = await startLiveConsole();
  const readOn = () =>
    useMultiDeviceSync.getState().curWorkInfo.advanceCtrl.flatMap(({ modelId, enable }) => (enable ? modelId : []));
  // The delay keeps the request open, so the change is still ahead of the devices when the report
  // about Fyrn3 arrives.
  service.faults.add({ kind: 'delay', endpoint: 'PUT vexhub/project/union-switch', delayMs: 100, times: 1 });
  const change = changeUniformControl([ModelId.Yorv2], { enable: 1 });
  const told = { nodeId: 1, updateTime: Date.now(), advanceCtrl: [{ enable: 1, master: B }] };
  emitReport(A, DeviceReportTag.uniformControlTag, [{ ...told, modelId: Fyrn3 }]);
  // The report names only Fyrn3, yet showing it lays the open change of Yorv2 on top again. Both
  // sides are sorted because the order of the models does not matter here.
  expect(readOn().toSorted()).toEqual([ModelId.Yorv2, Fyrn3].toSorted());
  expect(await change).toBeUndefined();
});

test('of two quick changes the last stays, on the page and with the service', async () => {
  const { service } = await startLiveConsole();
  const endpoint = 'PUT vexhub/project/union-switch';
  // Only the first request is slow. If requests did not wait for each other, it could arrive after
  // the last one and put A back.
  service.faults.add({ kind: 'delay', endpoint, delayMs: 100, times: 1 });
  const first = changeUniformControl([Fyrn3], { enable: 1, masterDevice: A });
  // This one is refused and must take only itself back. The last change gives no enable, so its 1
  // has to come from the first change, which leads to enable 1 with B.
  const other = changeUniformControl([Fyrn3], { masterDevice: 'nobody' });
  const last = changeUniformControl([Fyrn3], { masterDevice: B });
  expect(await Promise.all([first, other, last])).toEqual([undefined, expect.anything(), undefined]);
  const expected = { modelId: Fyrn3, enable: 1, masterDevice: B };
  expect(service.state.projects.flatMap(({ uniformControl }) => uniformControl?.advanceCtrl ?? [])).toContainEqual(
    expected,
  );
  expect(useMultiDeviceSync.getState().curWorkInfo.advanceCtrl).toContainEqual(expected);
});

test('a change that is sent again leaves what another console has changed of another model since', async () => {
  const { service, other, readSent, loseAnswer } = await startLiveConsole();
  const endpoint = 'PUT vexhub/project/union-switch';
  // With no report of the first change, it stays ahead of the devices, so the next request carries
  // Fyrn3 with A until something newer is told.
  service.faults.add({ kind: 'dropReports', endpoint, times: 1 });
  expect(await changeUniformControl([Fyrn3], { enable: 1, masterDevice: A })).toBeUndefined();
  const theirs = { modelId: Fyrn3, enable: 1, masterDevice: B };
  loseAnswer(endpoint, async () => {
    const body = readSent(endpoint).at(-1) as ReturnType<typeof buildOneCtrlMultiRequest>;
    const others = body.advanceCtrl.filter(({ modelId }) => modelId !== Fyrn3);
    other(endpoint, { body: { ...body, advanceCtrl: [...others, theirs] } });
    // The report of the other console gives Fyrn3 a told time that differs from the one noted for
    // the first change, which ends that change. From then on the store holds B.
    await expect.poll(() => useMultiDeviceSync.getState().curWorkInfo.advanceCtrl).toContainEqual(theirs);
  });
  expect(await changeUniformControl([ModelId.Yorv2], { enable: 1 })).toBeUndefined();
  // One request for the first change and two for the second. The body is built anew for each
  // attempt; repeating the old one would bring A back.
  expect(readSent(endpoint)).toHaveLength(3);
  expect(service.state.projects.flatMap(({ uniformControl }) => uniformControl?.advanceCtrl ?? [])).toContainEqual(
    theirs,
  );
});

// Both ways end in the same push, which reads what may have been missed before it builds each
// body.
test.each([
  ['what a page sends at its opening', () => pushUniformControlOnEnter()],
  ['a change of another model', () => changeUniformControl([ModelId.Yorv2], { enable: 1 })],
])('%s leaves what another console has changed while the connection was lost', async (_, act) => {
  const { service, other, readSent, loseAnswer } = await startLiveConsole();
  const endpoint = 'PUT vexhub/project/union-switch';
  const theirs = { modelId: Fyrn3, enable: 1, masterDevice: B };
  loseAnswer(endpoint, () => {
    service.faults.add({ kind: 'dropReports', endpoint });
    const body = readSent(endpoint).at(-1) as ReturnType<typeof buildOneCtrlMultiRequest>;
    const others = body.advanceCtrl.filter(({ modelId }) => modelId !== Fyrn3);
    other(endpoint, { body: { ...body, advanceCtrl: [...others, theirs] } });
    // With the reports dropped, this note is what makes the page read the settings again before
    // the repeated request.
    for (const sn of deviceManager.getDeviceSNList()) deviceManager.noteAllMissed(sn);
  });
  // Until the settings are whole, the push at opening has no body and is cancelled, so the test
  // would have no request to repeat.
  await expect.poll(readWholeUniformControl).toBeDefined();
  await act();
  expect(service.state.projects.flatMap(({ uniformControl }) => uniformControl?.advanceCtrl ?? [])).toContainEqual(
    theirs,
  );
});

test('a change leaves what another console has changed just before, while no report could come', async () => {
  const { service, other } = await startLiveConsole();
  const endpoint = 'PUT vexhub/project/union-switch';
  const theirs = { modelId: Fyrn3, enable: 1, masterDevice: B };
  await expect.poll(readWholeUniformControl).toBeDefined();
  const body = readWholeUniformControl() ?? expect.unreachable();
  service.faults.add({ kind: 'dropReports', endpoint });
  other(endpoint, { body: { ...body, advanceCtrl: [theirs] } });
  // Here the very first request must already have their setting. Without a reading before it, the
  // page would send Fyrn3 as it last knew it.
  for (const sn of deviceManager.getDeviceSNList()) deviceManager.noteAllMissed(sn);
  expect(await changeUniformControl([ModelId.Yorv2], { enable: 1 })).toBeUndefined();
  expect(service.state.projects.flatMap(({ uniformControl }) => uniformControl?.advanceCtrl ?? [])).toContainEqual(
    theirs,
  );
});

test('a change stays until its devices tell of it, whatever those of other models tell before', async () => {
  const { service } = await startLiveConsole();
  service.faults.add({ kind: 'dropReports', endpoint: 'PUT vexhub/project/union-switch' });
  const read = () => useMultiDeviceSync.getState().curWorkInfo.advanceCtrl.find(({ modelId }) => modelId === Fyrn3);
  expect(await changeUniformControl([Fyrn3], { enable: 1, masterDevice: B })).toBeUndefined();
  const tell = (modelId: ModelId, updateTime: number) =>
    emitReport(A, DeviceReportTag.uniformControlTag, [
      { modelId, nodeId: 1, updateTime, advanceCtrl: [{ enable: 0, master: '' }] },
    ]);
  // Only entries of the same model count for the told time, so a newer time for Yorv2 leaves the
  // one noted for Fyrn3 unchanged and its change stays on top.
  tell(ModelId.Yorv2, Date.now());
  expect(read()).toMatchObject({ enable: 1, masterDevice: B });
  expect(readWholeUniformControl()?.advanceCtrl).toContainEqual(read());
  // Another console has switched it off since.
  tell(Fyrn3, Date.now() + 1000);
  expect(read()).toMatchObject({ enable: 0 });
});

test('what another console has switched off is shown as off, also after the clock of the service was set back', async () => {
  const { service } = await startLiveConsole();
  const tell = (updateTime: number, enable: number, master: string) => {
    // Both devices have to tell it. An entry left on one of them with the time of tomorrow would
    // count as the newest and hide the later ones.
    for (const sn of [A, B]) {
      const entries = [{ modelId: Fyrn3, nodeId: 1, updateTime, advanceCtrl: [{ enable, master }] }];
      emitReport(sn, DeviceReportTag.uniformControlTag, entries);
    }
  };
  tell(Date.now() + 86_400_000, 0, '');
  service.faults.add({ kind: 'dropReports', endpoint: 'PUT vexhub/project/union-switch' });
  expect(await changeUniformControl([Fyrn3], { enable: 1, masterDevice: B })).toBeUndefined();
  // This time is a day earlier than the one noted when the service took the change. It still ends
  // the change, because the times are compared for being different, not for being later. Otherwise
  // the change would cover the switching off that comes next.
  tell(Date.now(), 1, B);
  tell(Date.now() + 1000, 0, '');
  const { advanceCtrl } = useMultiDeviceSync.getState().curWorkInfo;
  expect(advanceCtrl.find(({ modelId }) => modelId === Fyrn3)).toMatchObject({ enable: 0 });
});

test('a model that has left the project keeps no other one from being changed', async () => {
  await startLiveConsole();
  const { curWorkInfo } = useMultiDeviceSync.getState();
  const gone = { modelId: Selm1, enable: 1, masterDevice: 'GONE' };
  // No device in the list has this model, so it is filtered out both before the change is shown
  // and before the body is made.
  useMultiDeviceSync.setState({ curWorkInfo: { advanceCtrl: [...curWorkInfo.advanceCtrl, gone] } });
  expect(await changeUniformControl([Fyrn3], { enable: 1, masterDevice: B })).toBeUndefined();
  expect(useMultiDeviceSync.getState().curWorkInfo.advanceCtrl).not.toContainEqual(gone);
});

test('a primary device that has left the project is missed until another is chosen, and bars no other model', async () => {
  const { service, other } = await startLiveConsole();
  const endpoint = 'PUT vexhub/project/union-switch';
  await expect.poll(readWholeUniformControl).toBeDefined();
  const { projectId = '' } = readWholeUniformControl() ?? {};
  const gone = { modelId: Fyrn3, enable: 1, masterDevice: 'GONE' };
  for (const enable of [0, 1]) other(endpoint, { body: { projectId, advanceCtrl: [{ ...gone, enable }] } });
  const readShown = () => useMultiDeviceSync.getState().curWorkInfo.advanceCtrl;
  const readKept = () => service.state.projects.flatMap(({ uniformControl }) => uniformControl?.advanceCtrl ?? []);
  await expect.poll(readShown).toContainEqual(gone);

  await pushUniformControlOnEnter();
  expect(await changeUniformControl([ModelId.Yorv2], { enable: 1 })).toBeUndefined();
  // Models are filtered by their own devices, not by whether their primary device is present, so
  // the setting with 'GONE' is shown and sent on unchanged.
  for (const read of [readShown, readKept]) expect(read()).toContainEqual(gone);
  expect(await changeUniformControl([Fyrn3], { masterDevice: B })).toBeUndefined();
  expect(readKept()).toContainEqual({ ...gone, masterDevice: B });
});

test('there is nothing to send on entering until every online device has told its setting', async () => {
  const refusal = { kind: 'refusal', endpoint: 'GET node/one-ctrl-multiple/config', code: 1 } as const;
  // The refusal is set before the console starts, so that the first loads already meet it and no
  // device has a setting stored.
  const { service } = await startLiveConsole({ prepare: (simulator) => simulator.service.faults.add(refusal) });
  expect(readWholeUniformControl()).toBeUndefined();
  service.faults.clear();
  // A load that was under way may have been refused before this.
  const loadAll = () => Promise.all([A, B, 'SIM25116A'].map((sn) => deviceManager.requestDeviceDataLoad(sn)));
  await expect.poll(() => loadAll().then(readWholeUniformControl)).toBeDefined();

  const key = DeviceStoreKey.oneCtrlMultiStatus;
  deviceManager.markDeviceDataDirty(A, [key]);
  const store = deviceManager.beginLoading(A, [key]);
  // The old value is still in the store, but a reading is due, so it does not count as told.
  // Storing the same value again ends that.
  expect(readWholeUniformControl()).toBeUndefined();
  store({ [key]: deviceManager.getDeviceStoreByKey(A, key) });
  expect(readWholeUniformControl()).toBeDefined();
});

/*
 * Tests when snapshots leave and what they hold, seen from the desk's side. The first tests run on
 * a bench with mocked time: they change the model or tell the manager of a change, then call
 * settle, which gives the desk's state and the requests since the last call. The tests over the
 * network use a simulated service with faults and poll in real time, since they depend on how
 * requests overlap. Both start by letting the first snapshot through, except where a test needs
 * the desk to be absent from the start.
 */
import { describe, expect, test, vi } from 'vitest';
import type { Fault } from '../../../../simulator/faults';
import { claimRun, simulate } from '../../../../tests/support/isolatedRun';
import { A, MAIN } from '../../../../tests/support/showBench';
import { FUNC_KEYS, PUT_SNAPSHOT, startManager, startSnapshotBench } from '../../../../tests/support/snapshotBench';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { DataChangeCommandTag as Tag } from '../../foundation/enums/messages';
import { DeviceReportTag as Report } from '../../foundation/enums/reportTags';
import type { DataChangePayload } from '../../foundation/types/businessSnapshot';
import { EMPTY_BUSINESS_SNAPSHOT } from '../payload/emptySnapshot';
import { DATA_CHANGE_INTERVAL_MS } from './SnapshotSender';

type Bench = ReturnType<typeof startManager>;

const rename = (bench: Bench, name: string) => bench.rename(MAIN, name);

/**
 * Settling once sends the first snapshot, so that a later count of puts covers the test's own
 * changes alone. The state after it is kept as the one to compare with.
 */
async function startLit(options = {}) {
  const bench = startSnapshotBench(options);
  return { ...bench, first: await bench.settle() };
}

// Ten renames of 10 ms each fill an interval of 100 ms, so 30 renames make 3 requests.
test('changes within one interval leave as one request, and a steady stream as one for each interval', async () => {
  const bench = await startLit();
  for (let count = 1; count <= 30; count++) {
    rename(bench, `Name ${count}`);
    await vi.advanceTimersByTimeAsync(DATA_CHANGE_INTERVAL_MS / 10);
  }
  const desk = await bench.settle();
  expect([desk.puts, desk.screens[0]?.name]).toEqual([3, 'Name 30']);
});

// A request that is due still builds a body, but one equal to the last is not sent. That is why a
// change and its reversal cost nothing. The last two rows expect an equal body to leave, which can
// happen only if what was sent has been forgotten.
test.each<[string, number, (bench: Bench) => unknown]>([
  ['a change and its reversal', 0, (bench) => ['Other', 'Main'].map((name) => rename(bench, name))],
  ['the same function keys', 0, ({ tell }) => tell(Tag.funcListTag, FUNC_KEYS)],
  ['the same layers', 0, ({ readLayers, listLayers }) => listLayers(readLayers())],
  ['the habit as the service has it', 0, ({ chooseHabit }) => chooseHabit('default')],
  ['another ordinary page', 0, ({ tell }) => tell(Tag.setIsClearConsoleData, '/screen')],
  ['an interruption', 1, ({ tell }) => tell(Tag.rePutDataChangeTag, undefined)],
  ['a desk that says it is ready', 1, ({ tell }) => tell(Tag.miniConsoleReady, undefined)],
])('after %s the same state leaves %i times', async (_, puts, act) => {
  const bench = await startLit();
  act(bench);
  expect(await bench.settle()).toEqual({ ...bench.first, puts, bound: [], cleared: [] });
});

test("the page's settings reach the keys and the take effect", async () => {
  const { model, tell, settle } = await startLit();
  tell(Tag.lockPanelTag, { enable: 1 });
  model.setEditorModel({ enableSwap: 0, loadToState: RegionFlag.PGM, switchEffect: { type: 0, time: 1200 } });
  const { funcs, additionInfos } = await settle();
  expect(funcs.map(({ state }) => state)).toEqual([0, 0, 0, 1]);
  // The contents are compared as text, so the order of the properties matters here.
  expect([1, 2].map((at) => additionInfos[at]?.content)).toEqual([
    expect.stringContaining('{"type":0,"time":1200},"swapEnable":0'),
    '{"loadToPgm":1}',
  ]);
});

test('a setting that a key has asked for is shown at once, and what is so when the page has not applied it', async () => {
  const { model, manager, settle } = await startLit();
  model.settingsAhead.propose({ enableSwap: 0 });
  manager.startDataChange();
  expect((await settle()).funcs[2]?.state).toBe(0);
  // The answer takes back the proposal while the model still has its old value, so the swap key
  // returns to 1. Nothing else asks for a snapshot here, so the answer has to bring one about.
  model.takeSettingAnswer();
  expect((await settle()).funcs[2]?.state).toBe(1);
});

test('a settings page darkens the desk at once, lets only the function keys through, and gives all back', async () => {
  const bench = await startLit();
  // This rename is still waiting for its interval when the page changes. The dark snapshot takes
  // its place, so one request leaves and not two; the new name shows up once the editor is open
  // again.
  rename(bench, 'Waiting');
  bench.tell(Tag.setIsClearConsoleData, '/device-setting');
  // Checked before any time passes, because the desk must not wait for the interval to go dark.
  expect(bench.service.state.desk.businessSnapshot).toEqual(EMPTY_BUSINESS_SNAPSHOT);
  expect(await bench.settle()).toMatchObject({ puts: 1, screens: [] });

  bench.tell(Tag.lockPanelTag, { enable: 1 });
  expect(await bench.settle()).toMatchObject({ puts: 1, screens: [], presets: [], funcs: { length: 4 } });
  bench.tell(Tag.setIsClearConsoleData, '/editor');
  const desk = await bench.settle();
  expect([desk.puts, desk.screens[0]?.name, desk.layers]).toEqual([1, 'Waiting', bench.first.layers]);
});

// Loading holds back what is due, so that a half-read project does not put out the keys. Closing a
// project lifts this for one snapshot; after that, the change to enableSwap has to wait again
// until loading is over.
test('while the page loads, the desk keeps its lights, but not those of another project', async () => {
  const { first, model, tell, readPresets, readPanel, settle } = await startLit();
  const half = { ...readPanel(), isLoading: true };
  model.setPreset([]);
  model.setPanelModel(half);
  expect(await settle()).toMatchObject({ puts: 0, presets: first.presets });

  tell(Tag.clearPanelBusinessTag, undefined);
  model.setPanelModel(half);
  expect(await settle()).toMatchObject({ puts: 1, presets: [] });
  model.setEditorModel({ enableSwap: 0 });
  expect(await settle()).toMatchObject({ puts: 0 });
  model.setPreset(readPresets());
  model.setPanelModel(readPanel());
  expect(await settle()).toMatchObject({ puts: 1, presets: { length: 6 } });
});

// The desk is absent from the first snapshot on, so this cannot use startLit. The return to the
// editor happens while there is no desk, yet it has to count for the one that comes later.
test('without a desk nothing is sent or bound, and a desk that comes later finds the true page', async () => {
  const { model, tell, settle } = startSnapshotBench();
  tell(Tag.setIsClearConsoleData, '/device-upgrade');
  model.setIsVirtualConsoleReady(false);
  await settle();
  tell(Tag.setIsClearConsoleData, '/editor');
  expect(await settle()).toMatchObject({ puts: 0, bound: [] });
  model.setIsVirtualConsoleReady(true);
  tell(Tag.rePutDataChangeTag, undefined);
  expect(await settle()).toMatchObject({ puts: 1, screens: { length: 5 } });
});

// The function keys are left out just while the desk is being darkened, which was over before this
// desk came. Its first snapshot therefore has them.
test('a desk that comes while a settings page is shown gets its function keys', async () => {
  const { model, tell, settle } = startSnapshotBench();
  model.setIsVirtualConsoleReady(false);
  tell(Tag.setIsClearConsoleData, '/device-setting');
  await settle();
  model.setIsVirtualConsoleReady(true);
  tell(Tag.rePutDataChangeTag, undefined);
  expect(await settle()).toMatchObject({ puts: 1, screens: [], funcs: { length: 4 } });
});

// The created screen is reported after its project was closed and must not reach the desk. The
// later save change brings the function keys back, with the last of them, the lock, still on.
test('nothing of a closed project comes back, and the lock of the desk outlasts it', async () => {
  const { model, tell, device, settle } = await startLit();
  tell(Tag.lockPanelTag, { enable: 1 });
  model.setEngineCommonData(undefined);
  const screen = device(A).screenList[0] ?? expect.unreachable();
  tell(Tag.createdScreenTag, { screen, sn: A, isOnKey: true });
  expect(await settle()).toMatchObject({ ...EMPTY_BUSINESS_SNAPSHOT, puts: 1 });

  tell(Tag.saveTag, { enable: 0 });
  const { presets, funcs, additionInfos } = await settle();
  expect([presets, funcs.at(-1)?.state, additionInfos]).toEqual([[], 1, [{ infoSign: 4, content: '3' }]]);
});

// All reports come without time passing, so they fall into one interval. Freezing changes how keys
// look but not what they do, hence nothing is bound.
test('with 60 devices a thousand reports cost one request', async () => {
  const { service, report, settle } = await startLit({ extraDevices: 55 });
  const devices = Object.values(service.state.devices);
  for (let count = 0; count < 1000; count++) {
    const { baseInfo, screenList } = devices[count % devices.length] ?? {};
    const items = screenList?.map(({ guid }) => ({ guid, freeze: count % 2 }));
    report(Report.screenFreezeTag, items, { sn: baseInfo?.sn });
  }
  expect(await settle()).toMatchObject({ puts: 1, bound: [], screens: { length: 115 } });
});

describe('over the network', () => {
  // Gives two views of the same traffic: names lists what the service carried out, listPuts what
  // the page sent. A request that is delayed or lost shows in the second and not yet, or never, in
  // the first. Waiting for Main at the end matters, as a fault that strikes once would otherwise
  // hit the first snapshot.
  async function connect() {
    const { service, httpUrl } = await simulate(await claimRun());
    const names: (string | undefined)[] = [];
    // Bound before the spy is set, since the spy would otherwise call itself.
    const carryOut = service.carryOut.bind(service);
    vi.spyOn(service, 'carryOut').mockImplementation((command, isLost) => {
      if (command.name === PUT_SNAPSHOT) names.push((command.body as DataChangePayload).screens[0]?.name);
      return carryOut(command, isLost);
    });
    const bench = startManager(() => service.state, `${httpUrl}/vesko/v1/`);
    const send = vi.spyOn(bench.webFetch, 'send');
    // Results and calls have the same index, and a call under way has a result as well, of type
    // incomplete.
    const listPuts = () => send.mock.settledResults.filter((_, at) => send.mock.calls[at]?.[0] === PUT_SNAPSHOT);
    await expect.poll(() => names).toEqual(['Main']);
    return { ...bench, service, names, listPuts };
  }

  test('a slow request is not overtaken, and only the newest state follows it', async () => {
    const bench = await connect();
    bench.service.faults.add({ kind: 'delay', endpoint: PUT_SNAPSHOT, delayMs: 4 * DATA_CHANGE_INTERVAL_MS, times: 1 });
    rename(bench, 'Slow');
    // The slow request has to be under way before the next rename, or both would leave as one.
    await expect.poll(() => bench.listPuts().length).toBe(2);
    rename(bench, 'Skipped');
    rename(bench, 'Newest');
    await expect.poll(() => bench.names).toEqual(['Main', 'Slow', 'Newest']);
  });

  test('a request that is never answered holds up the next state for 2 s, and no longer', async () => {
    const bench = await connect();
    bench.service.faults.add({ kind: 'drop', endpoint: PUT_SNAPSHOT, times: 1 });
    rename(bench, 'Unanswered');
    await expect.poll(() => bench.listPuts().length).toBe(2);
    rename(bench, 'Next');
    // The state that waits leaves after 2 s, well within the 4 s given to this poll.
    await expect.poll(() => bench.names, { timeout: 4000 }).toEqual(['Main', 'Next']);
    rename(bench, 'Last');
    await expect.poll(() => bench.names).toEqual(['Main', 'Next', 'Last']);
  });

  test('a request that the service carries out after a newer one does not leave its old state on the desk', async () => {
    const bench = await connect();
    // The delay of 3 s is longer than the 2 s that the sender waits. Newest therefore leaves
    // first, Slow is carried out after it, and Newest has to be sent once more.
    bench.service.faults.add({ kind: 'delay', endpoint: PUT_SNAPSHOT, delayMs: 3000, times: 1 });
    rename(bench, 'Slow');
    await expect.poll(() => bench.listPuts().length).toBe(2);
    rename(bench, 'Newest');
    // Newest is already last before Slow arrives, so the poll has to look for both.
    const isNewest = () => bench.names.includes('Slow') && bench.names.at(-1) === 'Newest';
    await expect.poll(isNewest).toBe(true);
    expect(bench.names).toEqual(['Main', 'Newest', 'Slow', 'Newest']);
  });

  test.each<Fault>([{ kind: 'refusal', code: 1 }, { kind: 'httpStatus', status: 502 }, { kind: 'disconnect' }])(
    'after a $kind the state goes again, though nothing changes any more',
    async (fault) => {
      const bench = await connect();
      bench.service.faults.add({ ...fault, endpoint: PUT_SNAPSHOT, times: 1 });
      rename(bench, 'Lost');
      // Depending on the fault, the promise may resolve or reject; either way the request is over.
      await expect.poll(() => bench.listPuts()[1]?.type).toMatch(/fulfilled|rejected/);
      // Checked at once and not polled, to catch the moment before the state is sent again. No
      // rename follows, so the repeat has to come from the sender.
      expect(bench.names).toEqual(['Main']);
      await expect.poll(() => bench.names).toEqual(['Main', 'Lost']);
    },
  );
});

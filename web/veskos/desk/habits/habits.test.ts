/*
 * Runs the habit code against a simulated service and compares what that service holds with the
 * lists in the desk's stores. Every test starts with openHabit, which fills the stores and starts
 * followBusinessLists, so a change goes from dropInHabit or a layout function to the service, is
 * read back into the chosen habit, and reaches the lists through the watchers. Faults such as
 * refusals, delays and lost answers are planted before the call that should meet them. The stores
 * are shared by all tests, so each test has to begin from their initial state and stop the
 * watchers that it started.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { A, B } from '../../../../tests/support/showBench';
import type { Body } from '../../api/contract/index';
import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';
import { deviceManager } from '../../device/core/DeviceManager';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory as Area } from '../../foundation/enums/keyArea';
import { VirtualConsoleTag } from '../../foundation/enums/messages';
import { LayerSourceType, LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { KeyPositionBinding } from '../../foundation/types/deskConfig';
import type { KeyButton } from '../../foundation/types/deskKeys';
import { loadDeviceInputList } from '../areas/loadSourceItems';
import { getDeskAddressee } from '../configuration/deskAddressee';
import { selectHabitConfig } from '../configuration/selectedHabit';
import { NULL_BINDING_ENTRY, VIRTUAL_ORLANMINI_DEVICE } from '../constants';
import { pushFullBusinessData } from '../feeders/businessFeed';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { crossWindowMessenger } from '../windows/windowMessengers';
import { type BatchBindValues, planBatchBind } from './batchBind';
import { followBusinessLists, selectSwitcher } from './followBusinessLists';
import { acceptsInHabit, dropInHabit } from './habitDrops';
import { clearObjects, emptyAreaBinding, layOnKeys, layOutAnew, toObjectRef } from './habitEdits';

const read = () => useConsoleConfigStore.getState();

// The second argument replaces the state instead of merging it, so that no field of an earlier
// test survives. CustomConfigStore and OrlanMiniControlModel are not reset here, so a test that
// fills one of them has to empty it when it ends.
beforeEach(() => {
  useBizModelStore.setState(useBizModelStore.getInitialState(), true);
  useConsoleConfigStore.setState(useConsoleConfigStore.getInitialState(), true);
});

/** Opens the second habit of the desk's configuration, as an operator who lays it out. */
async function openHabit(consoleType = ConsoleType.orlan) {
  const live = await startLiveConsole();
  useConsoleConfigStore.setState({ consoleType });
  const { service } = live;
  const habit = service.state.desk.habits.find(({ defaultHabit }) => !defaultHabit);
  if (!habit) return expect.unreachable();
  // The habit starts without bindings in the page. They come in with the first reading that
  // follows a change.
  useConsoleConfigStore.setState({ selectedHabitConfig: { ...habit, keyPositions: [] } });
  // The project's objects have to be in the model store before the lists are followed, as
  // followBusinessLists lists them at once.
  await pushFullBusinessData();
  // followBusinessLists starts here and returns its stop function, which runs at the end of the
  // test. Otherwise its watchers would react to the store resets of the next test.
  onTestFinished(followBusinessLists());
  // Gives one text for each object that has keys, such as "Opening: 1,5" for the keys 1 and 5.
  // Objects without a key yield an empty array, which flatMap drops.
  const listKeys = (field: 'screenListModel' | 'inputListModel' | 'presetListModel') =>
    read()[field].flatMap(({ name, keyPosition }) => (keyPosition.length > 0 ? `${name}: ${keyPosition}` : []));
  return { ...live, listKeys, presets: read().presetListModel };
}

/**
 * Builds just the fields of a key that these tests need, hence the cast.
 */
const keyAt = (keyIndex: number, areaType = Area.preset) => ({ areaType, areaFixId: 4, keyIndex }) as KeyButton;

test('what is laid on keys and taken off again is so on the service, and in the lists', async () => {
  const { listKeys, presets, service } = await openHabit();
  const [opening, keynote] = presets;
  if (!opening || !keynote) return expect.unreachable();
  const listPresets = () => listKeys('presetListModel');

  // A preset carries the area of presets, which differs from the screen area of this key, so the
  // key refuses it.
  expect(acceptsInHabit(opening, keyAt(5, Area.screen))).toBe(false);
  // Each drop is awaited before the next one. An object may lie on several keys, so laying it on
  // key 5 does not take it from key 1.
  for (const position of [1, 5]) expect(await dropInHabit(opening, keyAt(position), undefined)).toBe(true);
  expect(listPresets()).toEqual(['Opening: 1,5']);

  // The unbinding entry is accepted where findObjectOnKey finds something. Opening lies on key 1,
  // and nothing lies on key 2.
  expect([1, 2].map((position) => acceptsInHabit(NULL_BINDING_ENTRY, keyAt(position)))).toEqual([true, false]);
  await dropInHabit(NULL_BINDING_ENTRY, keyAt(1), undefined);
  expect(listPresets()).toEqual(['Opening: 5']);

  // The order of the argument decides the keys: Keynote gets 1 and Opening gets 2, and Opening's
  // former key 5 is given up. The list keeps the project's own order, so Opening is still named
  // first.
  await layOutAnew(Area.preset, [keynote, opening]);
  expect(listPresets()).toEqual(['Opening: 2', 'Keynote: 1']);
  await clearObjects(Area.preset, [toObjectRef(opening, Area.preset)]);
  expect(listPresets()).toEqual(['Keynote: 1']);
  // The presets were read when the habit was opened and carry outdated keys. That does no harm, as
  // the request names objects by id and not by key.
  await emptyAreaBinding(Area.preset, presets);
  expect(service.state.desk.keyPositions).toEqual([]);
  expect(listPresets()).toEqual([]);
});

test('a refused change leaves the keys as they were', async () => {
  const { listKeys, presets, service } = await openHabit();
  const [opening] = presets;
  if (!opening) return expect.unreachable();
  await dropInHabit(opening, keyAt(1), undefined);
  const endpoint = 'POST vexhub/video-station/position/singleBinding';
  // Just one request is refused, so a repetition would succeed. The result false thus also shows
  // that a refusal is not answered with another attempt.
  service.faults.add({ kind: 'refusal', code: 77, message: 'no', endpoint, times: 1 });
  expect(await dropInHabit(opening, keyAt(2), undefined)).toBe(false);
  expect(listKeys('presetListModel')).toEqual(['Opening: 1']);
});

test('of two objects that are laid on a key quickly, the last stays there', async () => {
  const { listKeys, presets, service } = await openHabit();
  const endpoint = 'POST vexhub/video-station/position/singleBinding';
  // Holds up the first request alone. If both were sent at once, Keynote would arrive first and
  // Opening would replace it. The queue in habitEdits sends the second after the first is done.
  service.faults.add({ kind: 'delay', endpoint, delayMs: 100, times: 1 });
  await Promise.all(presets.slice(0, 2).map((preset) => dropInHabit(preset, keyAt(1), undefined)));
  expect(listKeys('presetListModel')).toEqual(['Keynote: 1']);
});

test('an object whose answer is lost does not take its key back from what another console has laid there since', async () => {
  const { listKeys, presets, other, readSent, loseAnswer } = await openHabit();
  const [opening, keynote] = presets;
  if (!opening || !keynote) return expect.unreachable();
  const endpoint = 'POST vexhub/video-station/position/singleBinding';
  // While the answer is lost, another console lays Keynote on the same key with an otherwise equal
  // body. The repetition first reads the key, finds an object that is neither Opening nor what lay
  // there before, and gives up, so the drop reports false.
  loseAnswer(endpoint, () => {
    const body = readSent(endpoint).at(-1) as Body<typeof endpoint>;
    const businessObjects = body.businessObjects.map((object) => ({ ...object, id: String(keynote.id) }));
    other(endpoint, { body: { ...body, businessObjects } });
  });
  expect(await dropInHabit(opening, keyAt(1), undefined)).toBe(false);
  expect(listKeys('presetListModel')).toEqual(['Keynote: 1']);
  // This time nobody else interferes. Keynote was on the key when the drop began, so both it and
  // Opening are expected there, and the repetition goes ahead.
  loseAnswer(endpoint, () => {});
  expect(await dropInHabit(opening, keyAt(1), undefined)).toBe(true);
  expect(listKeys('presetListModel')).toEqual(['Opening: 1']);
});

test.for([
  ['preset whose request was lost is laid on its key', Area.preset, 'disconnect', true],
  ['source whose request was lost is laid on its key', Area.input, 'disconnect', true],
  ['preset leaves what another console has laid there since', Area.preset, 'cutOff', false],
  ['source leaves what another console has laid there since', Area.input, 'cutOff', false],
] as const)('while another habit is shown, a %s', async ([, area, fate, isLaid]) => {
  const { presets, service, other, readSent, loseAnswer } = await openHabit();
  // The sources have to be loaded for the rows that use the input area, which take their three
  // objects from inputListModel.
  await loadDeviceInputList(A, Tab.InputSource);
  const [own, theirs, earlier] = area === Area.preset ? presets : read().inputListModel;
  const { selectedHabitConfig: habit } = read();
  if (!own || !theirs || !earlier || !habit) return expect.unreachable();
  // A third object occupies the key beforehand. When the request is lost, the repetition finds it
  // still there, and must recognise it as the one to be replaced and not as a newcomer.
  await dropInHabit(earlier, keyAt(1, area), undefined);
  const endpoint = 'POST vexhub/video-station/position/singleBinding';
  if (fate === 'disconnect') service.faults.add({ kind: fate, endpoint, times: 1 });
  else
    loseAnswer(endpoint, () => {
      const body = readSent(endpoint).at(-1) as Body<typeof endpoint>;
      const businessObjects = body.businessObjects.map((object) => ({ ...object, id: String(theirs.id) }));
      other(endpoint, { body: { ...body, businessObjects } });
    });
  const answer = dropInHabit(own, keyAt(1, area), undefined);
  // Switches the habit while the drop is under way. The shown habit now has no keys, so the
  // repetition can rely neither on the page's lists nor on the chosen habit, and has to read the
  // habit that its own body names.
  useConsoleConfigStore.setState({ selectedHabitConfig: { ...habit, id: habit.id + 1, keyPositions: [] } });
  expect(await answer).toBe(isLaid);
  // Looks at the service, because the page's lists now belong to the other habit. One object alone
  // may remain on key 1, so the earlier one must have left in both outcomes.
  const lying = service.state.desk.keyPositions.filter(({ positions }) => positions?.includes(1));
  expect(lying.map(({ businessId }) => businessId)).toEqual([isLaid ? own.id : theirs.id]);
});

test('an object whose answer is lost is not laid again while nobody can tell what lies on its key', async () => {
  const { service, presets, readSent, loseAnswer } = await openHabit();
  const [opening] = presets;
  if (!opening) return expect.unreachable();
  const endpoint = 'POST vexhub/video-station/position/singleBinding';
  // The reading that precedes a repetition is refused as well. layOnKey then returns that failure
  // instead of sending, so the endpoint sees a single request.
  loseAnswer(endpoint, () =>
    service.faults.add({ kind: 'refusal', code: 77, endpoint: 'GET vexhub/video-station/habit/positions' }),
  );
  expect(await dropInHabit(opening, keyAt(1), undefined)).toBe(false);
  expect(readSent(endpoint)).toHaveLength(1);
});

test('what is laid on the keys of a small console stays there when another desk is chosen at once', async () => {
  const { presets, service } = await openHabit(ConsoleType.orlanmini);
  const MINI = 'SIM29711A';
  const { desk } = service.state.devices[MINI] ?? {};
  const [habit] = desk?.habits ?? [];
  if (!habit) return expect.unreachable();
  useConsoleConfigStore.setState({
    orlanminiSelectedSn: MINI,
    selectedHabitConfig: { ...habit, keyPositions: [] },
  });
  const tell = vi.spyOn(crossWindowMessenger, 'sendMessageToVesko');
  const endpoint = 'POST vexhub/video-station/position/singleBinding';
  // The delay keeps the second change waiting in the queue while the other desk is chosen. It must
  // still go to the small console, as the addressee is noted when the change is made and not when
  // its turn comes.
  service.faults.add({ kind: 'delay', endpoint, delayMs: 100, times: 1 });
  const laid = presets.slice(0, 2).map((preset, place) => dropInHabit(preset, keyAt(place + 1), undefined));
  useConsoleConfigStore.setState({ orlanminiSelectedSn: VIRTUAL_ORLANMINI_DEVICE.sn });
  expect(await Promise.all(laid)).toEqual([true, true]);
  // Without an argument this reads the small console's own desk. Both keys must be there, and the
  // desk of the service itself must stay empty.
  const listKeys = (of = service.state.devices[MINI]?.desk) => of?.keyPositions.flatMap(({ positions }) => positions);
  expect([listKeys(), listKeys(service.state.desk)]).toEqual([[1, 2], []]);
  // Each of the two changes reads the keys again and tells the main page about them once. The
  // message has to name the console that was changed, not the one chosen since.
  const told = tell.mock.calls.filter(([{ tag }]) => tag === VirtualConsoleTag.habitPositionsTag);
  expect(told).toMatchObject([[{ data: { miniSn: MINI } }], [{ data: { miniSn: MINI } }]]);
});

test('keys that cannot be read after a change are read again, also for the live desk', async () => {
  const { listKeys, presets, service } = await openHabit();
  const [opening] = presets;
  const { selectedHabitConfig: habit } = read();
  if (!opening || !habit) return expect.unreachable();
  useConsoleConfigStore.setState({ activeHabitConfig: habit });
  const endpoint = 'GET vexhub/video-station/habit/positions';
  // Two readings fail, so the one right after the change brings nothing and a later one has to
  // succeed. The change itself has worked, which is why the drop still gives true while the list
  // is empty.
  service.faults.add({ kind: 'refusal', code: 77, message: 'no', endpoint, times: 2 });
  expect(await dropInHabit(opening, keyAt(1), undefined)).toBe(true);
  expect(listKeys('presetListModel')).toEqual([]);
  await expect.poll(() => listKeys('presetListModel')).toEqual(['Opening: 1']);
  await expect.poll(() => read().activeHabitConfig?.keyPositions).toMatchObject([{ positions: [1] }]);
});

test('keys that are read for one project never come to those of the next', async () => {
  const { presets, service, answer } = await openHabit();
  const [opening] = presets;
  const { selectedHabitConfig: habit } = read();
  if (!opening || !habit) return expect.unreachable();
  await dropInHabit(opening, keyAt(1), undefined);
  const endpoint = 'GET vexhub/video-station/habit/positions';
  // Starts a reading of keys in project PRJ1, and moves to another project before its answer
  // comes. Gives the keys that the chosen habit has once both readings are over.
  const readLate = async (change: () => Promise<unknown>) => {
    useBizModelStore.setState({ engineData: { identify: 'PRJ1' } });
    service.faults.add({ kind: 'delay', endpoint, delayMs: 300, times: 1 });
    // Earlier calls are forgotten, so that the poll below waits for the delayed reading itself.
    // Switching before that request is out would not test a late answer.
    answer.mockClear();
    const isRead = change();
    await expect.poll(() => answer.mock.calls.some(([{ name }]) => name === endpoint)).toBe(true);
    useBizModelStore.setState({ engineData: { identify: 'other' } });
    useConsoleConfigStore.setState({ selectUsedConfigId: undefined });
    await selectHabitConfig(habit.id);
    await isRead;
    return read().selectedHabitConfig?.keyPositions;
  };
  // Key 1 is bound in PRJ1, so its late answer is not empty. An empty result shows that it was
  // dropped. The second call checks the same for a reading that starts with the choice of a habit.
  expect(await readLate(() => dropInHabit(opening, keyAt(2), undefined))).toEqual([]);
  useConsoleConfigStore.setState({ selectUsedConfigId: undefined });
  expect(await readLate(() => selectHabitConfig(habit.id))).toEqual([]);
});

test('an object waits for a key no longer once it is deleted or its project closed, as others may have its id', async () => {
  const { presets } = await openHabit();
  onTestFinished(() => CustomConfigStore.setState({ waitBindList: [] }));
  const [opening, ...others] = presets;
  if (!opening) return expect.unreachable();
  const pick = [opening];
  CustomConfigStore.setState({ waitBindList: pick });
  useBizModelStore.setState({ presetListModel: [{ ...opening, name: 'Overture' }, ...others] });
  // A renamed object has the same id and type, so it still counts as there. Comparing by identity
  // shows that the waiting list was not even replaced.
  expect(CustomConfigStore.getState().waitBindList).toBe(pick);
  useBizModelStore.setState({ presetListModel: others });
  // The preset is gone for one step and then returns with its id. The pick was dropped at the
  // first step and must not come back.
  useBizModelStore.setState({ presetListModel: presets });
  expect(CustomConfigStore.getState().waitBindList).toEqual([]);

  CustomConfigStore.setState({ waitBindList: pick });
  // The presets stay the same here, so the pick is dropped because of the new project alone.
  useBizModelStore.setState({ engineData: { identify: 'other' } });
  expect(CustomConfigStore.getState().waitBindList).toEqual([]);
});

test('a row of objects lies on keys with equal gaps, and the question names those that are taken', async () => {
  const { listKeys, presets } = await openHabit();
  // Takes the second and third presets. An interval of 1 leaves one key free between them, so they
  // lie on 4 and 6.
  const values: BatchBindValues = { device: B, areaType: [Area.preset], begin: 2, end: 3, beginPos: 4, interval: 1 };
  const plan = planBatchBind(values);
  expect(plan).toMatchObject({ size: presets.length, takenCount: 0, isPossible: true });
  await layOnKeys(plan.areaType, plan.originId, plan.placed);
  expect(listKeys('presetListModel')).toEqual(['Keynote: 4', 'Panel talk: 6']);

  // The keys 4 and 6 are taken by now. Without a gap the row covers 4 and 5, or 3 to 5 for three
  // objects, and meets one taken key each time. From 65533 the second object lies on 65535, which
  // is still possible. From 65534 it would need 65536, which is not.
  for (const [change, result] of [
    [{ interval: 0 }, { takenCount: 1 }],
    [{ begin: 1, end: 3, beginPos: 3, interval: 0 }, { takenCount: 1 }],
    [{ beginPos: 65_533 }, { isPossible: true }],
    [{ beginPos: 65_534 }, { isPossible: false }],
    [{ begin: 3, end: 2 }, { isPossible: false }],
    [{ areaType: [Area.input, Tab.InputSource] as const }, { size: 0, isPossible: false }],
    [
      { areaType: [Area.input, Tab.InputSource] as const, device: A },
      { originId: A, isPossible: true },
    ],
  ] as const) {
    expect(planBatchBind({ ...values, ...change }), JSON.stringify(change)).toMatchObject(result);
  }
});

test('a source lies on a key of its device and kind only', async () => {
  const { listKeys } = await openHabit();
  await loadDeviceInputList(A, Tab.InputSource);
  const [camera] = read().inputListModel;
  const { selectedHabitConfig: habit, selectDeviceSn } = read();
  if (!camera || !habit) return expect.unreachable();
  // The bindings are filtered by the chosen device, so the rows below mean something only while
  // that is A.
  expect(selectDeviceSn).toBe(A);
  const binding = {
    businessId: camera.id,
    businessType: Area.input,
    businessDetailType: LayerSourceType.input,
    positions: [3],
    originId: A,
    projectId: 'PRJ1',
    habitId: habit.id,
    hide: 0,
  } satisfies KeyPositionBinding;
  // The first row is a binding that fits. Each of the others spoils one field, the project, the
  // device or the kind, and the source must lose its key.
  for (const [change, keys] of [
    [{}, [`${camera.name}: 3`]],
    [{ projectId: '' }, []],
    [{ originId: B }, []],
    [{ businessDetailType: LayerSourceType.BKG }, []],
  ] as const) {
    // The watcher lists the objects anew as soon as the habit is set, so the result can be read
    // without waiting.
    useConsoleConfigStore.setState({ selectedHabitConfig: { ...habit, keyPositions: [{ ...binding, ...change }] } });
    expect(listKeys('inputListModel'), JSON.stringify(change)).toEqual(keys);
  }
});

test('the kinds of sources are those of the chosen device, which may be of another model than the first', async () => {
  await openHabit();
  // Gives B a description of its own, so that its kinds of sources differ from those of A.
  deviceManager.changeDeviceSection(B, DeviceStoreKey.xml, () => describedBy({}));
  const listKinds = (sn: string) => {
    selectSwitcher(sn);
    return read().signalTypeList;
  };
  expect(listKinds(A)).toContain(Tab.Bkg);
  expect(listKinds(B)).toEqual([Tab.InputSource, Tab.Screen]);
});

test('a small desk shows logos among the pictures, unless it has keys for them', async () => {
  await openHabit(ConsoleType.orlanmini);
  useConsoleConfigStore.setState({ orlanminiSelectedSn: 'MINI' });
  expect(getDeskAddressee()).toEqual({ sn: 'MINI' });
  const listPictures = () => read().inputSourceMapModel[Tab.Gallery]?.map(({ type }) => type) ?? [];
  // Nothing is known yet about what this console supports, so the logos are added to the gallery.
  expect(listPictures()).toContain(LayerSourceType.Logo);
  const SupportModules = { Enum: [{ Value: Area.logo }] };
  // The watcher of miniFeatureXmlMap builds the map again. The logos leave the gallery, while the
  // pictures that belong there stay.
  useBizModelStore.setState({ miniFeatureXmlMap: { MINI: { SupportModules } } });
  expect(listPictures()).toContain(LayerSourceType.BKG);
  expect(listPictures()).not.toContain(LayerSourceType.Logo);
});

test('the keys of a small desk get the objects of the switcher that it works, whichever was chosen before', async () => {
  await openHabit();
  const bindTo = (deviceSn: string) =>
    OrlanMiniControlModel.setState({ miniBindingConfigMap: { MINI: { switcherBinding: { deviceSn } } } });
  onTestFinished(() => OrlanMiniControlModel.setState({ miniBindingConfigMap: {} }));
  bindTo(B);
  // The desk is not a small one yet, so the binding to B has no say and A stays chosen.
  useConsoleConfigStore.setState({ orlanminiSelectedSn: 'MINI', selectDeviceSn: A });
  expect(read().selectDeviceSn).toBe(A);
  useConsoleConfigStore.setState({ consoleType: ConsoleType.orlanmini });
  expect(read().selectDeviceSn).toBe(B);
  // A new binding alone moves the choice, with no change of the desk or the console.
  bindTo(A);
  expect(read().selectDeviceSn).toBe(A);
});

test('another project begins with the sources of its own first device', async () => {
  await openHabit();
  const { deviceListModel } = useBizModelStore.getState();
  useConsoleConfigStore.setState({ selectDeviceSn: B });
  // A new array with the same devices runs the watcher, but B is still listed and the project is
  // the same, so the choice stays.
  useBizModelStore.setState({ deviceListModel: [...deviceListModel] });
  expect(read().selectDeviceSn).toBe(B);
  // The choice is dropped with the project, although B is listed here too, and the first device
  // takes its place.
  useBizModelStore.setState({ engineData: { identify: 'other' } });
  expect(read().selectDeviceSn).toBe(A);
});

test('after a reload, the main page is asked for the sources of the chosen device, also for those of all kinds', async () => {
  const listeners: ((message: object) => void)[] = [];
  const desktopBridge = {
    msg(_channel: string, listener: (message: object) => void) {
      listeners.push(listener);
      return () => {};
    },
    getBrowserWindow: async () => 1,
    sendTo: vi.fn(async () => {}),
  };
  // The bridge has to be there before openHabit, as followBusinessLists starts to listen for
  // messages of the main page.
  vi.stubGlobal('window', Object.assign(globalThis.window ?? {}, { desktopBridge }));
  onTestFinished(() => void vi.unstubAllGlobals());
  await openHabit();
  useConsoleConfigStore.setState({ selectDeviceSn: B });
  // Choosing B has already sent requests. They are cleared, so that just those after the reload
  // count.
  desktopBridge.sendTo.mockClear();
  for (const listener of listeners) listener({ tag: VirtualConsoleTag.pcVeskoReload });
  const data = { sn: B, signalType: Tab.InputSource };
  // Sending is asynchronous, hence the poll. The third argument of sendTo is the message, and
  // other messages or another order do not matter.
  await expect
    .poll(() => desktopBridge.sendTo.mock.calls.map((call: unknown[]) => call[2]))
    .toEqual(
      expect.arrayContaining([
        { tag: VirtualConsoleTag.changeDeviceTag, data },
        { tag: VirtualConsoleTag.changeBatchBindDeviceTag, data },
      ]),
    );
});

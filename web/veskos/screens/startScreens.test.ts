/*
 * Runs the screens against a simulated service and checks that the stores come to hold what the
 * service holds. Changes are made through `other`, as a second console would make them, or
 * directly in the service, and the page has to learn of them from reports or by asking again. For
 * the long stories no expected values are written down: `askService` questions the service itself
 * and `untilTrue` polls until the stores agree. Other tests broadcast reports by hand to try
 * partial, misdirected, early and lost ones. Each test starts a live page of its own.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { untilLoaded } from '../../../tests/support/livePage';
import { emitReport } from '../../../tests/support/liveReports';
import { findRow, findScreen, startLiveScreens } from '../../../tests/support/liveScreens';
import { readShare } from '../../../tests/support/readShare';
import { isEqual } from '../../common/isEqual';
import { useLedScreenStore } from '../api/stores/ledScreenStore';
import { useProjectDeviceStore } from '../api/stores/projectDevices';
import { closeProject, openProject } from '../device/project/projectActions';
import { SubcardOnlineState } from '../foundation/enums/cards';
import { DeviceReportTag as Tag } from '../foundation/enums/reportTags';
import { ScreenListOperationType, ScreenType } from '../foundation/enums/screen';
import { readDeviceScreenList } from '../foundation/stores/readDeviceSections';
import { useEditorStore } from '../layers/layerEditorStore';
import { compareNormalScreens } from './model/groupScreenShares';
import { fetchAllScreenList } from './model/loadScreens';
import { readScreen, useScreenStore } from './stores/screenStore';

// Vitest lifts this call above the imports, so the modules under test already get the mocked
// logger when they load.
vi.mock('../foundation/logging/logger');

const [A, B, BOX] = ['SIM30006A', 'SIM30006B', 'SIM25116A'];
/**
 * A guid here is a serial number followed by a number on that device. `NEW` is used for the screen
 * that the first story creates, so that story depends on the guid the service hands out next;
 * `SUPER` depends on it in the same way.
 */
const [MAIN, LEFT, AUX, RIGHT, LED, NEW] = [`${A}-1`, `${A}-2`, `${A}-3`, `${B}-2`, `${BOX}-1`, `${A}-5`];
const SUPER = 'super-1';
const { add, remove } = ScreenListOperationType;
const HD = { x: 0, y: 0, width: 1920, height: 1080 };
const WALL = { guidList: [LED], list: [] };

type Page = Awaited<ReturnType<typeof startLiveScreens>>;
/**
 * The result of a step is not awaited. A step must therefore have changed the service by the time
 * it returns, because the service is questioned right after it.
 */
type Step = (page: Page) => unknown;

const projectId = () => useProjectDeviceStore.getState().project?.identify ?? '';

/**
 * Takes from the stores the same three lists, under the same names, as `askService` gives, so that
 * the two results can be compared as a whole.
 */
function readLoaded() {
  const { normalScreenList, superScreenList } = useScreenStore.getState();
  return { normalScreenList, superScreenList, ledScreenList: useLedScreenStore.getState().ledScreenList };
}

/**
 * These are the lists that the page and the editor work with. They are compared between a page
 * that followed reports and one that has just loaded, and the service is not asked for them.
 */
function readDerived() {
  const { allScreen, screenList } = useScreenStore.getState();
  const { screenListModel, screenEditSelectEdit } = useEditorStore.getState();
  return { allScreen, screenList, screenListModel, selected: screenEditSelectEdit.selectScreenslist };
}

/** Gives what the service would answer now. */
function askService({ other }: Page) {
  const query = { projectId: projectId() };
  // `toEqual` minds the order of a list, so the reply is sorted by the rule that the page itself
  // uses. `toSorted` makes a new array and leaves the reply as it was.
  const normalScreenList = other('GET vexhub/screen/normal-screen', { query }).list.toSorted(compareNormalScreens);
  // The topology request names no project, unlike the other two. Its answer is therefore cut down
  // to the shares whose guid is among the project's normal screens.
  return {
    normalScreenList,
    superScreenList: other('GET vexhub/screen/super-screen', { query }).list,
    ledScreenList: other('GET vexhub/screen/topology').filter((share) =>
      normalScreenList.some(({ guid }) => guid === share.guid),
    ),
  };
}

/**
 * The service is asked once, when this is called, and only the stores are polled. A change made in
 * the service after the call would not be part of what is waited for.
 */
const untilTrue = (page: Page, what?: string) => expect.poll(readLoaded, { message: what }).toEqual(askService(page));

/**
 * Only the position moves by `x`; the crop stays at the full HD picture. With 0 for one device and
 * 1920 for the next, the two outputs lie side by side and cover 3840 px.
 */
const place = (sn: string, interfaceId: number, x: number) => ({
  sn,
  mosaic: { outputs: [{ interfaceId, pos: { ...HD, x }, crop: HD }] },
});

// biome-ignore format: one request a line
const STORIES: Record<string, Step[]> = {
  'screens and their groups come and go': [
    ({ other }) => other('POST vexhub/screen/normal-create', { body: { snList: [A, B], name: 'Bridge', type: ScreenType.null } }),
    ({ other }) => other('PUT vexhub/screen/mosaic', { body: [{ guid: NEW, mosaicList: [place(A, 103, 0), place(B, 103, 1920)] }] }),
    ({ other }) => other('POST vexhub/screen/normal-update-name', { body: { guid: NEW, name: 'Arch' } }),
    ({ other }) => other('POST vexhub/screen/super-create', { body: { guidList: [NEW, LEFT, RIGHT], name: 'Stage' } }),
    ({ other }) => other('POST vexhub/screen/super-update-name', { body: { guid: SUPER, name: 'Hall' } }),
    ({ other }) => other('POST vexhub/screen/super-update', { body: { guid: SUPER, list: [{ operationType: add, normalScreenGuidList: [MAIN] }] } }),
    ({ other }) => other('POST vexhub/screen/normal-update', { body: { guid: NEW, list: [{ operationType: remove, snList: [A] }] } }),
    ({ other }) => other('POST vexhub/screen/normal-update', { body: { guid: RIGHT, list: [{ operationType: add, snList: [A] }] } }),
    ({ other }) => other('POST vexhub/screen/normal-update', { body: { guid: LEFT, list: [{ operationType: remove, snList: [A] }, { operationType: add, snList: [B] }] } }),
    ({ other }) => other('POST vexhub/screen/normal-delete', { body: { guidList: [NEW, RIGHT] } }),
    ({ other }) => other('POST vexhub/screen/super-delete', { body: { guidList: [SUPER] } }),
    ({ other }) => other('PUT screen/create', { sn: B, body: { name: 'Spare' } }),
    ({ other }) => other('POST vexhub/screen/super-create', { body: { guidList: [AUX], name: 'Alone' } }),
    ({ other }) => other('POST vexhub/screen/normal-delete', { body: { guidList: [AUX] } }),
    ({ other }) => other('POST vexhub/screen/super-create', { body: { guidList: [MAIN], name: 'Last' } }),
    ({ other }) => other('POST vexhub/screen/normal-update-name', { body: { guid: MAIN, name: 'Centre' } }),
  ],
  'a show runs': [
    ({ other }) => other('POST vexhub/screen/freeze', { body: { freeze: 1, screenGuidList: [MAIN, LEFT] } }),
    ({ other }) => other('POST vexhub/screen/ftb', { body: { ftb: { enable: 1, time: 500 }, screenGuidList: [MAIN, LED] } }),
    ({ other }) => other('POST vexhub/screen/freeze', { body: { freeze: 1, screenGuidList: [LED] } }),
    ({ other }) => other('POST vexhub/screen/pgm-edit', { body: [{ screenGuid: RIGHT, pgmEdit: 1 }] }),
    ({ other }) => other('POST vexhub/screen/audio', { body: [{ screenGuid: MAIN, audio: { volume: 7, isMute: 1, source: [] } }] }),
    ({ other }) => other('PUT layers/template/select', { sn: B, body: { guid: RIGHT, templateId: 1, templateType: 0, moduleType: 1, sceneType: 4 } }),
  ],
  'outputs are set up': [
    ({ other }) => other('PUT vexhub/screen/mosaic/feather', { body: [{ guid: MAIN, mosaicList: [{ sn: B, mosaic: { outputs: [{ interfaceId: 101, feather: [{ type: 2, enable: 1, gamma: 22, width: 90 }] }] } }] }] }),
    ({ other }) => other('POST vexhub/screen/edge-fusion-mode', { body: [{ guid: MAIN, enable: 1, mode: 1 }] }),
    ({ other }) => other('POST vexhub/screen/edge-fusion-flag', { body: [{ guid: MAIN, enable: 1, color: { R: 1, G: 2, B: 3 } }] }),
    ({ other }) => other('POST vexhub/screen/edge', { body: { guid: LEFT, reqScreenEdge: [{ edge: { enable: 1, width: 4, height: 5 } }] } }),
    ({ other }) => other('POST vexhub/screen/physical-size', { body: { guid: MAIN, reqScreenPhysicalSize: [{ physicalSize: { enable: 1, width: 960, height: 540 } }] } }),
    ({ other }) => other('PUT screen/thumb-timing', { sn: A, guid: MAIN, body: [{ screenId: 1, thumbTiming: { width: 1280, height: 720, frame: 60 } }] }),
    ({ other }) => other('PUT screen/test-pattern', { sn: B, body: [{ screenId: 2, testPattern: { enable: 1 } }] }),
    ({ other }) => other('PUT screen/image-quality', { sn: A, guid: MAIN, body: { hue: 30 } }),
    ({ other }) => other('PUT screen/color-depth', { sn: A, body: [{ screenId: 2, colorDepth: { preset: 10 } }] }),
    ({ other }) => other('PUT screen/color-space', { sn: A, body: [{ screenId: 2, colorSpace: { preset: 1 } }] }),
    ({ other }) => other('PUT screen/color-gamut', { sn: A, body: [{ screenId: 2, colorGamut: { preset: 2 } }] }),
    ({ other }) => other('PUT screen/color-dynamic-range', { sn: A, body: [{ screenId: 2, colorDynamicRange: { preset: 1 } }] }),
    ({ other }) => other('PUT screen/hdcp', { sn: A, body: [{ screenId: 2, hdcp: { enable: 1, preset: 2 } }] }),
    ({ other }) => other('PUT screen/three-d', { sn: A, body: [{ screenId: 2, threeDEnable: 1, emitterDelay: 9 }] }),
    ({ other }) => other('PUT screen/background-color', { sn: B, body: [{ screenId: 1, backgroundColor: { R: 9, G: 9, B: 9 } }] }),
    ({ other }) => other('PUT interface/general', { sn: B, body: [{ interfaceId: 101, general: { name: 'To the truss' } }] }),
    ({ service }) => service.cause(A, 'card', { slotId: slotOf(service, 101), online: SubcardOnlineState.pullOut }),
    ({ service }) => service.cause(A, 'card', { slotId: slotOf(service, 101), online: SubcardOnlineState.online }),
  ],
  'a wall is rebuilt': [
    ({ other }) => other('PUT screen/base/general', { sn: BOX, body: { guid: LED, screenName: 'Wall', mode: 0, lowDelayEnable: 1, layout: 2 } }),
    ({ other }) => other('POST vexhub/screen/brightness', { body: { guidList: [LED], brightness: { ratio: 300, ratioScale: 1000, nit: 300 } } }),
    ({ other }) => other('POST screen/view/create', { sn: BOX, body: { screenGuid: LED, name: 'Corner', window: { ...HD, width: 400 } } }),
    ({ other }) => other('POST vexhub/screen/update-topology', { body: [{ ...WALL, relativePosition: { x: 10, y: 0 } }] }),
    ({ other }) => other('POST vexhub/screen/update-canvas', { body: [{ sn: BOX, canvasInfo: [{ canvasID: canvasId(), canvasSize: { canvasWidth: 3000, canvasHeight: 1200 } }] }] }),
    ({ other }) => other('PUT vexhub/screen/netport-backup', { body: { sn: BOX, list: [{ masterNetportId: portId(0), backupNetportId: portId(9) }] } }),
    ({ other }) => other('POST vexhub/screen/delete-topology', { body: WALL }),
    ({ other }) => other('POST vexhub/screen/normal-delete', { body: { guidList: [LED] } }),
    ({ other }) => other('POST vexhub/screen/normal-create', { body: { snList: [BOX], name: 'New wall', type: ScreenType.LED } }),
    ({ service }) => service.cause(BOX, 'condition', { online: 0 }),
  ],
};

/**
 * This and the helpers below are functions because the steps are listed before any page has
 * started. They look up their ids when a step runs, and fall back to 0 if there is no wall or no
 * such port.
 */
const wall = () => useLedScreenStore.getState().ledScreenList[0];
const canvasId = () => wall()?.canvasInfoList[0]?.canvasID ?? 0;
const portId = (index: number) => wall()?.netPortList[index]?.netportID ?? 0;
/**
 * Finds the slot of the card that carries an output on device A, so that a step can pull out that
 * card and put it back.
 */
const slotOf = ({ state }: Page['service'], id: number) =>
  state.devices[A]?.interfaceList.find(({ interfaceId }) => interfaceId === id)?.interfaceIdObj.slotId ?? 0;

// Two things are checked for each story: after every step the stores agree with the service, and
// at the end the followed state equals that of a project opened afresh.
test.for(Object.entries(STORIES))('%s on another console: the stores are as after a fresh load', async ([, steps]) => {
  const page = await startLiveScreens();
  await untilTrue(page);
  for (const step of steps) {
    // Kept for the check after the step. A step that changed nothing would pass the wait below at
    // once and prove nothing.
    const before = askService(page);
    step(page);
    expect(isEqual(askService(page), before), `nothing was changed by ${step}`).toBe(false);
    // The source text of the step is the message, so a failure shows which request of the story
    // was not followed.
    await untilTrue(page, String(step));
  }

  // Both are read before the project is closed: the lists because closing must empty them, the
  // identifier because it is needed to open the same project again.
  const [followed, identify] = [readDerived(), projectId()];
  closeProject();
  // Flattening puts what is left in any of the lists into one array, so a single forgotten entry
  // is enough to fail.
  expect([...Object.values(readLoaded()), ...Object.values(readDerived())].flat()).toEqual([]);
  openProject(identify);
  await expect.poll(readDerived).toEqual(followed);
});

test('a screen over two devices is one record, and its requests go to a device that is online', async () => {
  const { service } = await startLiveScreens();
  // Both devices have an output 101 that is 1920 px wide, which makes one window of 3840. The
  // record still has a single `sn`, that of the first device, and this is the address that changes
  // below.
  expect(findScreen(MAIN)).toMatchObject({
    sn: A,
    snList: [A, B],
    mosaic: { window: { ...HD, width: 3840 }, outputs: [A, B].map((sn) => ({ sn, interfaceId: 101 })) },
  });
  expect(readScreen(MAIN)?.sn).toBe(A);

  // Only the address moves to B. The guid of the screen still begins with the serial number of A,
  // so a guid must not be used to tell which device to ask.
  service.cause(A, 'condition', { online: 0 });
  await expect.poll(() => readScreen(MAIN)?.sn).toBe(B);
});

test('the screens of a device that is offline from the start are listed', async () => {
  await startLiveScreens({ waits: false, prepare: ({ service }) => service.cause(B, 'condition', { online: 0 }) });
  // `RIGHT` has B as its only device, so its row shows that an offline device does not take its
  // screens off the list.
  await expect.poll(() => findRow(RIGHT)?.deviceList).toMatchObject([{ sn: B, online: 0 }]);
  // The full 3840 px include the half that B shows, so the share of the offline device still
  // counts.
  expect(findScreen(MAIN)?.mosaic.window.width).toBe(3840);
});

test('a report changes the screen of its own device, and every other record stays the same object', async () => {
  const { simulator } = await startLiveScreens();
  const before = readDerived();
  const report = (sn: string, tag: Tag, body: unknown, seq = 0) =>
    simulator.sockets.broadcast({ tag, header: { sn, seq, source: '' }, body });

  // The guid names a screen of B, but the report comes from A, where number 2 is `LEFT`. Neither
  // reading may change `LEFT`.
  report(A, Tag.screenFreezeTag, [{ screenId: 2, screenGuid: RIGHT, freeze: 1 }]);
  // The serial number is none of the three used here, though the screen number 1 also exists on A.
  report('SIM25116B', Tag.screenFreezeTag, [{ screenId: 1, freeze: 1 }]);
  // An empty list would take all screens off A if it were believed. The sequence number of -1 sets
  // it apart from the other reports, which have 0.
  report(A, Tag.screenListTag, [], -1);
  // An output without any fields must not replace or alter the record of `LEFT`.
  report(A, Tag.screenMosaicTag, [{ guid: LEFT, mosaic: { outputs: [{}] } }]);
  // This is the one report that has to work: without a guid, number 2 of B is `RIGHT`. It is sent
  // last, so waiting for its effect gives the four before it their chance to do harm.
  report(B, Tag.screenFreezeTag, [{ screenId: 2, freeze: 1 }]);
  await expect.poll(() => readShare(findScreen(RIGHT))?.freeze).toBe(1);

  const { screenListModel, screenList } = readDerived();
  // `includes` compares by identity, so a record that was rebuilt with equal contents would be
  // counted as changed too.
  expect(screenListModel.filter((one) => !before.screenListModel.includes(one)).map(({ guid }) => guid)).toEqual([
    RIGHT,
  ]);
  expect(screenListModel).toHaveLength(before.screenListModel.length);
  // `toBe` asks for the very same array: freezing a screen must not even cause the list to be
  // rebuilt.
  expect(screenList).toBe(before.screenList);
});

test('a list that tells only of a change takes nothing else off the page', async () => {
  const { simulator, other } = await startLiveScreens();
  const before = readDeviceScreenList(A);
  const [main, ...others] = other('GET screen/detail', { sn: A }).list;
  emitReport(A, Tag.screenListTag, [{ ...main, lowDelayEnable: 1 }]);
  // Checked without waiting: the reported screen is changed at once, and the screens that the
  // report does not name stay in their places.
  expect(readDeviceScreenList(A)).toEqual([{ ...before[0], lowDelayEnable: 1 }, ...before.slice(1)]);

  // The device itself tells which of the others are gone.
  emitReport(A, Tag.createNormalScreenTag, { ...main, guid: 'gone', screenId: 99 });
  // This list is complete but for the added screen 99. Its `main` also has the old
  // `lowDelayEnable`, so the section can become equal to `before` again.
  emitReport(A, Tag.screenListTag, [main, ...others]);
  await expect.poll(() => readDeviceScreenList(A)).toEqual(before);

  // Collects the number of outputs at every change of the store. A check at the end alone would
  // miss outputs that vanish for a moment and come back.
  const outputCounts = new Set<number | undefined>();
  onTestFinished(useScreenStore.subscribe(() => outputCounts.add(findScreen(MAIN)?.mosaic.outputs.length)));
  const report = (tag: Tag, body: unknown) =>
    simulator.sockets.broadcast({ tag, header: { sn: A, seq: 0, source: '' }, body });
  // The entry has no `mosaic`. If it took the place of the record instead of being merged into it,
  // the outputs of `MAIN` would be lost.
  report(Tag.screenListTag, [{ guid: MAIN, screenId: 1, lowDelayEnable: 1 }]);
  // Serves as the end mark: once this freeze shows, the list report before it has had its effect.
  report(Tag.screenFreezeTag, [{ screenId: 2, screenGuid: LEFT, freeze: 1 }]);
  await expect.poll(() => readShare(findScreen(LEFT))?.freeze).toBe(1);
  // Exactly one count may have been seen. A second number, or undefined for a screen that was gone
  // for a moment, would make the array longer.
  expect([...outputCounts]).toEqual([findScreen(MAIN)?.mosaic.outputs.length]);
});

test('a device that leaves out what is off is asked, so that no screen stays frozen on the page', async () => {
  const { other, simulator, service } = await startLiveScreens();
  other('POST vexhub/screen/freeze', { body: { freeze: 1, screenGuidList: [MAIN] } });
  other('POST vexhub/screen/ftb', { body: { ftb: { enable: 1 }, screenGuidList: [LEFT] } });
  await expect
    .poll(() => [readShare(findScreen(MAIN))?.freeze, readShare(findScreen(LEFT))?.ftb.enable])
    .toEqual([1, 1]);

  // Carries out a request inside the service, past the path that `other` takes. The page is meant
  // to go on showing both screens as they were until the report below arrives.
  const switchUnheard = (name: string, body: object) =>
    service.carryOut({ name, query: new URLSearchParams(), headers: {}, body }, () => true);
  switchUnheard('POST vexhub/screen/freeze', { freeze: 0, screenGuidList: [MAIN] });
  switchUnheard('POST vexhub/screen/ftb', { ftb: { enable: 0 }, screenGuidList: [LEFT] });
  const report = (tag: Tag, body: unknown) =>
    simulator.sockets.broadcast({ tag, header: { sn: A, seq: 0, source: '' }, body });
  // The report has no `freeze` and names only `MAIN`. Yet `LEFT` must stop being black as well,
  // and since no report says so, the page can know it only by asking.
  report(Tag.screenFreezeTag, [{ screenId: 1, screenGuid: MAIN }]);
  await expect
    .poll(() => [readShare(findScreen(MAIN))?.freeze, readShare(findScreen(LEFT))?.ftb.enable])
    .toEqual([0, 0]);

  const readDelay = () => readDeviceScreenList(BOX).find(({ guid }) => guid === LED)?.lowDelayEnable;
  other('PUT screen/base/general', { sn: BOX, body: { guid: LED, lowDelayEnable: 1 } });
  await expect.poll(readDelay).toBe(1);
  service.happen(({ getDevice }) => {
    for (const screen of getDevice(BOX).screenList) screen.lowDelayEnable = 0;
  });
  // The same rule for a general setting: the body tells the mode and leaves out `lowDelayEnable`,
  // which must not stay at 1.
  simulator.sockets.broadcast({
    tag: Tag.ledScreenGeneralTag,
    header: { sn: BOX, seq: 0, source: '' },
    body: { guid: LED, mode: 0 },
  });
  await expect.poll(readDelay).toBe(0);
});

test('a screen is never shown frozen and black at once', async () => {
  const { other } = await startLiveScreens();
  // Each entry is the freeze digit followed by the black digit: "10" is frozen, "01" is black, and
  // "11" would be both at once.
  const seen = new Set<string>();
  onTestFinished(
    useEditorStore.subscribe(() =>
      seen.add(`${readShare(findScreen(LEFT))?.freeze}${readShare(findScreen(LEFT))?.ftb.enable}`),
    ),
  );
  other('POST vexhub/screen/ftb', { body: { ftb: { enable: 1 }, screenGuidList: [LEFT] } });
  other('POST vexhub/screen/freeze', { body: { freeze: 1, screenGuidList: [LEFT] } });
  other('POST vexhub/screen/ftb', { body: { ftb: { enable: 1 }, screenGuidList: [LEFT] } });
  // Marks the end: when this change shows, the three switches before it have been followed.
  other('POST vexhub/screen/pgm-edit', { body: [{ screenGuid: LEFT, pgmEdit: 1 }] });
  await expect.poll(() => readShare(findScreen(LEFT))?.pgmEdit).toBe(1);
  // A set keeps the order of first insertion and drops repeats, so black, frozen and black again
  // leave two entries. A moment with both on, or with neither between two switches, would add a
  // third.
  expect([...seen]).toEqual(['01', '10']);
});

// Each row holds the request whose reply comes late, the change that overtakes it, and a reader
// that turns truthy once the page shows the change.
test.for<[string, Step, () => unknown]>([
  [
    'GET vexhub/screen/normal-screen',
    ({ other }) => other('POST vexhub/screen/freeze', { body: { freeze: 1, screenGuidList: [LEFT] } }),
    () => readShare(findScreen(LEFT))?.freeze,
  ],
  [
    'GET vexhub/screen/super-screen',
    ({ other }) => other('POST vexhub/screen/super-create', { body: { guidList: [LEFT], name: 'Stage' } }),
    () => findScreen(SUPER),
  ],
])('a report that overtakes the reply to %s is not undone by it', async ([name, change, isShown]) => {
  const page = await startLiveScreens();
  const { service } = page;
  // Bound to the service because the method is called on its own below, after the wrapper has
  // taken its place.
  const answer = service.answer.bind(service);
  service.answer = async (command) => {
    // The reply is made before the change, so it is out of date by the time it is handed over.
    // Changing first would only test an ordinary load.
    const oldReply = await answer(command);
    if (command.name === name) {
      change(page);
      // Holds the reply back until the page has shown the report. Without this wait the reply
      // could arrive first, and nothing would be overtaken.
      await expect.poll(isShown).toBeTruthy();
    }
    return oldReply;
  };
  await fetchAllScreenList();
  expect(isShown()).toBeTruthy();
  // No polling here: the stores must already be right when the load has ended.
  expect(readLoaded()).toEqual(askService(page));
});

test('what changed while the connection was lost shows without a click, also after a refused load', async () => {
  const page = await startLiveScreens();
  const { other, service, simulator } = page;
  // Keeps the real function, so that the connection can be given back further down.
  const { broadcast } = simulator.sockets;
  const lost: number[] = [];
  // Reports now reach nobody, and only their tags are noted. The service still carries out
  // requests, so it and the page drift apart.
  simulator.sockets.broadcast = ({ tag }) => void lost.push(tag);
  other('POST vexhub/screen/super-create', { body: { guidList: [LEFT], name: 'Stage' } });
  other('POST vexhub/screen/normal-delete', { body: { guidList: [MAIN] } });
  other('POST vexhub/screen/delete-topology', { body: WALL });
  other('PUT screen/select', { sn: B, body: [{ screenId: 2, select: 1 }] });
  // The selection was the last request, so its tag shows that the reports of the earlier ones have
  // been swallowed as well.
  await expect.poll(() => lost).toContain(Tag.screenSelectTag);
  // The service has deleted this screen already. That the page still has it proves that nothing
  // got through.
  expect(findScreen(MAIN)).toBeDefined();

  simulator.sockets.broadcast = broadcast;
  // Refuses this request once, so the first load after the break fails in part and the page has to
  // try again by itself.
  service.faults.add({ kind: 'refusal', code: 8257, endpoint: 'GET vexhub/screen/super-screen', times: 1 });
  // Comes after the broadcast is restored and the refusal is set, so that the load caused by the
  // new connection meets both.
  simulator.sockets.disconnectAll();
  await untilTrue(page);
  await untilLoaded();
  // The screen on the canvas has gone. What others have chosen does not take its place.
  expect(useEditorStore.getState().activatedScreen).toBeUndefined();
});

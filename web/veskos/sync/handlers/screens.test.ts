/*
 * Checks what the desk is sent about screens: their keys and selection, the lights of freeze and
 * black-out, and the layers and sources that hang on the active screen. Changes come in by three
 * ways: tags and model updates from the page, requests through send, and device reports through
 * report. Each settle returns the snapshot after them, so the order of steps within a test is part
 * of what it checks.
 */
import { expect, test } from 'vitest';
import { deskScreen, deskShare } from '../../../../tests/support/commandWorker';
import { A, B, LEFT_WING, MAIN } from '../../../../tests/support/showBench';
import { keysOf, PROJECT, startSnapshotBench } from '../../../../tests/support/snapshotBench';
import { ActiveRegion } from '../../foundation/enums/businessSnapshot';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { DataChangeCommandTag as Tag } from '../../foundation/enums/messages';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { ScreenType } from '../../foundation/enums/screen';
import { LayerSourceTabLabel } from '../../foundation/enums/source';
import { PLACEHOLDER_SCREEN_UID } from '../payload/managedScreens';

/**
 * The screen with id 2 on device B. On device A the same id belongs to Left wing, which the test
 * of reported ids relies on.
 */
const RIGHT_WING = 'SIM30006B-2';
const GROUP = { ...deskScreen('super', [], ScreenType.superScreen), name: 'All', isSuperScreen: true, screenId: -1 };

const selectedOf = ({ screens }: { screens: { uid: string; selected: number }[] }) =>
  screens.filter(({ selected }) => selected).map(({ uid }) => uid);

test('the first snapshot has the screens without the multiviewer, and says what the desk needs for a take', async () => {
  const desk = await startSnapshotBench().settle();
  expect(keysOf(desk.screens)).toEqual(['Main 1', 'Side LED 2', 'Left wing 3', 'Right wing 4', 'Confidence 5']);
  expect(desk.screens[0]).toEqual({
    uid: MAIN,
    name: 'Main',
    index: [1],
    type: ScreenType.normal,
    originId: PROJECT,
    selected: 1,
    activeRegion: ActiveRegion.PVW,
    lockedPgm: 1,
  });
  // Sign and content are joined into one string, so the JSON must match to the letter, including
  // the order of its fields. The sixth content is checked only for its first character.
  expect(desk.additionInfos.map(({ infoSign, content }) => `${infoSign} ${content}`)).toEqual([
    `1 ${PROJECT}`,
    '2 {"direction":0,"effectSelect":0,"switchEffect":{"time":500,"type":1},"swapEnable":1}',
    '3 {"loadToPgm":0}',
    '4 3',
    '5 127.0.0.11',
    expect.stringMatching(/^6 \w/),
    `7 ${A}`,
  ]);
  // An empty array in toMatchObject matches only an empty array, so medias and cues must really be
  // empty.
  expect(desk).toMatchObject({ puts: 1, newProtocol: 1, medias: [], cues: [] });
});

test('the lights of freeze and black-out follow the reports and the selection', async () => {
  const { send, tell, settle } = startSnapshotBench();
  // The first two functions are freeze and black-out. A light is 0 when off, 1 when all selected
  // screens have the state and 2 when only some do.
  const lights = async () => (await settle()).funcs.slice(0, 2).map(({ state }) => state);
  send('POST vexhub/screen/freeze', { body: { screenGuidList: [MAIN], freeze: 1 } });
  expect(await lights()).toEqual([1, 0]);
  // Main is frozen and Left wing is not, so widening the selection alone turns the freeze light
  // from 1 to 2.
  tell(Tag.selectScreenTag, { guidList: [MAIN, LEFT_WING] });
  expect(await lights()).toEqual([2, 0]);
  send('POST vexhub/screen/ftb', { body: { screenGuidList: [MAIN, LEFT_WING], ftb: { enable: 1, time: 0 } } });
  // Main was never unfrozen, but with black-out on both screens the freeze light is 0.
  expect(await lights()).toEqual([0, 1]);
  // Without a guidList the selection becomes empty, and no light may stay on for screens that are
  // no longer chosen.
  tell(Tag.selectScreenTag, {});
  expect(await lights()).toEqual([0, 0]);
});

test('the light of a shared screen is mixed until all of its devices have followed', async () => {
  const { report, settle } = startSnapshotBench();
  const light = async () => (await settle()).funcs[0]?.state;
  // A report changes the share of its own device only. Main also has a share on B, which is still
  // unfrozen, hence 2 until B reports too.
  report(DeviceReportTag.screenFreezeTag, [{ screenGuid: MAIN, freeze: 1 }]);
  expect(await light()).toBe(2);
  report(DeviceReportTag.screenFreezeTag, [{ screenGuid: MAIN, freeze: 1 }], { sn: B });
  expect(await light()).toBe(1);
});

test('a device may leave out what is off', async () => {
  const { report, settle } = startSnapshotBench();
  const lights = async () => (await settle()).funcs.slice(0, 2).map(({ state }) => state);
  for (const sn of [A, B]) report(DeviceReportTag.screenFtbTag, [{ screenGuid: MAIN, ftb: { enable: 1 } }], { sn });
  expect(await lights()).toEqual([0, 1]);
  // The entries name the screen but carry no ftb, which has to count as off and not as unchanged.
  for (const sn of [A, B]) report(DeviceReportTag.screenFtbTag, [{ screenGuid: MAIN }], { sn });
  expect(await lights()).toEqual([0, 0]);
});

test('an id names a screen of the reporting device', async () => {
  const { report, tell, settle } = startSnapshotBench();
  tell(Tag.selectScreenTag, { guidList: [MAIN, RIGHT_WING] });
  // Right wing is meant, as B is reporting. Were the id looked up on A, Left wing would freeze,
  // and since it is not selected the light would be 0 instead of 2.
  report(DeviceReportTag.screenFreezeTag, [{ screenId: 2, freeze: 1 }], { sn: B });
  expect((await settle()).funcs[0]?.state).toBe(2);
  // With Right wing alone selected, 1 proves that it was this screen that froze, not Main.
  tell(Tag.selectScreenTag, { guidList: [RIGHT_WING] });
  expect((await settle()).funcs[0]?.state).toBe(1);
});

test('in a splicer the screens on view count as selected', async () => {
  const { model, settle } = startSnapshotBench();
  const screen = deskScreen(LEFT_WING, [deskShare(A, {}, DeviceWorkMode.splicer)]);
  // No selection is set here; the screen counts as selected because it is in view on a splicer.
  model.setEditorModel({ viewScreenList: [LEFT_WING], screenListModel: [screen] });
  expect(selectedOf(await settle())).toEqual([LEFT_WING]);
});

test('beside a splicer in view, the chosen screens count', async () => {
  const { model, settle } = startSnapshotBench();
  const screenListModel = [
    deskScreen(LEFT_WING, [deskShare(A, {}, DeviceWorkMode.splicer)]),
    deskScreen(MAIN, [deskShare(B)]),
  ];
  const screenEditSelectEdit = { selectScreenslist: [MAIN] };
  // Both screens are in view, but Main's device is no splicer, so the view no longer decides and
  // the explicit choice of Main does.
  model.setEditorModel({ viewScreenList: [LEFT_WING, MAIN], screenListModel, screenEditSelectEdit });
  expect(selectedOf(await settle())).toEqual([MAIN]);
});

test('a screen that the page takes out loses its key, and a group has the first free one', async () => {
  const { model, tell, readScreens, settle } = startSnapshotBench();
  // Keys must be given out first: the deletion then frees key 1, and the group takes it although
  // it is last in the list.
  await settle();
  tell(Tag.deleteScreenTag, [MAIN]);
  const others = readScreens().filter(({ guid }) => guid !== MAIN);
  model.setEditorModel({ screenListModel: [...others, GROUP] });
  const desk = await settle();
  expect(keysOf(desk.screens)).toEqual(['Side LED 2', 'Left wing 3', 'Right wing 4', 'Confidence 5', 'All 1']);
  expect(desk.cleared).toMatchObject([{ areaType: 1, businessObjects: [{ id: MAIN, originId: PROJECT }] }]);
});

test.each([undefined, 'super'])('with %s as the active screen there are no layers and no sources', async (guid) => {
  const { model, readScreens, activate, chooseHabit, settle } = startSnapshotBench();
  chooseHabit('custom');
  model.setEditorModel({ screenListModel: [...readScreens(), GROUP] });
  activate(guid);
  expect(await settle()).toMatchObject({ layers: [], inputs: [] });
});

test('a screen that is created on a key stays there, once, when its guid becomes known', async () => {
  const { model, send, device, tell, readScreens, settle } = startSnapshotBench();
  await settle();
  // There is no snList, so the placeholder is noted with an empty one; adoptPlaceholder refuses a
  // placeholder that already has devices. Keys 1 to 5 belong to the bench's screens, so 9 can't be
  // mistaken for the first free key, 6.
  const made = { guid: PLACEHOLDER_SCREEN_UID, screenId: 0, general: { name: 'New' }, keyPosition: 9, enable: 1 };
  tell(Tag.createEmptyScreenTag, { ...made, screenIdObj: { type: ScreenType.null } });
  const empty = { ...deskScreen(made.guid, [], ScreenType.null), name: 'New' };
  model.setEditorModel({ screenListModel: [...readScreens(), empty] });
  expect(keysOf((await settle()).screens)).toContain('New 9');

  // The name must equal the placeholder's, since adoptPlaceholder compares names before it
  // replaces the temporary guid with the real one.
  send('POST vexhub/screen/normal-create', { body: { name: 'New', snList: [A] } as never });
  const screen = device(A).screenList.find(({ general }) => general.name === 'New') ?? expect.unreachable();
  tell(Tag.createdScreenTag, { screen: { ...screen, keyPosition: 9 }, sn: A, isOnKey: true });
  const desk = await settle();
  // The filtered list must have exactly one entry, so a placeholder left beside the real screen
  // would fail here.
  expect(desk.screens.filter(({ name }) => name === 'New')).toMatchObject([{ uid: `${A}-5`, index: [9] }]);
  // The service binds the creation key by itself, so the worker only notes it and sends no
  // binding.
  expect(desk.bound).toEqual([]);
});

test("the screens' tab offers the programmes of the device, as long as they have outputs somewhere", async () => {
  const { model, readScreens, settle } = startSnapshotBench();
  const names = async () => (await settle()).inputs.map(({ id, name }) => `${id} ${name}`);
  model.setPanelModel({ signalType: LayerSourceTabLabel.Screen });
  expect(await names()).toEqual(['1 Main-PGM', '2 Left wing-PGM']);
  // Main loses its outputs in the page's list while the device itself is left as it was, and that
  // is enough to drop its programme from the tab.
  const screenListModel = readScreens().map((screen) => ({ ...screen, hasOutputs: screen.guid !== MAIN }));
  model.setEditorModel({ screenListModel });
  expect(await names()).toEqual(['2 Left wing-PGM']);
});

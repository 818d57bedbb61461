/*
 * Drives the editing of live backgrounds against a simulated service and compares three places:
 * the edited item, the listed items of the screen, and what the device has stored. Tests of the
 * editor begin with `start`, which opens it on one screen; those about drops on the canvas, alerts
 * and linked inputs call `startLiveReports` and leave it closed. Another console is played by
 * `send`, which goes past the editor, so its changes come back only as reports. That is why a test
 * waits with `untilReported` or a poll before it relies on them. The stores outlive a single test,
 * and whatever a test leaves in them has to be cleared at its end.
 */
import { expect, onTestFinished, test } from 'vitest';
import { SimulatedService } from '../../../../simulator/SimulatedService';
import { startLiveReports } from '../../../../tests/support/liveReports';
import { rect } from '../../../../tests/support/rect';
import { A, B, LEFT_WING, MAIN } from '../../../../tests/support/showBench';
import { endTerm } from '../../api/stores/terms';
import { getLinkedInterfaces } from '../../device/connectors/deviceInputs';
import { deviceManager } from '../../device/core/DeviceManager';
import { handleEditConfirm, shareLinkSources } from '../../device/link/linkGroupCommands';
import { NO_LINK_GROUP } from '../../device/link/linkGroupStore';
import { LayerTypeBit, RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff, ScreenListOperationType } from '../../foundation/enums/screen';
import { LayerSourceType, LiveBkgType } from '../../foundation/enums/source';
import { useAlertStore } from '../../foundation/stores/alerts';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { selectOwnChoice } from '../../screens/model/screenSelection';
import { activateScreen } from '../actions/activateScreen';
import { dropSourceOnScreen } from '../drop/dropSource';
import { useEditorStore } from '../layerEditorStore';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { resourceNoticesAtom } from '../resourceNotices';
import { dropOnLiveBkg, planLiveBkgDrop } from './dropOnLiveBkg';
import {
  deleteLiveBKGLayers,
  enterEditLiveBKGMode,
  exitEditLiveBKGMode,
  handleSlotActive,
  switchLiveBKGType,
} from './editLiveBkg';
import { isInterlacedSourceUnsupported } from './interlacedLiveBkgs';
import { hasUnsavedLiveBkg, isEditingLiveBkg, useLiveBkgEditStore } from './liveBkgEditStore';
import { initializeSlotList } from './liveBkgSlots';
import { fitContainRect, placeLiveBkgSources } from './placeLiveBkgSources';
import { changeBKGName, deleteLiveBKGSource, renameLiveBKGSourceInList, saveLiveBKGConfig } from './saveLiveBkg';

const { input, crop, PGM, BKG, textOSD } = LayerSourceType;
/**
 * A rename has its own endpoint, apart from the one that carries sources. The tests count the
 * commands of each to tell what a step really sent.
 */
const CREATE = 'POST interface/live-bkg/create';
const UPDATE = 'POST interface/live-bkg/update';
const RENAME = 'POST interface/live-bkg/general';

/**
 * Makes the source that a test drops. Name and size are the same for all of them, so cases differ
 * by device, id and type alone.
 */
const item = (sn: string, sourceId: number, sourceType = input) => ({
  sn,
  sourceId,
  sourceType,
  name: '',
  width: 1920,
  height: 1080,
});

/**
 * Opens the editor on a screen and gives the page's tools with some shortcuts. The screen must be
 * activated before the editor opens, because `enterEditLiveBKGMode` takes its first item from the
 * activated screen and would otherwise only log a warning.
 */
async function start(guid = LEFT_WING) {
  const page = await startLiveReports();
  // Leaving the editor clears the edited item but not `interruptedItem`. Without the second step,
  // a later test that opens the same screen would resume the edit of this one instead of the first
  // listed item.
  onTestFinished(() => {
    exitEditLiveBKGMode();
    useLiveBkgEditStore.setState({ interruptedItem: undefined });
  });
  selectOwnChoice([guid]);
  activateScreen({ guid, sceneType: RegionFlag.PVW });
  enterEditLiveBKGMode();
  const readSlots = () => initializeSlotList(guid, findEditorScreen(guid)?.type ?? 0, A);
  return {
    ...page,
    readSlots,
    readEdited: () => useLiveBkgEditStore.getState().currentEditItem,
    readListed: () => useLiveBkgEditStore.getState().currentScreenLiveBkgList,
    // Does nothing for a serial that no slot has, so a wrong number shows up only in a later
    // expectation. Unsaved edits of the slot that was open before are lost.
    openSlot(serial: number): void {
      const slot = readSlots().find((one) => one.serial === serial);
      if (slot) handleSlotActive(slot, guid);
    },
    // The x of the point decides which output is hit. The default of 10 lies on the leftmost one:
    // 102 on the left wing as it is seeded, 101 on the main screen.
    drop: (source: ReturnType<typeof item>, x = 10) => dropOnLiveBkg(source, { guid, point: { x, y: 10 } }),
  };
}

test('an empty slot is filled by its first save, and changed by the next', async () => {
  const { service, readSent, readSlots, readEdited, readListed, openSlot, drop, toasts, untilReported } = await start();
  expect(readEdited()?.name).toBe('Ambient loop');
  // Slot 3 holds nothing yet, so the editor gets default data with the id -3. Minus the serial
  // marks an item that no device has stored.
  openSlot(3);
  expect(drop(item(A, 1))).toBe(true);
  // Both drops fall on output 102, so the second replaces the first at index 0 and the list keeps
  // one entry.
  expect(drop(item(A, 2))).toBe(true);
  expect(readEdited()).toMatchObject({ id: -3, name: 'Live BKG-03', sourceList: [{ id: 2, outputId: 102 }] });

  // Two creates are refused in turn. Each refused save gives false and leaves the edited source in
  // place, so that the user can try again.
  service.faults.add({ kind: 'refusal', code: 8311, endpoint: CREATE, times: 1 });
  expect(await saveLiveBKGConfig()).toBe(false);
  service.faults.add({ kind: 'refusal', code: 4711, endpoint: CREATE, times: 1 });
  expect(await saveLiveBKGConfig()).toBe(false);
  expect(toasts.at(-1)).toMatch(/^Failed to save\. .*4711/);
  expect(readEdited()?.sourceList).toHaveLength(1);
  // The second save begins while the first is still under way and gives false. If it went through,
  // the slot would be created twice.
  expect(await Promise.all([saveLiveBKGConfig(), saveLiveBKGConfig()])).toEqual([true, false]);
  expect(readEdited()?.id).toBeGreaterThan(0);
  // The slots are built from the list that the device reports, so slot 3 counts as added only
  // after this wait.
  await untilReported(A);
  expect(readSlots().map(({ name, isAdded }) => [name, isAdded])).toEqual([
    ['Ambient loop', true],
    ['Live BKG-02', false],
    ['Live BKG-03', true],
    ['Live BKG-04', false],
  ]);

  const id = readEdited()?.id ?? 0;
  // The name belongs to slot 1 already. The refusal is told in a toast, and the edited name stays
  // as it was.
  expect(await changeBKGName(id, 'Ambient loop', readSlots())).toBe(false);
  expect([readEdited()?.name, toasts.at(-1)]).toEqual(['Live BKG-03', expect.stringContaining('already exists')]);
  expect(await changeBKGName(id, ' ', readSlots())).toBe(false);
  expect(await changeBKGName(id, ' Doors ', readSlots())).toBe(true);
  // Only the new name is sent. The live background may be on air, where the edited sources go by a save only.
  expect(readSent(UPDATE)).toEqual([]);
  // The item has a positive id now, so this save goes out as an update. Of the three creates
  // counted below, two were refused and one succeeded; the save that ran beside it sent none.
  expect(await saveLiveBKGConfig()).toBe(true);
  expect([readSent(CREATE).length, readSent(UPDATE).length]).toEqual([3, 1]);

  expect(await renameLiveBKGSourceInList({ sn: A, id }, 'Walk-in')).toBe(true);
  expect([readEdited()?.name, readListed().at(-1)?.name]).toEqual(['Walk-in', 'Walk-in']);
  // After its deletion the live background stays in the editor, and can be saved anew.
  expect(await deleteLiveBKGSource([{ sn: A, id }])).toBeUndefined();
  // Once the deletion is reported, the stored item is no longer found and the edited one gets the
  // id -3 again, which makes the next save a create. Deleting it a second time brings no complaint
  // either.
  await expect.poll(() => readEdited()?.id).toBe(-3);
  expect(await deleteLiveBKGSource([{ sn: A, id }])).toBeUndefined();
  expect(await saveLiveBKGConfig()).toBe(true);
});

test('the sources come back with their type, but not those whose output has gone', async () => {
  const { send, readEdited, drop, untilReported } = await start();
  // No source has the key 999, and the result is still true: it tells that an item was being
  // edited, not that a source was taken away.
  expect(deleteLiveBKGLayers([999])).toBe(true);
  switchLiveBKGType(LiveBkgType.screen);
  expect(readEdited()?.sourceList).toEqual([]);
  // The cache holds the item as it was before the last switch. Its type is the one asked for and
  // its output 102 is still on the screen, so source 7 comes back.
  switchLiveBKGType(LiveBkgType.interface);
  expect(readEdited()?.sourceList).toMatchObject([{ id: 7, outputId: 102 }]);
  switchLiveBKGType(LiveBkgType.screen);
  expect(drop(item(A, 2))).toBe(true);
  const frame = rect(0, 0, 1920, 1080);
  const outputs = [{ interfaceId: 103, pos: frame, crop: frame }];
  // Leaves the screen with output 103 alone. The cached source on 102 is therefore filtered out at
  // the next switch to outputs, and the list is empty.
  send(A, 'PUT vexhub/screen/mosaic', [{ guid: LEFT_WING, mosaicList: [{ sn: A, mosaic: { outputs } }] }]);
  await untilReported(A);
  switchLiveBKGType(LiveBkgType.interface);
  expect(readEdited()?.sourceList).toEqual([]);
  // The source of the whole screen needs no output of its own.
  switchLiveBKGType(LiveBkgType.screen);
  expect(readEdited()?.sourceList).toMatchObject([{ id: 2 }]);

  // The edited item belongs to the left wing, so activating another screen closes the editor.
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  expect([isEditingLiveBkg(), readEdited()]).toEqual([false, undefined]);
});

test('a live background can be saved though one of its outputs has left the screen', async () => {
  const { send, device, readEdited, drop, untilReported } = await start();
  const frame = rect(0, 0, 1920, 1080);
  const outputs = [{ interfaceId: 103, pos: frame, crop: frame }];
  send(A, 'PUT vexhub/screen/mosaic', [{ guid: LEFT_WING, mosaicList: [{ sn: A, mosaic: { outputs } }] }]);
  await untilReported(A);
  // The point now lies on output 103. The source on 102 stays in the editor beside the new one,
  // though its output has left the screen.
  expect(drop(item(A, 2))).toBe(true);
  expect(readEdited()?.sourceList).toMatchObject([{ outputId: 102 }, { outputId: 103 }]);
  expect(await saveLiveBKGConfig()).toBe(true);
  // Only the source on 103 has been stored. The one that was not must not leave the editor with
  // unsaved changes for good, which the last expectation rules out.
  expect(device(A).liveBkgSourceList[0]?.sourceList).toMatchObject([{ id: 2, outputId: 103 }]);
  await untilReported(A);
  expect(hasUnsavedLiveBkg(useLiveBkgEditStore.getState())).toBe(false);
});

test('after the editor the tools work on the canvas, which may have got another screen at the desk', async () => {
  await start();
  const readActive = () => useEditorStore.getState().activatedScreen;
  // This changes the screens of the canvas but not the activated one, so the edit goes on with the
  // left wing out of sight. Leaving the editor then turns to the main screen.
  selectOwnChoice([MAIN]);
  expect([isEditingLiveBkg(), readActive()?.guid]).toEqual([true, LEFT_WING]);
  exitEditLiveBKGMode();
  expect(readActive()).toEqual({ guid: MAIN, sceneType: RegionFlag.PVW });
});

test('the editor shows what another console saves, until something is edited, and a save keeps the new name', async () => {
  const { send, device, readEdited, drop, untilReported } = await start();
  const read = () => device(A).liveBkgSourceList[0] ?? expect.unreachable();
  const source = { id: 2, type: input, outputId: 102, primary: { sourceId: 2, sourceType: input } };
  // Nothing has been edited yet: type and sources equal those stored before, so the editor takes
  // over the whole stored item.
  send(A, UPDATE, [{ ...read(), sourceList: [source] }]);
  await expect.poll(readEdited).toMatchObject({ sourceList: [{ id: 2 }] });
  drop(item(A, 1));
  // The dropped source differs from the stored one, so it outlasts this emptying. The new name is
  // taken over all the same, as a name is not part of the edit.
  send(A, UPDATE, [{ ...read(), sourceList: [] }]);
  send(A, RENAME, [{ id: read().id, general: { name: 'Doors' } }]);
  await untilReported(A);
  expect(await saveLiveBKGConfig()).toBe(true);
  expect(read()).toMatchObject({ name: 'Doors', sourceList: [{ id: 1 }] });
});

test('a save brings back no source that another console has changed on another output', async () => {
  const { send, device, readEdited, drop, untilReported } = await start();
  const crop = rect(0, 0, 1920, 1080);
  // Two outputs side by side, 102 from x = 0 and 103 from x = 1920. A drop at x = 10 edits the
  // first and leaves the second alone.
  const outputs = [102, 103].map((interfaceId, at) => ({ interfaceId, pos: rect(at * 1920, 0, 1920, 1080), crop }));
  send(A, 'PUT vexhub/screen/mosaic', [{ guid: LEFT_WING, mosaicList: [{ sn: A, mosaic: { outputs } }] }]);
  const readSources = () => device(A).liveBkgSourceList[0]?.sourceList.map(({ outputId, id }) => [outputId, id]);
  const saveThere = (id: number) => {
    const stored = device(A).liveBkgSourceList[0] ?? expect.unreachable();
    const sourceList = [102, 103].map((outputId) => ({
      id,
      type: input,
      outputId,
      primary: { sourceId: id, sourceType: input },
    }));
    send(A, UPDATE, [{ ...stored, sourceList }]);
  };
  saveThere(2);
  await untilReported(A);
  await expect.poll(readEdited).toMatchObject({ sourceList: [{ id: 2 }, { id: 2 }] });
  expect(drop(item(A, 1))).toBe(true);
  // On 102 the edited source 1 differs from the former 2 and is kept. On 103 the edited source
  // still equals the former 2, so the stored 3 takes its place.
  saveThere(3);
  await untilReported(A);
  expect(await saveLiveBKGConfig()).toBe(true);
  expect(readSources()).toEqual([
    [102, 1],
    [103, 3],
  ]);
});

test('an edit does not go on with what another console has made under the id of its live background meanwhile', async () => {
  const { drop, readEdited } = await start();
  drop(item(A, 1));
  const id = readEdited()?.id;
  // The id stays while the serial becomes 4, so matching by id alone would let the edit overwrite
  // an item of another slot. The edited item counts as deleted instead and gets the id -1.
  deviceManager.changeDeviceSection(A, DeviceStoreKey.liveBkgSourceList, (items = []) =>
    items.map((one) => (one.id === id ? { ...one, serial: 4, name: 'Theirs' } : one)),
  );
  expect(readEdited()).toMatchObject({ id: -1, serial: 1, name: 'Ambient loop', sourceList: [{ id: 1 }] });
});

test('a save keeps the chosen source while its backup runs', async () => {
  const { readEdited, readSent } = await start();
  const primary = readEdited()?.sourceList[0]?.primary ?? expect.unreachable();
  // Sets the id apart from `primary`, which a drop cannot do, since it gives both the same source.
  // The save has to send the id of `primary`, or the backup would be stored as the choice.
  useLiveBkgEditStore.setState(({ currentEditItem: edited }) => ({
    currentEditItem: edited && { ...edited, sourceList: edited.sourceList.map((source) => ({ ...source, id: 1 })) },
  }));
  expect(await saveLiveBKGConfig()).toBe(true);
  expect(readSent(UPDATE)).toMatchObject([[{ sourceList: [{ id: primary.sourceId, primary }] }]]);
});

test('a live background stays with its device when its screen gets another first device', async () => {
  const guid = `${B}-2`;
  const { service, send, device, drop, readEdited, readListed, untilReported } = await start(guid);
  const join = [{ operationType: ScreenListOperationType.add, snList: [A] }];
  // Device A joins and becomes the first of the screen, while its live background stays stored on
  // B.
  send(B, 'POST vexhub/screen/normal-update', { guid, list: join });
  await untilReported(B);
  await expect.poll(() => findEditorScreen(guid)?.snList).toEqual([A, B]);
  const read = (sn: string) =>
    device(sn).liveBkgSourceList.map(({ id, name, sourceList }) => [id, name, sourceList[0]?.id]);
  const others = read(A);
  const [kept] = readListed();
  // Both devices use the same id for different live backgrounds. Commands must therefore go by the
  // device of the item and not by the first device of the screen.
  expect([others[0]?.[0], kept?.sn]).toEqual([kept?.id, B]);

  expect(drop(item(B, 2))).toBe(true);
  expect(await saveLiveBKGConfig()).toBe(true);
  expect(await renameLiveBKGSourceInList(readEdited() ?? expect.unreachable(), 'Doors')).toBe(true);
  expect(read(B)).toEqual([[kept?.id, 'Doors', 2]]);
  service.faults.add({ kind: 'refusal', code: 4711, endpoint: 'DELETE interface/live-bkg', times: 2 });
  const listed = readListed();
  // Adds a made-up twin on A, so that one deletion goes to two devices. Each refusal gives a line
  // with the name of its device, in the order of the items.
  const both = listed.flatMap((one) => [one, { ...one, sn: A }]);
  useLiveBkgEditStore.setState({ currentScreenLiveBkgList: both });
  const names = [B, A].map((sn) => readDeviceBaseInfo(sn)?.deviceName);
  expect(String(await deleteLiveBKGSource(both)).split('\n')).toEqual(
    names.map((name) => expect.stringContaining(`${name}: `)),
  );
  // The twin must go before the deletion that succeeds, as its id is also that of an item which A
  // really has.
  useLiveBkgEditStore.setState({ currentScreenLiveBkgList: listed });
  expect(await deleteLiveBKGSource(readListed())).toBeUndefined();
  expect([read(A), read(B)]).toEqual([others, []]);
});

test('changes count as unsaved until the device has them', async () => {
  const { openSlot, drop, untilReported } = await start();
  const isUnsaved = () => hasUnsavedLiveBkg(useLiveBkgEditStore.getState());
  expect(isUnsaved()).toBe(false);
  switchLiveBKGType(LiveBkgType.screen);
  expect(isUnsaved()).toBe(true);
  // Switching back restores the cached sources, so the item equals the stored one again and
  // nothing is unsaved.
  switchLiveBKGType(LiveBkgType.interface);
  expect(isUnsaved()).toBe(false);
  openSlot(3);
  // Opening an empty slot is no change by itself; the first source makes it one.
  expect(isUnsaved()).toBe(false);
  drop(item(A, 1));
  expect(isUnsaved()).toBe(true);
  expect([await saveLiveBKGConfig(), isUnsaved()]).toEqual([true, false]);
  await untilReported(A);
  expect(isUnsaved()).toBe(false);
  drop(item(A, 2));
  expect(isUnsaved()).toBe(true);
  expect(await saveLiveBKGConfig()).toBe(true);
  await untilReported(A);
  expect(isUnsaved()).toBe(false);
});

test('changes survive a key of the desk that turns to another screen, but not the way back', async () => {
  const { openSlot, drop, readEdited, readListed, untilReported } = await start();
  const turnTo = (guid: string) => activateScreen({ guid, sceneType: RegionFlag.PVW });
  openSlot(3);
  drop(item(A, 1));
  turnTo(MAIN);
  expect([isEditingLiveBkg(), readEdited()]).toEqual([false, undefined]);
  // The edit of the left wing is set aside under its own screen, so opening the editor on the main
  // screen neither shows it nor uses it up.
  enterEditLiveBKGMode();
  expect(readEdited()?.screenGuid).toBe(MAIN);
  turnTo(LEFT_WING);
  enterEditLiveBKGMode();
  expect(readEdited()).toMatchObject({ serial: 3, sourceList: [{ id: 1 }] });
  // Leaving the editor by hand sets nothing aside, unlike a change of screen. The next opening
  // begins with the first listed item, serial 1.
  exitEditLiveBKGMode();
  enterEditLiveBKGMode();
  expect(readEdited()).toMatchObject({ serial: 1 });

  // A save is answered after the key has turned to the other screen.
  openSlot(3);
  drop(item(A, 1));
  // Not awaited on purpose: the edit is set aside while its create is still unanswered. The later
  // save must know that slot 3 is stored, or a second live background would appear beside serials
  // 1 and 3.
  const saving = saveLiveBKGConfig();
  turnTo(MAIN);
  expect(await saving).toBe(true);
  await untilReported(A);
  turnTo(LEFT_WING);
  enterEditLiveBKGMode();
  expect(await saveLiveBKGConfig()).toBe(true);
  await untilReported(A);
  expect(readListed().map(({ serial }) => serial)).toEqual([1, 3]);
});

test('a new live background is saved though the answer is lost, and changed by the next save', async () => {
  const { service, readEdited, readListed, openSlot, drop, untilReported } = await start();
  openSlot(3);
  drop(item(A, 1));
  // The answer to the create is lost, though the device has carried it out. The next save must
  // change that item, so slot 3 is listed just once, with source 2.
  service.faults.add({ kind: 'cutOff', endpoint: CREATE, times: 1 });
  expect(await saveLiveBKGConfig()).toBe(true);
  await untilReported(A);
  drop(item(A, 2));
  expect(await saveLiveBKGConfig()).toBe(true);
  await untilReported(A);
  expect(readListed().filter(({ serial }) => serial === 3)).toMatchObject([{ sourceList: [{ id: 2 }] }]);
  expect(readEdited()?.id).toBeGreaterThan(0);
});

test('a name that another console gives before the answer to a new one stays, and no project hears of the last', async () => {
  const { service, answer, send, readEdited, readListed, toasts } = await start();
  const [stored = expect.unreachable()] = readListed();
  const readShown = () => [readEdited()?.name, readListed()[0]?.name];
  // Renames, and runs `meanwhile` after the service has carried out the command but before its
  // answer arrives.
  function renameWhile(name: string, meanwhile: () => unknown): Promise<boolean> {
    answer.mockImplementation(async (command) => {
      // Calls the method of the class, because `answer` is mocked here and would only call itself
      // again.
      const given = await SimulatedService.prototype.answer.call(service, command);
      if (command.name === RENAME) await meanwhile();
      return given;
    });
    return renameLiveBKGSourceInList(stored, name);
  }
  await renameWhile('Doors', async () => {
    // This name is given after 'Doors', so it is the newer one. The late answer to 'Doors' must
    // not put the older name back into the editor or the list.
    send(A, RENAME, [{ id: stored.id, general: { name: 'Theirs' } }]);
    await expect.poll(readShown).toEqual(['Theirs', 'Theirs']);
  });
  expect(readShown()).toEqual(['Theirs', 'Theirs']);
  // A copy, since `toasts` grows in place and would always equal itself.
  const told = [...toasts];
  expect(await renameWhile('Walk-in', () => endTerm(''))).toBe(false);
  expect(toasts).toEqual(told);
});

test('a new live background moves to the next slot when another console has filled its own', async () => {
  const { send, readEdited, readListed, openSlot, drop, untilReported } = await start();
  openSlot(2);
  drop(item(A, 1));
  const { id: _, ...theirs } = readEdited() ?? expect.unreachable();
  // Fills slot 2 on the device. The editor does not take this item over, because its own slot 2
  // holds a source and is no longer empty. The save then moves to slot 3 and takes the name of
  // that slot.
  send(A, CREATE, { ...theirs, sourceList: [] });
  await untilReported(A);
  expect(await saveLiveBKGConfig()).toBe(true);
  expect(readEdited()).toMatchObject({ serial: 3, name: 'Live BKG-03' });
  await untilReported(A);
  expect(readListed().map(({ serial, sourceList }) => [serial, sourceList.length])).toEqual([
    [1, 1],
    [2, 0],
    [3, 1],
  ]);
});

test('an empty slot that was opened too early shows what lies in it', async () => {
  const { send, device, readEdited, openSlot, untilReported } = await start();
  const [stored] = device(A).liveBkgSourceList;
  // Empties the list as if it had not been read yet, so that the editor opens slot 1 with default
  // data and the id -1.
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.liveBkgSourceList, []);
  exitEditLiveBKGMode();
  enterEditLiveBKGMode();
  expect(readEdited()).toMatchObject({ id: -1, sourceList: [] });
  // An edited item with no positive id and no sources is replaced by a stored one of the same
  // serial, here the item of slot 1. Slot 2 goes the same way below, when another console fills
  // it.
  await deviceManager.reloadSections(A, [DeviceStoreKey.liveBkgSourceList]);
  await expect.poll(readEdited).toMatchObject({ id: stored?.id, name: 'Ambient loop', sourceList: [{ id: 7 }] });

  openSlot(2);
  const { id: _, sn: __, ...empty } = readEdited() ?? expect.unreachable();
  const source = { id: 2, type: input, outputId: 102, primary: { sourceId: 2, sourceType: input } };
  send(A, CREATE, { ...empty, name: 'Doors', sourceList: [source] });
  await untilReported(A);
  await expect.poll(readEdited).toMatchObject({ serial: 2, name: 'Doors', sourceList: [{ id: 2 }] });
});

test('a drop is refused with its reason', async () => {
  const { drop, readEdited } = await start(MAIN);
  // Each case has a source, the x of the drop and the expected reason. Without a reason the drop
  // is refused silently. The same source of B gets a different message at x = 2000, where another
  // output lies.
  const cases: [ReturnType<typeof item>, number, RegExp | undefined][] = [
    [item(A, 4), 10, /Interlaced/],
    [item(A, 1, PGM), 10, undefined],
    [item(A, 1, textOSD), 10, /cannot be shown/],
    [item(B, 1), 10, /Only sources of Stage left/],
    [item(B, 1), 2000, /This live BKG is stored on Stage left/],
  ];
  for (const [source, x, reason] of cases) {
    const { output, refusal } = planLiveBkgDrop(source, { guid: MAIN, point: { x, y: 10 } });
    expect([output, refusal]).toEqual([undefined, reason && expect.stringMatching(reason)]);
    expect(drop(source, x)).toBe(false);
  }
  // A point beyond the outputs gives an empty plan, with neither an output nor a refusal.
  expect(planLiveBkgDrop(item(A, 1), { guid: MAIN, point: { x: 9000, y: 10 } })).toEqual({});
  expect(drop(item(A, 2, PGM))).toBe(true);
  expect(readEdited()?.sourceList).toMatchObject([{ id: 2, type: PGM, outputId: 101 }]);
});

test('sources keep their pixels, and pictures their shape', async () => {
  await start();
  const screen = findEditorScreen(LEFT_WING);
  const [stored] = useLiveBkgEditStore.getState().currentScreenLiveBkgList;
  if (!screen || !stored) throw new Error('The seed has no live background.');
  const place = (id: number, type: LayerSourceType) => {
    const entry = { id, type, outputId: 102, primary: { sourceId: id, sourceType: type } };
    return placeLiveBkgSources({ ...stored, sourceList: [entry] }, screen)[0];
  };
  // The feed is smaller than its output, so it is shown whole at its own size in the top left
  // corner and not enlarged.
  expect(place(10, input)).toMatchObject({
    name: 'Remote feed',
    window: rect(0, 0, 1280, 720),
    part: rect(0, 0, 1, 1),
  });
  // Half of each side fills 1920 × 1080 pixels, which makes the source 3840 × 2160: it is cut off
  // and not scaled down.
  expect(place(5, input)).toMatchObject({ window: rect(0, 0, 1920, 1080), part: rect(0, 0, 0.5, 0.5) });
  expect(place(1002, crop)).toMatchObject({ name: 'Server left half', part: rect(0, 0, 1, 0.5) });
  expect(place(77, BKG)).toMatchObject({ name: '', window: rect(0, 0, 1920, 1080) });
  // The scale is the smaller of 960 / 1920 and 960 / 1080, so 0.5. The height becomes 540, and
  // half of the remaining 420 gives the top of 210.
  expect(fitContainRect({ width: 1920, height: 1080 }, rect(0, 0, 960, 960))).toEqual(rect(0, 210, 960, 540));
});

test('a live background is dropped on its own screen, unless a source of it is interlaced', async () => {
  const { send, device, untilReported } = await startLiveReports();
  const [stored] = device(A).liveBkgSourceList;
  if (!stored) throw new Error('The seed has no live background.');
  const dropOn = (guid: string) =>
    dropSourceOnScreen(item(A, stored.id, LayerSourceType.liveBKG), {
      guid,
      sceneType: RegionFlag.PVW,
      point: { x: 10, y: 10 },
    });
  onTestFinished(() => resourceNoticesAtom.set([]));
  // The live background belongs to the left wing, so the main screen refuses it. The drops run one
  // after the other.
  expect([await dropOn(MAIN), await dropOn(LEFT_WING)]).toEqual([false, true]);
  expect(useEditorStore.getState().selectedLayerData).toMatchObject([
    { enable: OnOff.on, source: { general: { sourceId: stored.id, sourceType: LayerSourceType.liveBKG } } },
  ]);
  const source = { id: 4, type: input, outputId: 102, primary: { sourceId: 4, sourceType: input } };
  send(A, 'POST interface/live-bkg/update', [{ ...stored, sourceList: [source] }]);
  await untilReported(A);
  expect(await dropOn(LEFT_WING)).toBe(false);
  // The first notice comes from the refusal on the main screen; only the text of the second
  // matters here.
  expect(resourceNoticesAtom.get()).toMatchObject([{}, { msg: expect.stringContaining('Interlaced') }]);
});

// The same two drops in both orders. The live background shows one screen and is itself shown on
// the other, so whichever drop comes second would close the ring.
test.each([
  ['which shows a screen', [LEFT_WING, MAIN]],
  ['for a screen that is shown there', [MAIN, LEFT_WING]],
])('a live background %s closes no ring of screens', async (_, order) => {
  const { send, device, untilReported } = await startLiveReports();
  const [stored] = device(A).liveBkgSourceList;
  if (!stored) throw new Error('The seed has no live background.');
  const main = { id: 1, type: PGM, outputId: 102, primary: { sourceId: 1, sourceType: PGM } };
  send(A, 'POST interface/live-bkg/update', [{ ...stored, sourceList: [main] }]);
  await untilReported(A);
  onTestFinished(() => resourceNoticesAtom.set([]));
  const isDropped = [];
  // Each drop is awaited before the next, because the second is refused only for what the first
  // has put on a screen.
  for (const guid of order) {
    const source = guid === MAIN ? item(A, 2, PGM) : item(A, stored.id, LayerSourceType.liveBKG);
    const place = { guid, sceneType: RegionFlag.PVW, point: { x: 10, y: 10 } };
    isDropped.push(await dropSourceOnScreen(source, place));
  }
  expect(isDropped).toEqual([true, false]);
  expect(resourceNoticesAtom.get()).toMatchObject([{ msg: expect.stringContaining('already shows') }]);
});

test('an interlaced source in a shown live background raises one alert, until it is made progressive', async () => {
  const { send, device, untilReported } = await startLiveReports();
  const [stored] = device(A).liveBkgSourceList;
  const source = { id: 4, type: input, outputId: 102, primary: { sourceId: 4, sourceType: input } };
  if (stored) send(A, 'POST interface/live-bkg/update', [{ ...stored, sourceList: [source] }]);
  // An alert needs a background layer that is switched on and shows this live background, so the
  // commands below set both the source and the switch.
  const layers = device(A).layerList.filter(
    ({ layerIdObj }) => layerIdObj.type === LayerTypeBit.bkg && layerIdObj.screenGuid === LEFT_WING,
  );
  const general = { sourceId: stored?.id ?? 0, sourceType: LayerSourceType.liveBKG };
  send(
    A,
    'PUT layers/source',
    layers.map(({ layerId }) => ({ layerId, source: { general } })),
  );
  send(
    A,
    'PUT layers/switch',
    layers.map(({ layerId }) => ({ layerId, enable: OnOff.on })),
  );
  await untilReported(A);
  const readAlerts = () => useAlertStore.getState().alertList.map(({ data }) => data.message);
  // The list must hold exactly one alert, however many layers of the screen show the live
  // background, since screens are counted once.
  await expect.poll(readAlerts).toEqual([expect.stringMatching(/Interlaced .* Left wing/)]);
  // The alert keeps its id, which is made from the screen's guid, so the new name replaces its
  // text and adds no second alert.
  send(A, 'POST vexhub/screen/normal-update-name', { guid: LEFT_WING, name: 'Balcony' });
  await expect.poll(readAlerts).toEqual([expect.stringMatching(/Interlaced .* Balcony/)]);
  send(A, 'PUT interface/remove-interlace', [{ interfaceId: 4, removeInterlace: { enable: OnOff.on } }]);
  await expect.poll(readAlerts).toEqual([]);
});

test('an input of another device is made progressive there', async () => {
  const { send } = await startLiveReports();
  const group = { linkName: 'Stage', isEdit: false, currentGroupName: '', selectedLinkInfo: NO_LINK_GROUP };
  await handleEditConfirm({ ...group, selectedDevices: [{ sn: A }, { sn: B }], onSuccess() {} });
  await shareLinkSources([4], A);
  await expect.poll(() => getLinkedInterfaces(B)).toHaveLength(1);
  // Reads the linked input at each call, as B knows it under an interface id of its own.
  const isUnsupported = () => isInterlacedSourceUnsupported(B, input, getLinkedInterfaces(B)[0]?.interfaceId ?? 0);
  expect(isUnsupported()).toBe(true);
  // The command goes to A, where the input is connected. The check for B has to follow it, because
  // it judges the signal at its origin.
  send(A, 'PUT interface/remove-interlace', [{ interfaceId: 4, removeInterlace: { enable: OnOff.on } }]);
  await expect.poll(isUnsupported).toBe(false);
});

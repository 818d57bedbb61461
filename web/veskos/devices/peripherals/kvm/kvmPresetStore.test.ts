/*
 * Tests the rules for screens and swipes as plain functions, and then the preset store against the
 * service of a live console. The store tests compare two views: the list that the cards would
 * draw, and what the service has stored. Faults are added to delay, refuse or cut off requests, so
 * that edits, readings and deletions overlap. Where a promise is kept and awaited later, the lines
 * in between run on purpose while the request is under way.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { toastStore } from '../../../../kit/toast/toast';
import { SETTLED_MS } from '../../../api/changes/confirmChange';
import { KvmSource } from '../../../foundation/enums/peripherals';
import { createKvmPresetStore } from './kvmPresetStore';
import { countPages, resizeScreen, setScreenCount } from './kvmScreens';
import { swipeDirection } from './swipeDirection';

/**
 * The main screen is 3 although there are no screens yet, so the number has to be checked against
 * the count that is set.
 */
const SETTINGS = { name: '', source: 1, mainScreenIndex: 3, mediaScreens: [] };
const withScreens = (count: number) => setScreenCount(SETTINGS, count, 7);

beforeEach(() => toastStore.setState({ newest: undefined }));

// Each row gives the old count, the new count, the main screen and the pages. Main screen 3
// survives a cut to 3 screens, but with 2 it no longer exists and falls back to 1. Five screens
// still fit on one page, and 16 need four.
test.for([
  [4, 3, 3, 1],
  [4, 2, 1, 1],
  [6, 5, 3, 1],
  [1, 16, 3, 4],
] as const)('from %i screens to %i the main screen is %i, on %i pages', ([from, to, main, pages]) => {
  // The main screen is set to 3 again, since building a list of one screen may already have moved
  // it.
  const { mediaScreens, mainScreenIndex } = setScreenCount({ ...withScreens(from), mainScreenIndex: 3 }, to, 7);
  expect(mediaScreens.map(({ screenIndex }) => screenIndex)).toEqual(Array.from({ length: to }, (_, at) => at + 1));
  expect(mediaScreens.at(-1)).toMatchObject({ presetID: 7, screenWidth: 1920, screenHeight: 1080 });
  expect([mainScreenIndex, countPages(mediaScreens)]).toEqual([main, pages]);
});

// A finger that goes left asks for the next page, and one that hardly moves for nothing. Exact
// diagonals are not symmetrical: 30, 30 counts as sideways, but 30, -30 as up.
test.for([
  [1, 1, undefined],
  [-30, 5, 'next'],
  [-30, 30, 'next'],
  [30, -5, 'previous'],
  [30, 30, 'previous'],
  [30, -30, 'up'],
  [0, 30, 'down'],
] as const)('a finger that goes by %i, %i: %s', ([pageX, pageY, direction]) => {
  expect(swipeDirection({ pageX: 0, pageY: 0 }, { pageX, pageY })).toBe(direction);
});

/**
 * Gives a store with two presets, the one that the service begins with and one that is added. The
 * list and the stored presets are functions, so each call reads the present state and not that of
 * the opening.
 */
async function openPresets() {
  const { service, readSent, other } = await startLiveConsole();
  service.faults.add({ kind: 'sparse' });
  const presets = createKvmPresetStore();
  await presets.getKvm();
  await presets.addKvm();
  const list = () => presets.store.getState().kvmPresetList;
  const begin = (place: number) => presets.presetSetting.begin(list().slice(place, place + 1));
  return { ...presets, service, readSent, other, list, begin, stored: () => service.state.kvm.presets };
}

test('the edits of two cards both arrive, each in one request, and an answer takes back no newer typing', async () => {
  const { begin, stored, readSent, list, service } = await openPresets();
  // The delay holds the answers back long enough for the second gesture on the first card to begin
  // before they arrive.
  service.faults.add({ kind: 'delay', endpoint: 'PUT vexhub/media/kvm-preset', delayMs: 100 });
  const [first, second] = [begin(0), begin(1)];
  // Three moves within one gesture are sent together as one request.
  for (const name of ['A', 'An', 'Any']) first.move((settings) => ({ ...settings, name }));
  second.move((settings) => resizeScreen(settings, 1, { screenWidth: 800 }));
  const ended = Promise.all([first.end(), second.end()]);
  const again = begin(0);
  again.move((settings) => ({ ...settings, name: 'Any other' }));
  await ended;
  // The answer to Any has arrived by now, and the newer text must still stand.
  expect(list()[0]?.name).toBe('Any other');
  await again.end();
  expect(stored()).toMatchObject([{ name: 'Any other' }, { mediaScreens: [{ screenWidth: 800 }] }]);
  // Five moves were made in three gestures, and each gesture sent one request.
  expect(readSent('PUT vexhub/media/kvm-preset')).toHaveLength(3);
});

test('what the service refuses is put back and told, and it is not asked to activate by itself without end', async () => {
  const { begin, updatePresetActive, activateOne, list, stored, service, readSent } = await openPresets();
  service.faults.add({ kind: 'refusal', code: 1, endpoint: 'PUT vexhub/media/kvm-preset' });
  service.faults.add({ kind: 'refusal', code: 1, endpoint: 'PUT vexhub/media/kvm-preset-active' });
  const gesture = begin(0);
  gesture.move((settings) => ({ ...settings, name: 'Refused' }));
  await gesture.end();
  expect(list()[0]?.name).toBe('Playback desk');
  expect(toastStore.getState().newest?.kind).toBe('error');

  const change = updatePresetActive(list()[1]?.id ?? 0);
  // The change is visible before the service has answered. The refusal then turns 0, 1 back into
  // 1, 0.
  expect(list().map(({ active }) => active)).toEqual([0, 1]);
  await change;
  expect(list().map(({ active }) => active)).toEqual([1, 0]);

  // The service now reports no active preset, which is the case in which the store could ask for
  // one by itself.
  service.happen(({ state }) => {
    for (const preset of state.kvm.presets) preset.active = 0;
  });
  expect(stored()[0]?.active).toBe(0);
  // The one request is that of the refused change above. Neither the report nor the direct call
  // below adds another.
  expect(readSent('PUT vexhub/media/kvm-preset-active')).toHaveLength(1);
  activateOne();
  expect(readSent('PUT vexhub/media/kvm-preset-active')).toHaveLength(1);
});

test('a preset that is still being deleted does not count as the one that has to stay', async () => {
  const { deleteKvm, leavesOne, list, service } = await openPresets();
  const [first = 0, second = 0] = list().map(({ id }) => id);
  expect(leavesOne([second])).toBe(true);
  service.faults.add({ kind: 'refusal', code: 1, endpoint: 'DELETE vexhub/media/kvm-preset' });
  // Not awaited, so that the next line sees the deletion under way. The first preset no longer
  // counts, and deleting the second would leave none.
  const deletion = deleteKvm([first]);
  expect(leavesOne([second])).toBe(false);
  await deletion;
  // The refusal has brought the first preset back, so it counts again as the one that stays.
  expect(leavesOne([second])).toBe(true);
});

test('a preset that a slow service deletes long after its answer was given up leaves the list', async () => {
  const { deleteKvm, list, service } = await openPresets();
  // Only timeouts are faked, so that the long waits for an answer pass quickly while other clocks
  // run on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const [first, second] = list().map(({ id }) => id);
  service.faults.add({ kind: 'disconnect', endpoint: 'DELETE vexhub/media/kvm-preset', times: 1 });
  let isOver = false;
  void deleteKvm([first ?? 0]).then(() => {
    isOver = true;
  });
  // Time moves in small steps until the deletion settles, so the test need not know how long the
  // store waits.
  while (!isOver) await vi.advanceTimersByTimeAsync(100);
  // The service has deleted nothing so far, so both presets are listed.
  expect(list().map(({ id }) => id)).toEqual([first, second]);
  // The deletion takes effect only now, and the store has to find that out without a new call from
  // the test.
  service.happen(({ state }) => void state.kvm.presets.shift());
  await vi.advanceTimersByTimeAsync(SETTLED_MS);
  await vi.waitUntil(() => list().length === 1);
});

test('what is typed, added and deleted while the presets are read again stays', async () => {
  const { begin, getKvm, addKvm, deleteKvm, list, stored, service } = await openPresets();
  // Only the first reading is held back, so that its answer arrives after the changes made below.
  service.faults.add({ kind: 'delay', endpoint: 'GET vexhub/media/kvm-preset', delayMs: 300, times: 1 });
  const reading = getKvm();
  const [, doomed] = list();
  await addKvm();
  await deleteKvm([doomed?.id ?? 0]);
  const gesture = begin(0);
  gesture.move((settings) => ({ ...settings, name: 'Typed' }));
  // The list that arrives here was asked for before the adding, deleting and typing, and must undo
  // none of them.
  await reading;
  const ids = stored().map(({ id }) => id);
  expect(list().map(({ id }) => id)).toEqual(ids);
  expect(list()[0]?.name).toBe('Typed');
  await gesture.end();
  expect(stored()[0]?.name).toBe('Typed');
});

test('an edit leaves what another console has changed of the same preset', async () => {
  const { presetSetting, list, stored, other } = await openPresets();
  const [preset = expect.unreachable()] = stored();
  const source = preset.source === KvmSource.MVR1 ? KvmSource.MVR2 : KvmSource.MVR1;
  // This goes to the service past the store, so the store may still hold the old source when both
  // edits begin.
  other('PUT vexhub/media/kvm-preset', { body: { ...preset, source } });
  const changes = [
    presetSetting.set(list().slice(0, 1), (settings) => ({ ...settings, name: 'Renamed' })),
    presetSetting.set(list().slice(0, 1), (settings) => resizeScreen(settings, 1, { screenWidth: 800 })),
  ];
  // Both edits start from the same list. If either sent its copy whole, it would take back the
  // other edit or the new source.
  expect(await Promise.all(changes)).toEqual([true, true]);
  expect(stored()[0]).toMatchObject({ source, name: 'Renamed', mediaScreens: [{ screenWidth: 800 }] });
  expect(list()).toEqual(stored());
});

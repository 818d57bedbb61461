/*
 * Checks how a changed test pattern is completed, and how a form passes it on to simulated
 * devices. The first tests call the parameter table and the rules directly. The others start live
 * screens, drive a form as an operator would, and compare three things: what the form shows, what
 * was requested, and what devices A and B hold. The parameter table must be loaded before the
 * tests, because the rules fall back to empty flags without it. Changes by another console arrive
 * later through the store, so the tests poll before they go on.
 */
import { readFileSync } from 'node:fs';
import { beforeAll, expect, test, vi } from 'vitest';
import { describedBy } from '../../../../tests/support/describedDevice';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { readShare } from '../../../../tests/support/readShare';
import { A, B, MAIN } from '../../../../tests/support/showBench';
import { changeField } from '../../../kit/form/changeField';
import { readFields } from '../../../kit/form/readFields';
import { deviceManager } from '../../device/core/DeviceManager';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { TestPatternGridKind as Kind, OnOff, TestPatternType as Type } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { ScreenTestPattern } from '../../foundation/types/screenOutput';
import { createScreen } from '../lifecycle/createScreen';
import { listMemberShares } from '../model/memberShares';
import { deleteOutputs } from '../mosaic/changeOutputs';
import { useScreenStore } from '../stores/screenStore';
import { createTestPatternForm } from './createTestPatternForm';
import { getTestPatternParams, loadTestPatternParams } from './testPatternParams';
import { settleTestPattern } from './testPatternRules';
import { toClassicTestPatternSection, toNewTestPatternSection } from './testPatternSections';

/**
 * The tests use the table that the console itself is served, so a change to that JSON file can
 * change their outcomes.
 */
const shipped = readFileSync('web/veskos/public/config/uiFeature/testPatternParamConfig.json', 'utf8');

// The loader keeps its result in the module, so the stubs are needed only during this one call. It
// logs a failed load instead of throwing, and such a failure would show up later as missing flags
// in the tests.
beforeAll(async () => {
  vi.stubGlobal('document', { baseURI: 'http://console/' });
  // The two added keys must be skipped by the loader. The word is not a number, but Number('') is
  // 0, so an empty key would pass for a type if the loader did not test for it.
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ ...JSON.parse(shipped), grid: {}, '': {} })));
  await loadTestPatternParams();
  vi.unstubAllGlobals();
});

/**
 * Brightness, speed, line width, position and borders all differ from the defaults of a new type,
 * so a reset is visible in the outcome. For example, bright is 2 here and 4 after a reset.
 */
const pattern = (changes: Partial<ScreenTestPattern>): ScreenTestPattern => ({
  enable: 1,
  type: Type.grid,
  bright: 2,
  speed: 3,
  gridType: 0,
  grid: 7,
  verticalGrid: 64,
  gridLineWidth: 4,
  position: 1,
  screenBorder: 1,
  interfaceBorder: 1,
  ...changes,
});

// Both lookups without an entry give the same empty object, so callers can read a flag without
// checking first.
test('only numbers name a type of patterns in the file', () => {
  expect(getTestPatternParams(Type.grid).grid?.isSupport).toBe(true);
  expect([getTestPatternParams(Type.none), getTestPatternParams(undefined)]).toEqual([{}, {}]);
});

// Each row gives a title, what differs in the old pattern, what the operator changes, and the
// fields to expect. A spacing of 90 survives the move between whole-screen types, while 101
// exceeds the threshold of 100 and becomes 64. In the last row the spacings are 60 and 40, so a
// line of 64 shrinks to the smaller one, 40.
test.each<[string, Partial<ScreenTestPattern>, Partial<ScreenTestPattern>, Partial<ScreenTestPattern>]>([
  ['pixels say nothing about levels', { grid: 300 }, { bright: 3 }, { grid: 5, gridLineWidth: 4 }],
  ['another type starts anew', {}, { type: Type.white }, { bright: 4, gridLineWidth: 1, position: 3, enable: 1 }],
  ['its spacing is in pixels', {}, { type: Type.circles }, { grid: 64, verticalGrid: 64, gridType: Kind.gridPx }],
  ['or in levels', { type: Type.circles, grid: 99 }, { type: Type.grid }, { grid: 5, gridType: Kind.gridGear }],
  ['whole-screen patterns share it', { type: Type.circles, grid: 90 }, { type: Type.gridWithName }, { grid: 90 }],
  ['but not a large one', { type: Type.circles, grid: 101 }, { type: Type.gridWithName }, { grid: 64 }],
  ['a grid keeps its spacing', {}, { bright: 1 }, { grid: 7, bright: 1, gridLineWidth: 4 }],
  ['lines leave room', { type: Type.circles, gridLineWidth: 30 }, { grid: 20 }, { grid: 20, gridLineWidth: 20 }],
  [
    'in both directions',
    { type: Type.circles, grid: 60 },
    { gridLineWidth: 64, verticalGrid: 40 },
    { gridLineWidth: 40 },
  ],
])('%s', (_what, old, change, outcome) => {
  // The change is laid over the complete old pattern, as the form does it. With levels counted, a
  // grid of 300 lies outside 0 to 10 and becomes level 5.
  const before = pattern(old);
  expect(settleTestPattern(before, { ...before, ...change }, true)).toMatchObject(outcome);
});

/**
 * The call to expect.unreachable throws, so callers get a screen and never undefined.
 */
const findNamed = (name: string) =>
  useScreenStore.getState().allScreen.find((screen) => screen.name === name) ?? expect.unreachable();

/**
 * Each call makes a form with a waiting pattern of its own, while the screens behind it come from
 * the shared store.
 */
function openForm(guid: string) {
  const form = createTestPatternForm(true);
  // The shares are listed anew on each call, so a read after a poll sees what the devices have
  // reported since.
  const list = () => listMemberShares(useScreenStore.getState(), findScreen(guid) ?? expect.unreachable());
  function read(path: string) {
    const isShown = list().some(({ testPattern }) => testPattern.enable);
    return readFields(toNewTestPatternSection(form.setting, isShown), list()).find(({ field }) => field.path === path);
  }
  // The value is the one an operator sees, and changeField turns it into a change of the stored
  // pattern: 50 per cent of brightness is stored as 2, in steps of 25.
  const set = (path: string, shown: unknown) =>
    form.setting.set(list(), changeField(read(path)?.field ?? expect.unreachable(), shown) ?? expect.unreachable());
  // The last property must follow the spread, because it replaces the form's own apply with one
  // that needs no list.
  return { ...form, read, set, apply: () => form.apply(list()) };
}

test('a whole-screen pattern waits until it is switched on or applied, and locks the outputs', async () => {
  const { device, service, readSent, toasts } = await startLiveScreens();
  const heldBy = (sn: string) => device(sn).screenList.find(({ guid }) => guid === MAIN)?.testPattern;
  const { read, set, apply, held } = openForm(MAIN);

  // This changes the type without touching the switch, so the pattern stays in the form and no
  // request goes out.
  await set('type', Type.gridWithName);
  expect([read('type')?.value, readSent('PUT screen/test-pattern')]).toEqual([Type.gridWithName, []]);
  // The path is that of the stored field, which a whole-screen pattern uses for its horizontal
  // spacing in pixels.
  expect(read('grid')).toMatchObject({ unique: 'horizontalSpace', max: 960, value: 64 });

  // The refusal happens once, so the first attempt to switch on fails and the same call succeeds
  // afterwards.
  service.faults.add({
    kind: 'refusal',
    endpoint: 'PUT screen/test-pattern',
    code: ReplyCode.galleryLoading,
    times: 1,
  });
  expect(await set('enable', true)).toBe(false);
  // The switch is read from the screen and not from the waiting pattern, so it still shows off
  // after the refusal, while the entered type is kept.
  expect([read('enable')?.value, read('type')?.value]).toEqual([false, Type.gridWithName]);
  expect(toasts).toEqual([expect.stringContaining('Gallery is loading')]);
  expect(await set('enable', true)).toBe(true);
  expect([A, B].map(heldBy)).toMatchObject([
    { enable: 1, type: 101 },
    { enable: 1, type: 101, gridType: Kind.gridPx },
  ]);
  // Once the devices have taken the pattern nothing waits, and the form shows their own values
  // again.
  expect(held.get()).toEqual({ isSending: false });

  // The pattern is already on, but a new brightness is no switching, so device B keeps the default
  // of 4 until apply sends 2.
  await set('bright', 50);
  expect([read('bright')?.value, heldBy(B)?.bright]).toEqual([50, 4]);
  await apply();
  expect([A, B].map((sn) => heldBy(sn)?.bright)).toEqual([2, 2]);

  expect(await deleteOutputs(MAIN, [`${A}_101`])).toBe(false);
  expect(toasts.at(-1)).toContain('test pattern is enabled');
  // Switching off is sent at once even for a type that otherwise waits, and this releases the
  // outputs.
  await set('enable', false);
  expect(await deleteOutputs(MAIN, [`${A}_101`])).toBe(true);
});

test('what waits here never brings back a pattern that another console has switched off', async () => {
  const { device, other } = await startLiveScreens();
  const heldBy = (sn: string) => device(sn).screenList.find(({ guid }) => guid === MAIN)?.testPattern;
  const { read, set, apply } = openForm(MAIN);
  await set('type', Type.gridWithName);
  await set('enable', true);
  await set('bright', 50);
  const { screenId } = findScreen(MAIN) ?? expect.unreachable();
  // The other console sends a whole pattern, so it starts from what A holds and differs only in
  // the switch.
  const testPattern = pattern({ ...heldBy(A), enable: OnOff.off });
  other('PUT screen/test-pattern', { sn: A, guid: MAIN, body: [{ screenId, testPattern }] });
  // Both values matter here: the store has learnt that the pattern is off, and the brightness
  // still waits in the form.
  await expect.poll(() => [read('enable')?.value, read('bright')?.value]).toEqual([false, 50]);
  // Apply never counts as switching, so each screen keeps its own enable and only the brightness
  // changes.
  await apply();
  expect([A, B].map(heldBy)).toMatchObject([
    { enable: 0, bright: 2 },
    { enable: 0, bright: 2 },
  ]);
});

test('other patterns are sent at once, with one request for all screens of a group', async () => {
  const { device, readSent } = await startLiveScreens();
  const wings = ['Left wing', 'Right wing'].map((name) => findNamed(name).guid);
  const { guid = '' } = await createScreen({ kind: 'superScreen', name: 'Wings', members: wings });
  await expect.poll(() => findScreen(guid)).toBeDefined();
  const { set } = openForm(guid);
  await set('type', Type.red);
  await set('enable', true);
  // One request is for the type and one for the switch. The group consists of exactly these two
  // wings; a request for each wing would make four.
  expect(readSent('PUT screen/test-pattern')).toHaveLength(2);
  const shown = [A, B].flatMap((sn) => device(sn).screenList.filter((share) => share.testPattern.enable === OnOff.on));
  expect(shown.map((share) => [share.guid, share.testPattern.type])).toEqual(wings.map((one) => [one, Type.red]));
});

test('each of two screens gets its own pattern while the first request is still under way', async () => {
  const { device } = await startLiveScreens();
  const [main, wing] = [findNamed('Main'), findNamed('Left wing')].map(({ guid }) => ({ guid, ...openForm(guid) }));
  if (!main || !wing) expect.unreachable();
  // No call is awaited before the next starts. Both forms send through the same setting, so the
  // later green must win on Main without losing the red of the wing.
  const changes = [main.set('type', Type.white), main.set('type', Type.green), wing.set('type', Type.red)];
  expect(await Promise.all(changes)).toEqual([true, true, true]);
  const typeOf = (guid: string) => device(A).screenList.find((share) => share.guid === guid)?.testPattern.type;
  expect([main, wing].map(({ guid }) => typeOf(guid))).toEqual([Type.green, Type.red]);
});

test('a screen that got its outputs after it was selected can show a pattern', async () => {
  const { device } = await startLiveScreens();
  const shares = listMemberShares(useScreenStore.getState(), findScreen(MAIN) ?? expect.unreachable());
  // These copies stand for an outdated selection without outputs. The form looks up the current
  // share before it checks for obstacles, so they must not bar the change.
  const selected = shares.map((share) => ({ ...share, mosaic: { ...share.mosaic, outputs: [] } }));
  const { setting } = createTestPatternForm(true);
  expect(await setting.set(selected, (now) => ({ ...now, type: Type.white, enable: OnOff.on }))).toBe(true);
  const gesture = setting.begin(selected);
  expect([gesture.move((now) => ({ ...now, bright: 1 })), await gesture.end()]).toEqual([true, true]);
  const held = [A, B].map((sn) => device(sn).screenList.find(({ guid }) => guid === MAIN)?.testPattern);
  expect(held).toMatchObject(Array(2).fill({ type: Type.white, enable: OnOff.on, bright: 1 }));
});

test('an older device has neither patterns for the whole screen nor levels', async () => {
  const { setting } = createTestPatternForm(false);
  await startLiveScreens();
  const wall = findNamed('Side LED');
  const shares = listMemberShares(useScreenStore.getState(), wall);
  const [grid] = shares.map((share) => ({ ...share, testPattern: pattern({ grid: 64 }) }));
  const fields = readFields(
    toClassicTestPatternSection({ ...setting, read: () => pattern({}) }, true),
    grid ? [grid] : [],
  );
  // Fourteen types have a picture; without the two for the whole screen, gridWithName and circles,
  // twelve are left.
  expect(fields.find(({ field }) => field.path === 'type')?.options).toHaveLength(12);
  expect(fields.find(({ field }) => field.path === 'grid')).toMatchObject({
    labelId: 'device-attribute-gridPx',
    max: 256,
  });
});

test('the spacing of a grid has the usual limit on a device that gives none', async () => {
  await startLiveScreens();
  const screen = '<Device><Screens><Screen Type="2"><Features/></Screen></Screens></Device>';
  // Only A gets this description, which says nothing about test patterns, so the shares below are
  // narrowed to A.
  deviceManager.changeDeviceSection(A, DeviceStoreKey.xml, () => describedBy({ 'device/screen_2.xml': screen }));
  const { setting } = createTestPatternForm(false);
  const main = findScreen(MAIN) ?? expect.unreachable();
  const shares = listMemberShares(useScreenStore.getState(), main).filter(({ sn }) => sn === A);
  const section = toClassicTestPatternSection({ ...setting, read: () => pattern({}) }, true);
  expect(readFields(section, shares).find(({ field }) => field.path === 'grid')).toMatchObject({ min: 1, max: 1024 });
});

test('a drag never brings back a pattern that another console has switched off meanwhile', async () => {
  const { device, other } = await startLiveScreens();
  const heldBy = (sn: string) => device(sn).screenList.find(({ guid }) => guid === MAIN)?.testPattern;
  const { set, setting, read } = openForm(MAIN);
  await set('type', Type.white);
  await set('enable', true);
  const main = findScreen(MAIN) ?? expect.unreachable();
  const gesture = setting.begin(listMemberShares(useScreenStore.getState(), main));
  gesture.move((now) => ({ ...now, bright: 3 }));
  // The first move must have reached the device before the other console acts, or the switch-off
  // would not fall between two moves.
  await expect.poll(() => heldBy(A)?.bright).toBe(3);
  const testPattern = pattern({ ...heldBy(A), enable: OnOff.off });
  other('PUT screen/test-pattern', { sn: A, guid: MAIN, body: [{ screenId: main.screenId, testPattern }] });
  await expect.poll(() => read('enable')?.value).toBe(false);
  // The gesture began while the pattern was on, yet this move takes enable from the current share,
  // so only the brightness changes.
  gesture.move((now) => ({ ...now, bright: 1 }));
  expect(await gesture.end()).toBe(true);
  expect([A, B].map(heldBy)).toMatchObject([
    { enable: 0, bright: 1 },
    { enable: 0, bright: 1 },
  ]);
});

test('only the switch of a group puts a pattern on its screens, or takes it off', async () => {
  const { service, device, other } = await startLiveScreens();
  const { screenId } = findNamed('Main');
  const testPattern = pattern({ enable: OnOff.off, type: Type.none });
  other('PUT screen/test-pattern', { sn: A, guid: MAIN, body: [{ screenId, testPattern }] });
  await expect.poll(() => readShare(findNamed('Main'))?.testPattern.type).toBe(Type.none);
  const members = ['Main', 'Left wing', 'Right wing'].map((name) => findNamed(name).guid);
  const { guid = '' } = await createScreen({ kind: 'superScreen', name: 'All', members });
  await expect.poll(() => findScreen(guid)).toBeDefined();
  // Gives the distinct states of each member over both devices. A single entry such as 'off 2'
  // means that all its shares agree.
  const shownOn = () =>
    members.map((member) => {
      const shares = [A, B].flatMap((sn) => device(sn).screenList.filter((share) => share.guid === member));
      return [...new Set(shares.map(({ testPattern: { enable, bright } }) => `${enable ? 'on' : 'off'} ${bright}`))];
    });
  for (const member of members.slice(1)) {
    const { set } = openForm(member);
    await set('type', Type.white);
    await set('enable', true);
  }
  const group = openForm(guid);
  // Main is off and the wings are on; one screen that shows the pattern is enough for the switch
  // of the group to read as on.
  expect(group.read('enable')).toMatchObject({ value: true, obstacle: undefined });
  await group.set('type', Type.white);
  await group.set('bright', 50);
  expect(shownOn()).toEqual([['off 2'], ['on 2'], ['on 2']]);
  // The screens of a device that refuses keep none of the others from the change.
  service.faults.add({ kind: 'refusal', code: ReplyCode.badParameter, endpoint: 'PUT screen/test-pattern', sn: A });
  await group.set('bright', 100);
  expect(shownOn()).toEqual([['off 2'], ['on 2'], ['on 4']]);
  service.faults.clear();
  // Main is off already, so comparing its enable before and after would reveal no switching. The
  // form also tries the change on the opposite state, and sees that it ends in off either way. All
  // screens then get one pattern, which takes the right wing from 4 back to 2.
  await group.set('enable', false);
  expect(shownOn()).toEqual([['off 2'], ['off 2'], ['off 2']]);
});

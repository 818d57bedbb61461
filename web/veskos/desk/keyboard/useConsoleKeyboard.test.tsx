import '../../../../tests/support/drawnInProcess';
import { setTimeout } from 'node:timers/promises';
import { act, cleanup, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { ConsoleKeyCode as Key } from '../../foundation/enums/desk';
import { AreaCombination, ConfigType, ConsoleType } from '../../foundation/enums/deskConfig';
import { KeyLight, KeyStateCode } from '../../foundation/enums/deskKeys';
import { CommandCategory as Area } from '../../foundation/enums/keyArea';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { LocaleContext } from '../../foundation/instances/localeContext';
import { LocaleId } from '../../foundation/messages/localeId';
import type { CustomConfig, KeyAreaConfig } from '../../foundation/types/deskConfig';
import type { KeyArea, KeyButton } from '../../foundation/types/deskKeys';
import { getModelPanelLayout, LARGE_PANEL_LAYOUT } from '../keys/layouts';
import { assignAreaKeyModes } from '../keys/paging';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { reviveKeys } from './keyActions';
import { type ConsoleKeyboardOptions, useConsoleKeyboard } from './useConsoleKeyboard';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

afterEach(cleanup);
beforeEach(() => {
  useBizModelStore.setState(useBizModelStore.getInitialState(), true);
  useConsoleConfigStore.setState(useConsoleConfigStore.getInitialState(), true);
  useConsoleConfigStore.setState({ consoleType: ConsoleType.orlanpro });
});

const configure = (areaFixId: number, areaType: Area, joins = false): KeyAreaConfig => {
  const keysOf = (id: number) => LARGE_PANEL_LAYOUT[id - 1]?.children.filter(({ isBar }) => !isBar) ?? [];
  const toConfig = ({ key }: KeyButton) => ({ keyCode: key, keyIndex: 0, pageIndex: 0, keyMode: Key.unbind });
  const first = assignAreaKeyModes(keysOf(areaFixId).map(toConfig), areaType);
  if (!joins) return { id: 70 + areaFixId, areaFixId, areaType, keyList: first };
  Object.assign(first.at(-1) ?? {}, { keyMode: Key.screen });
  const keyList = [...first, ...assignAreaKeyModes(keysOf(areaFixId + 1).map(toConfig), areaType, 16)];
  return { areaFixId, areaType, combination: AreaCombination.combination, keyList };
};

const functions = (...modes: Key[]): KeyAreaConfig => ({
  areaFixId: 13,
  areaType: Area.custom,
  keyList: modes.map((keyMode, at) => ({ keyCode: 253 + 2 * at, keyIndex: at + 1, pageIndex: 0, keyMode })),
});

const toConfig = (...areaList: KeyAreaConfig[]) => ({ configID: 1, areaList }) as CustomConfig;

const InEnglish = ({ children }: { children: ReactNode }) => (
  <LocaleContext value={{ locale: LocaleId.enUS, setLocale() {} }}>{children}</LocaleContext>
);

function show(config: CustomConfig, options: Partial<ConsoleKeyboardOptions> = {}) {
  const view = renderHook(
    (props: Partial<ConsoleKeyboardOptions>) =>
      useConsoleKeyboard({ layout: LARGE_PANEL_LAYOUT, config, ...options, ...props }),
    { wrapper: InEnglish },
  );
  const find = (number: number) =>
    view.result.current.keyboard
      .flatMap(({ children }: KeyArea) => children)
      .find(({ key }) => key === number) as KeyButton;
  return { ...view, find, keys: () => view.result.current };
}

const item = (at: number) => ({ id: `${at}`, name: `Screen ${at}`, keyPosition: [at], areaType: Area.screen });

test('a live desk hears of every key, each press before its release, and of the end of all', async () => {
  const { readSent } = await startLiveConsole();
  const { keys, find, unmount } = show(toConfig(functions(Key.cut, Key.take)), { configType: ConfigType.defalut });
  const [cut, take] = [find(253), find(255)];
  void keys().pressKey(cut);
  void keys().pressKey(take);
  await keys().releaseKey(cut);
  unmount();
  const readActions = () => readSent('PUT vexhub/video-station/key/action').flat();
  await expect.poll(readActions).toHaveLength(4);
  expect(readActions().map((action) => Object.values(action as object))).toEqual([
    [253, 0],
    [255, 0],
    [253, 1],
    [255, 1],
  ]);
});

test('a press that had to wait while the service was silent is not carried out later', async () => {
  const { readSent, service } = await startLiveConsole();
  const endpoint = 'PUT vexhub/video-station/key/action';
  service.faults.add({ kind: 'delay', endpoint, delayMs: 1200, times: 1 });
  const { keys, find } = show(toConfig(functions(Key.cut, Key.take)), { configType: ConfigType.defalut });
  void keys().pressKey(find(253));
  void keys().pressKey(find(255));
  await Promise.all([keys().releaseKey(find(255)), keys().releaseKey(find(253))]);
  await keys().pressKey(find(255));
  await keys().releaseKey();
  const readKeys = () => readSent(endpoint).flat();
  await expect.poll(readKeys).toHaveLength(4);
  expect(readKeys().map((action) => Object.values(action as object).join())).toEqual([
    '253,0',
    '253,1',
    '255,0',
    '255,1',
  ]);
});

test('a release that the service could not hear is told again, or it would take the key as held', async () => {
  const { readSent, service } = await startLiveConsole();
  const endpoint = 'PUT vexhub/video-station/key/action';
  const { keys, find } = show(toConfig(functions(Key.cut)), { configType: ConfigType.defalut });
  await keys().pressKey(find(253));
  await expect.poll(() => readSent(endpoint)).toHaveLength(1);
  service.faults.add({ kind: 'disconnect', endpoint, times: 1 });
  await keys().releaseKey();
  const release = [{ key: 253, state: 1 }];
  await expect.poll(() => readSent(endpoint)).toEqual([[{ key: 253, state: 0 }], release, release]);
});

test('a key that is held on a small console is let go there, whichever desk is chosen meanwhile', async () => {
  const { answer } = await startLiveConsole();
  const listAddresses = () =>
    answer.mock.calls.flatMap(([{ name, headers }]) => (name.endsWith('key/action') ? [headers.ip] : []));
  const { keys, find } = show(toConfig(functions(Key.cut)), { configType: ConfigType.defalut });
  useConsoleConfigStore.setState({ consoleType: ConsoleType.orlanmini, orlanminiSelectedSn: 'SIM29711A' });
  await keys().pressKey(find(253));
  await expect.poll(listAddresses).toHaveLength(1);
  useConsoleConfigStore.setState({ consoleType: ConsoleType.orlanpro });
  await keys().releaseKey();
  const [pressedAt, ...releasedAt] = listAddresses();
  expect(releasedAt).toEqual([pressedAt]);
});

test('while keys are laid out, page keys turn the desk without effect, and others take what waits for a key', async () => {
  const { answer } = await startLiveConsole();
  const sent = () =>
    answer.mock.calls.flatMap(([{ name, body }]) =>
      name.includes('video-station') ? [[name.split('/').at(-1), body]] : [],
    );
  useConsoleConfigStore.setState({ activeHabitConfig: { id: 2, configId: 1, defaultHabit: true, keyPositions: [] } });
  useBizModelStore.setState({ engineData: { identify: 'show' }, screenListModel: [item(1)] });
  CustomConfigStore.setState({ waitBindList: [item(1)], configType: ConfigType.useConfig });
  const { keys, find } = show(toConfig(configure(1, Area.screen)));
  act(() => keys().refreshBusinessKeys());

  void keys().pressKey(find(23));
  await keys().releaseKey();
  expect(sent()).toEqual([
    ['response-state', { state: 0 }],
    ['action', [{ key: 23, state: 0 }]],
    ['action', [{ key: 23, state: 1 }]],
    ['response-state', { state: 1 }],
  ]);

  await keys().pressKey(find(1));
  await keys().releaseKey();
  const place = { areaType: Area.screen, areaId: 71, keyPosition: 2, currentPage: 0, currentPagePos: 2 };
  const businessObjects = [{ id: '1', originId: 'show' }];
  expect(sent().filter(([name]) => name === 'singleBinding')).toEqual([
    ['singleBinding', { ...place, businessObjects, configId: 1, habitId: 2, projectId: 'show', bindingWay: 0 }],
  ]);
  CustomConfigStore.setState(CustomConfigStore.getInitialState());
});

test.for([
  ['waits again', () => {}, [item(1)]],
  [
    'waits no longer once another one was picked',
    () => CustomConfigStore.setState({ waitBindList: [item(2)] }),
    [item(2)],
  ],
  ['waits no longer once the editor was closed', () => CustomConfigStore.setState({ waitBindList: [] }), []],
] as const)('an object that a key has refused %s', async ([, goOn, waiting]) => {
  const { service } = await startLiveConsole();
  onTestFinished(() => CustomConfigStore.setState(CustomConfigStore.getInitialState()));
  service.faults.add({ kind: 'refusal', code: 7, endpoint: 'POST vexhub/video-station/position/singleBinding' });
  useConsoleConfigStore.setState({ activeHabitConfig: { id: 2, configId: 1, defaultHabit: true, keyPositions: [] } });
  useBizModelStore.setState({ engineData: { identify: 'show' }, screenListModel: [item(1)] });
  CustomConfigStore.setState({ waitBindList: [item(1)], configType: ConfigType.useConfig });
  const { keys, find } = show(toConfig(configure(1, Area.screen)));
  act(() => keys().refreshBusinessKeys());
  const press = keys().pressPageKey(find(1));
  goOn();
  await press;
  expect(CustomConfigStore.getState().waitBindList).toEqual(waiting);
});

test('a desk whose keys were off while it was laid out is told to act again until it has heard', async () => {
  const { readSent, service } = await startLiveConsole();
  const endpoint = 'PUT vexhub/video-station/key/response-state';
  const { keys, find } = show(toConfig(configure(1, Area.screen)), { configType: ConfigType.useConfig });
  await keys().pressPageKey(find(23));
  await expect.poll(() => readSent(endpoint)).toEqual([{ state: 0 }]);
  service.faults.add({ kind: 'disconnect', endpoint, times: 1 });
  await keys().releasePageKey();
  const on = { state: 1 };
  await expect.poll(() => readSent(endpoint)).toEqual([{ state: 0 }, on, on]);
});

test('keys that a page left off when it died act again at the next start, and are told so once', async () => {
  const { readSent } = await startLiveConsole();
  const readStates = () => readSent('PUT vexhub/video-station/key/response-state');
  const { keys, find } = show(toConfig(configure(1, Area.screen)), { configType: ConfigType.useConfig });
  await keys().pressPageKey(find(23));
  await expect.poll(readStates).toEqual([{ state: 0 }]);
  for (let starts = 0; starts < 2; starts++) {
    const stop = reviveKeys();
    await expect.poll(readStates).toEqual([{ state: 0 }, { state: 1 }]);
    await setTimeout(50);
    stop();
  }
  expect(readStates()).toHaveLength(2);
});

test('a click turns through the pages that the objects need, also of two joined areas', async () => {
  useConsoleConfigStore.setState({ screenListModel: [1, 2, 31, 60].map(item) });
  const { keys, find } = show(toConfig(configure(1, Area.screen, true)));
  act(() => keys().refreshBusinessKeys());
  const texts = () => [0, 1, 55].map((key) => find(key).text);
  expect(texts()).toEqual(['Screen 1', 'Screen 2', 'PAGE 1']);
  await act(() => keys().clickKey(find(55)));
  expect(texts()).toEqual(['Screen 31', '', 'PAGE 2']);
  expect(find(54).text).toBe('Screen 60');
  await act(() => keys().clickKey(find(55)));
  expect(texts()).toEqual(['Screen 1', 'Screen 2', 'PAGE 1']);
  await act(() => keys().clickKey(find(47)));
  expect(texts()[0]).toBe('Screen 1');
});

test('a small console counts the keys of an area by itself, whatever its configuration says of joined areas', () => {
  const screenListModel = [9, 23].map((at) => ({ ...item(at), snList: ['A'] }));
  useConsoleConfigStore.setState({ consoleType: ConsoleType.orlanmini, selectDeviceSn: 'A', screenListModel });
  const joined = { areaFixId: 1, areaType: Area.screen, combination: AreaCombination.combination, keyList: [] };
  const { keys, find } = show(toConfig(joined), { layout: getModelPanelLayout(ConsoleType.orlanmini) });
  act(() => keys().refreshBusinessKeys());
  expect(find(8)).toMatchObject({ keyIndex: 9, text: 'Screen 9' });
});

test('another kind of sources for a small console leaves what another console has changed of its keys', async () => {
  const { service } = await startLiveConsole();
  const orlanminiSelectedSn = 'SIM29711A';
  useConsoleConfigStore.setState({ consoleType: ConsoleType.orlanmini, orlanminiSelectedSn });
  const readStored = () => service.state.devices[orlanminiSelectedSn]?.desk?.configs[0] ?? expect.unreachable();
  const config = structuredClone(readStored());
  const layout = getModelPanelLayout(ConsoleType.orlanmini);
  const { keys } = show(config, { layout, configType: ConfigType.useConfig });
  service.happen(({ getDevice }) => {
    const key = getDevice(orlanminiSelectedSn).desk?.configs[0]?.areaList.at(-1)?.keyList[0];
    Object.assign(key ?? expect.unreachable(), { keyMode: Key.ftb });
  });

  service.faults.add({ kind: 'delay', endpoint: 'GET vexhub/video-station/key/custom', delayMs: 100, times: 1 });
  await Promise.all([Tab.Screen, Tab.Gallery].map((tab) => keys().batchUpdateSourceAreas(tab)));
  const typesOf = ({ areaList }: CustomConfig) => areaList.map(({ areaType }) => areaType);
  expect(typesOf(readStored())).toEqual(typesOf(config).map((type) => (type === Area.input ? Area.galleryBkg : type)));
  expect(typesOf(readStored())).toContain(Area.galleryBkg);
  expect(readStored().areaList.at(-1)?.keyList[0]?.keyMode).toBe(Key.ftb);
});

test('functions have their names at once, also in the place of objects', () => {
  const area = configure(1, Area.custom);
  Object.assign(area.keyList[0] ?? {}, { keyMode: Key.frz });
  const { find } = show(toConfig(area, functions(Key.ftb)));
  expect([0, 1, 253].map((key) => find(key).text)).toEqual(['FRZ', '', 'FTB']);
});

test('the keys show what the service reports, in the words of the page', () => {
  const sources = configure(3, Area.input);
  Object.assign(sources.keyList[14] ?? {}, { keyMode: Key.inputSwitch });
  const inputSwitch = sources.keyList[14]?.keyCode ?? 0;
  const { find, rerender } = show(toConfig(sources, functions(Key.frz, Key.ftb)), { configType: ConfigType.defalut });
  const text = (number: number) => [find(number).text, find(number).state];
  expect(text(253)).toEqual(['FRZ', KeyLight.dark]);
  expect(find(inputSwitch).text).toBe('INPUT');

  const states = [
    { key: 253, state: KeyStateCode.active },
    { key: 255, state: KeyStateCode.mixed, text: 'black' },
    { key: 64, state: KeyStateCode.onAir, text: 'Camera', page: 2 },
    { key: inputSwitch, state: KeyStateCode.bound, businessID: Area.screenPgm, page: 2 },
    { key: 87, state: KeyStateCode.page, page: 2 },
  ];
  rerender({ keysState: Object.fromEntries(states.map((state) => [state.key, state])) });
  expect([253, 255, 64, 87].map(text)).toEqual([
    ['FRZ', KeyLight.active],
    ['FTB', KeyLight.warning],
    ['Camera', KeyLight.programme],
    ['PAGE 3', KeyLight.lit],
  ]);
  expect(find(inputSwitch).text).toBe('SCREEN');
  expect(useConsoleConfigStore.getState().currentAttrIndex).toBe(Tab.InputSource);
});

import { expect, onTestFinished, test, vi } from 'vitest';
import { startLiveDesk } from '../../../../tests/support/liveDesk';
import { openReply } from '../../api/changes/openReply';
import { OWN_DESK } from '../../api/contract/desk/addressees';
import { createCustomKeyConfig, setActiveCustomKeyConfig, setActiveHabit } from '../../api/endpoints/stationRequests';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import { ConfigAddType, ConfigUseState, ConsoleDeviceModel, ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { DataChangeCommandTag } from '../../foundation/enums/messages';
import type { KeyPositionBinding } from '../../foundation/types/deskConfig';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { handleConfigFileChangeReport, nameDeskModel, storeActiveConfig } from './activeConfig';
import { fetchActiveHabit, refreshActiveHabitPositions } from './activeHabit';
import { readDeskAgain } from './followDeskConfig';
import { followHabits, followShownHabit, selectHabitConfig } from './selectedHabit';

const { used, unuse } = ConfigUseState;
const read = () => useConsoleConfigStore.getState();

async function startConfigured() {
  const live = await startLiveDesk();
  live.desk.connect();
  await expect.poll(() => read().activeHabitConfig).toBeDefined();
  const { activeConfig: config, activeHabitConfig: habit } = read();
  if (!config || !habit) return expect.unreachable();
  const { deviceModel } = config;
  await expect.poll(() => live.service.state.desk.panel?.model).toBe(deviceModel);
  return {
    ...live,
    config,
    habit,
    async create(configName: string): Promise<number> {
      const body = { ...config, addType: ConfigAddType.saveAs, configName };
      return (openReply(await createCustomKeyConfig(body, OWN_DESK)).data as { configID: number }).configID;
    },
    activate: (configID: number) => setActiveCustomKeyConfig({ configID, deviceModel }, OWN_DESK),
    countClears: () => JSON.stringify(live.toWorker).split(DataChangeCommandTag.clearDataChangeBodyDataTag).length - 1,
  };
}

test('a configuration that is put in use brings its habit, and what its knobs do', async () => {
  const { create, activate, countClears, service, toWorker } = await startConfigured();
  const configID = await create('Gala');
  // Without a habit in use, the default one is put in use first.
  service.happen(({ state }) => {
    for (const habit of state.desk.habits) if (habit.configId === configID) habit.state = unuse;
  });
  toWorker.length = 0;
  await activate(configID);
  await expect.poll(() => read().activeHabitConfig).toMatchObject({ configId: configID, defaultHabit: true });
  expect(read()).toMatchObject({
    activeConfig: { configID, configName: 'Gala' },
    activeConfigMidiInfo: { isDefault: false },
  });
  expect(read().usedConfigList).toMatchObject([{ isDefault: true }, { isDefault: false }]);
  await expect.poll(() => service.state.desk.habits.find(({ configId }) => configId === configID)?.state).toBe(used);
  await expect.poll(countClears).toBe(1);
  expect(JSON.stringify(toWorker)).toContain('active-config-midiInfo');
});

test('a habit that is chosen while the default one gets no answer stays in use', async () => {
  const { config, service, readSent } = await startConfigured();
  const endpoint = 'PUT vexhub/video-station/habit/active';
  const listOwn = () => service.state.desk.habits.filter(({ configId }) => configId === config.configID);
  service.happen(({ state }) => {
    for (const habit of state.desk.habits) if (habit.configId === config.configID) habit.state = unuse;
  });
  service.faults.add({ kind: 'stall', endpoint, times: 1 });
  const loading = fetchActiveHabit(config.configID, '', OWN_DESK);
  await expect.poll(() => readSent(endpoint)).toHaveLength(1);
  const chosen = listOwn().find(({ defaultHabit }) => !defaultHabit);
  await setActiveHabit({ configId: config.configID, habitId: chosen?.id ?? 0 }, OWN_DESK);
  await loading;
  expect(listOwn().find(({ state }) => state === used)?.id).toBe(chosen?.id);
});

test('of two configurations that follow each other, a late answer about the first changes nothing', async () => {
  const { create, activate, service } = await startConfigured();
  const [first, second] = [await create('First'), await create('Second')];
  service.faults.add({ kind: 'delay', endpoint: 'GET vexhub/video-station/habit/list', delayMs: 500, times: 1 });
  await activate(first);
  await expect.poll(() => read().activeConfig?.configID).toBe(first);
  await activate(second);
  await expect.poll(() => read().activeHabitConfig?.configId).toBe(second);
  await new Promise((resolve) => setTimeout(resolve, 700));
  expect(read()).toMatchObject({ activeConfig: { configID: second }, activeHabitConfig: { configId: second } });
});

test('a small console that returns to its configuration while the next one loads keeps its own', async () => {
  const { service } = await startConfigured();
  const MINI = 'SIM29711A';
  const endpoint = 'GET vexhub/video-station/key/custom';
  const own = service.state.devices[MINI]?.desk?.configs[0] ?? expect.unreachable();
  const body = { ...own, addType: ConfigAddType.saveAs, configName: 'Gala' };
  const { configID } = openReply(await createCustomKeyConfig(body, { sn: MINI })).data as { configID: number };
  useConsoleConfigStore.setState({ consoleType: ConsoleType.orlanmini, orlanminiSelectedSn: MINI });
  const report = (id: number) => handleConfigFileChangeReport(id, { sn: MINI });
  await report(own.configID);
  expect(read().activeConfig).toMatchObject({ configID: own.configID, miniSn: MINI });

  service.faults.add({ kind: 'delay', endpoint, delayMs: 200, times: 1 });
  await Promise.all([report(configID), report(own.configID)]);
  expect(read().activeConfig?.configID).toBe(own.configID);
});

test('the choice of a small console in the window of the desk keeps no configuration from the live one', async () => {
  const { create, activate, service } = await startConfigured();
  const configID = await create('Gala');
  const endpoint = 'GET vexhub/video-station/key/custom';
  service.faults.add({ kind: 'delay', endpoint, delayMs: 300, times: 2 });
  await activate(configID);
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(read().activeConfig?.configID).not.toBe(configID);
  useConsoleConfigStore.setState({ orlanminiSelectedSn: 'MINI' });
  await expect.poll(() => read().activeHabitConfig?.configId).toBe(configID);
});

test('a configuration that arrives after a change of the project has the keys of the open one', async () => {
  const { create, activate, service, answer } = await startConfigured();
  const configID = await create('Gala');
  vi.spyOn(ConfigManage, 'getCfg').mockReturnValue({ ...ConfigManage.getCfg(), runtime: read().consoleType } as never);
  const endpoint = 'GET vexhub/video-station/key/custom';
  service.faults.add({ kind: 'delay', endpoint, delayMs: 300, times: 2 });
  await activate(configID);
  await expect
    .poll(() =>
      answer.mock.calls.some(([{ name, query }]) => name === endpoint && query.get('configID') === `${configID}`),
    )
    .toBe(true);
  answer.mockClear();
  useProjectDeviceStore.setState(({ project }) => ({ project: project && { ...project, identify: 'other' } }));
  const readProjects = () =>
    answer.mock.calls.flatMap(([{ name, query }]) =>
      name === 'GET vexhub/video-station/habit/positions' ? query.get('projectId') : [],
    );
  await expect.poll(readProjects).toContain('other');
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(new Set(readProjects())).toEqual(new Set(['other']));
});

test('a habit whose keys are read again does not keep that of the next configuration away', async () => {
  const { create, activate, habit, service } = await startConfigured();
  const configID = await create('Gala');
  service.faults.add({ kind: 'delay', endpoint: 'GET vexhub/video-station/habit/list', delayMs: 300, times: 1 });
  await activate(configID);
  await expect.poll(() => read().activeConfig?.configID).toBe(configID);
  await refreshActiveHabitPositions(habit.id, useBizModelStore.getState().engineData?.identify ?? '');
  await expect.poll(() => read().activeHabitConfig?.configId).toBe(configID);
});

test('a habit that is given up while it loads does not come after all', async () => {
  const { config, habit, service } = await startConfigured();
  const other = service.state.desk.habits.find(({ id, configId }) => configId === config.configID && id !== habit.id);
  const activate = (habitId = 0) => setActiveHabit({ configId: config.configID, habitId }, OWN_DESK);
  const readStates = () => read().usedConfigList.map(({ state }) => state);
  service.faults.add({ kind: 'delay', endpoint: 'GET vexhub/video-station/habit', delayMs: 800, times: 1 });
  await activate(other?.id);
  await expect.poll(readStates).toEqual([unuse, used]);
  await activate(habit.id);
  await expect.poll(readStates).toEqual([used, unuse]);
  await new Promise((resolve) => setTimeout(resolve, 1000));
  expect(read().activeHabitConfig?.id).toBe(habit.id);
});

test('the habits are listed also when the page was first opened without a project', async () => {
  await startConfigured();
  useConsoleConfigStore.setState({ usedConfigList: [], activeHabitConfig: undefined });
  onTestFinished(followHabits());
  await expect.poll(() => read().usedConfigList.map(({ state }) => state)).toEqual([used, unuse]);
  expect(read().activeHabitConfig).toBeDefined();
});

test('what was put in use while no report came through is found when the desk is read again', async () => {
  const { config, create, activate, service } = await startConfigured();
  const configID = await create('Gala');
  service.faults.add({ kind: 'disorder', seed: 1, maxDelayMs: 0, twicePercent: 0, lostPercent: 100 });
  await activate(configID);
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(read().activeConfig?.configID).toBe(config.configID);
  await readDeskAgain();
  expect(read()).toMatchObject({ activeConfig: { configID }, activeHabitConfig: { configId: configID } });
});

test('the habit that is shown gets the keys of another project with it', async () => {
  const { habit } = await startConfigured();
  await selectHabitConfig(habit.id);
  const { selectedHabitConfig } = read();
  const lain: KeyPositionBinding = {
    businessId: '1',
    businessType: CommandCategory.preset,
    businessDetailType: 0,
    habitId: habit.id,
    hide: 0,
    positions: [3],
    originId: 'PRJ1',
    projectId: 'PRJ1',
  };
  useConsoleConfigStore.setState({
    selectedHabitConfig: selectedHabitConfig && { ...selectedHabitConfig, keyPositions: [lain] },
  });
  onTestFinished(followShownHabit());
  useProjectDeviceStore.setState(({ project }) => ({ project: project && { ...project, identify: 'other' } }));
  await expect.poll(() => read().selectedHabitConfig).toMatchObject({ id: habit.id, keyPositions: [] });
});

test('another habit takes over, and what is said of other desks or cannot be read changes nothing', async () => {
  const { config, habit, service } = await startConfigured();
  const other = service.state.desk.habits.find(({ id, configId }) => configId === config.configID && id !== habit.id);
  await setActiveHabit({ configId: config.configID, habitId: other?.id ?? 0 }, OWN_DESK);
  await expect.poll(() => read().activeHabitConfig).toMatchObject({ id: other?.id, keyPositions: [] });
  expect(read().usedConfigList.map(({ state }) => state)).toEqual([unuse, used]);

  const before = read();
  const deviceModel = ConsoleDeviceModel.orlanpro;
  const large = service.state.desk.configs.find((one) => one.deviceModel === deviceModel)?.configID ?? 0;
  await setActiveCustomKeyConfig({ configID: large, deviceModel }, OWN_DESK);
  await handleConfigFileChangeReport(large, { sn: 'SIM29711A' });
  service.faults.add({ kind: 'garbage', endpoint: 'GET vexhub/video-station/key/custom', times: 1 });
  await handleConfigFileChangeReport(config.configID, {});
  expect(read()).toBe(before);
});

test('a habit takes over while a small console gets one with the same number', async () => {
  const { config, habit, service, other } = await startConfigured();
  const next = service.state.desk.habits.find(({ id, configId }) => configId === config.configID && id !== habit.id);
  const habitId = next?.id ?? 0;
  const [sn, mini] = Object.entries(service.state.devices).find(([, device]) => device?.desk) ?? [];
  const configId = mini?.desk?.configs[0]?.configID ?? 0;
  service.happen(({ state }) => {
    const { desk } = state.devices[sn ?? ''] ?? {};
    if (desk) desk.habits = [{ id: habitId, name: 'Default', configId, state: unuse, defaultHabit: true }];
  });
  const endpoint = 'GET vexhub/video-station/habit';
  service.faults.add({ kind: 'delay', endpoint, delayMs: 400, times: 1 });
  const ofMini = fetchActiveHabit(configId, '', { sn: sn ?? '' });
  await expect.poll(() => service.state.devices[sn ?? '']?.desk?.habits[0]?.state).toBe(used);
  other('PUT vexhub/video-station/habit/active', { body: { configId: config.configID, habitId } });
  expect(await ofMini).toMatchObject({ habit: { id: habitId, configId } });
  await expect.poll(() => read().activeHabitConfig).toMatchObject({ id: habitId, configId: config.configID });
});

test('a function that only the new configuration lists is lit at once', async () => {
  const { config, create, activate, service } = await startConfigured();
  const readFuncs = () => service.state.desk.businessSnapshot.funcs?.map(({ funcId }) => funcId);
  await expect.poll(readFuncs).toContain(ConsoleKeyCode.frz);
  service.happen(({ state }) => {
    for (const known of state.desk.configs) if (known.configID === config.configID) known.keyFuncList = [];
  });
  const configID = await create('Gala');
  service.happen(({ state }) => {
    const gala = state.desk.configs.find((known) => known.configID === configID);
    gala?.keyFuncList.push({ keyMode: ConsoleKeyCode.SELLAYOUT1, eventCmdList: [] });
  });
  await activate(configID);
  await expect.poll(readFuncs).toContain(ConsoleKeyCode.SELLAYOUT1);
});

test('a configuration that another console puts in use while the desk is loaded stays in use', async () => {
  const { config, create, service, desk, other } = await startConfigured();
  const configID = await create('Gala');
  const answer = vi.spyOn(service, 'answer');
  const count = (name: string) => answer.mock.calls.filter(([command]) => command.name === name).length;
  service.faults.add({ kind: 'delay', endpoint: 'GET vexhub/video-station/habit/list', delayMs: 300, times: 1 });
  desk.connect();
  await expect.poll(() => count('GET vexhub/video-station/habit/list')).toBe(1);
  const name = 'PUT vexhub/video-station/key/active-custom-config';
  other(name, { body: { configID, deviceModel: config.deviceModel } });
  await expect.poll(() => count(name)).toBe(2);
  expect(service.state.desk.configs.find((known) => known.configID === configID)?.state).toBe(used);
});

test('a configuration that is put in use while the model of the desk gets no answer stays in use', async () => {
  const { config, create, activate, service, answer, loseAnswer, readSent } = await startConfigured();
  const configID = await create('Gala');
  answer.mockClear();
  const endpoint = 'PUT vexhub/video-station/key/active-custom-config';
  loseAnswer(endpoint, async () => {
    await activate(configID);
    await expect.poll(() => read().activeConfig?.configID).toBe(configID);
  });
  expect(await nameDeskModel(config)).toBeUndefined();
  expect(readSent(endpoint)).toHaveLength(3);
  expect(service.state.desk.configs.find((known) => known.configID === configID)?.state).toBe(used);
});

test('a hardware console follows a configuration that is put in use while its desk is loaded', async () => {
  const { config, create, service, desk, other, answer } = await startConfigured();
  const configID = await create('Gala');
  vi.spyOn(ConfigManage, 'getCfg').mockReturnValue({ ...ConfigManage.getCfg(), runtime: read().consoleType } as never);
  answer.mockClear();
  const endpoint = 'GET vexhub/video-station/habit/list';
  service.faults.add({ kind: 'delay', endpoint, delayMs: 600, times: 1 });
  desk.connect();
  await expect.poll(() => answer.mock.calls.some(([command]) => command.name === endpoint)).toBe(true);
  other('PUT vexhub/video-station/key/active-custom-config', { body: { configID, deviceModel: config.deviceModel } });
  await new Promise((resolve) => setTimeout(resolve, 1200));
  await expect.poll(read).toMatchObject({ activeConfig: { configID }, activeHabitConfig: { configId: configID } });
});

test('a habit that another console puts in use while the desk is loaded is not given up again', async () => {
  const { config, habit, service, desk, other } = await startConfigured();
  const next = service.state.desk.habits.find(({ id, configId }) => configId === config.configID && id !== habit.id);
  const answer = vi.spyOn(service, 'answer');
  const endpoint = 'GET vexhub/video-station/habit/positions';
  for (const { isFirstLoad, habitId } of [
    { isFirstLoad: false, habitId: next?.id ?? 0 },
    { isFirstLoad: true, habitId: habit.id },
  ]) {
    answer.mockClear();
    service.faults.add({ kind: 'delay', endpoint, delayMs: 300, times: 1 });
    if (isFirstLoad) useConsoleConfigStore.setState({ activeConfig: undefined, activeHabitConfig: undefined });
    desk.connect();
    await expect.poll(() => answer.mock.calls.some(([command]) => command.name === endpoint)).toBe(true);
    other('PUT vexhub/video-station/habit/active', { body: { configId: config.configID, habitId } });
    await new Promise((resolve) => setTimeout(resolve, 600));
    await expect.poll(() => read().activeHabitConfig?.id).toBe(habitId);
  }
});

test('the default configuration has its functions on all knobs and faders, also where it names no control', async () => {
  const { config } = await startConfigured();
  storeActiveConfig({ ...config, isDefault: true, customBinds: [] });
  const binds = read().activeConfigMidiInfo?.customBinds ?? [];
  expect(binds).toHaveLength(12);
  expect(binds.some(({ bindEventList }) => bindEventList.length > 0)).toBe(true);
});

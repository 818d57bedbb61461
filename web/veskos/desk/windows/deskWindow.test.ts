import { afterEach, expect, test, vi } from 'vitest';
import { startLiveDesk } from '../../../../tests/support/liveDesk';
import { A, B } from '../../../../tests/support/showBench';
import { COMMON_THROTTLE_INTERVAL } from '../../../common/rateLimit';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { closeProject, openProject } from '../../device/project/projectActions';
import { ModelId } from '../../foundation/enums/device';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { ConsoleModelTag, VirtualConsoleTag as Tag } from '../../foundation/enums/messages';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import type { KeyPositionBinding } from '../../foundation/types/deskConfig';
import { useScreenStore } from '../../screens/stores/screenStore';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { FROM_VESKO_IPC_MESSAGE, FROM_VIRTUAL_IPC_MESSAGE } from './windowMessengers';

interface Message {
  tag: string;
  data?: unknown;
}

afterEach(() => vi.unstubAllGlobals());

/** Starts a live desk whose window is open, and notes what the main page tells that window. */
async function startWithWindow() {
  const told: Message[] = [];
  const listeners = new Set<(message: Message) => void>();
  const desktopBridge = {
    getBrowserWindow: async () => 4,
    async sendTo(_id: number, channel: string, message: Message) {
      if (channel === FROM_VESKO_IPC_MESSAGE) told.push(structuredClone(message));
    },
    msg(channel: string, listener: (message: Message) => void) {
      if (channel === FROM_VIRTUAL_IPC_MESSAGE) listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
  vi.stubGlobal('window', Object.assign(globalThis.window ?? {}, { desktopBridge }));
  const live = await startLiveDesk();
  const tell = (tag: Tag, data?: unknown) => {
    for (const listener of listeners) listener({ tag, data });
  };
  /** Gives all that the window has in its store now. */
  const readFed = () =>
    Object.assign({}, ...told.flatMap(({ tag, data }) => (tag === ConsoleModelTag.fullDataTag ? [data] : [])));
  return { ...live, told, tell, readFed };
}

test('the window is fed and its keys are lit from the moment it is ready until it closes', async () => {
  const { told, tell, readFed, service, other } = await startWithWindow();
  expect(told.map(({ tag }) => tag)).toEqual([Tag.pcVeskoReload]);

  tell(Tag.virtualConsoleReady);
  const readScreens = () => service.state.desk.businessSnapshot.screens?.map(({ name }) => name);
  await expect.poll(readScreens).toContain('Main');
  expect(readFed()).toHaveProperty(ConsoleModelTag.engineCommonDataTag);

  const created = { guid: 'new' };
  useBizModelStore.getState().setter({ tag: ConsoleModelTag.createScreenTag, data: created });
  await expect.poll(() => readFed()[ConsoleModelTag.createScreenTag]).toEqual(created);

  other('POST vexhub/screen/normal-create', { body: { snList: [A], name: 'Foyer' } });
  await expect.poll(() => readFed()[ConsoleModelTag.createScreenTag]).toEqual({ guid: expect.stringContaining(A) });

  tell(Tag.virtualConsoleClose);
  const count = told.length;
  useBizModelStore.getState().setter({ tag: ConsoleModelTag.createScreenTag, data: undefined });
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(told).toHaveLength(count);
  expect(useBizModelStore.getState().isVirtualConsoleReady).toBe(false);
});

test('the keys of the window count as dead while no project is open', async () => {
  const { tell } = await startWithWindow();
  const isReady = () => useBizModelStore.getState().isVirtualConsoleReady;
  tell(Tag.virtualConsoleReady);
  await expect.poll(isReady).toBe(true);
  const identify = useProjectDeviceStore.getState().project?.identify ?? '';
  closeProject();
  expect(isReady()).toBe(false);
  openProject(identify);
  await expect.poll(isReady).toBe(true);
});

test('the window can choose from the objects of the project, and from the sources of the device that it names', async () => {
  const { told, tell, readFed } = await startWithWindow();
  tell(Tag.virtualConsoleReady);
  const namesOf = (tag: ConsoleModelTag) => () => readFed()[tag]?.map(({ name }: { name: string }) => name);
  await expect.poll(namesOf(ConsoleModelTag.screenTag)).toContain('Left wing');
  expect(namesOf(ConsoleModelTag.presetTag)()).toContain('Opening');
  expect(namesOf(ConsoleModelTag.deviceTag)()).toContain('Stage left');
  await expect.poll(() => readFed()[ConsoleModelTag.inputSourceMapTag]?.[Tab.InputSource]?.length).toBeGreaterThan(0);
  expect(told).toContainEqual({
    tag: ConsoleModelTag.xmlCacheTag,
    data: { projectSns: expect.arrayContaining([A, B]) },
  });

  const listSourceDevices = () => [
    ...new Set(readFed()[ConsoleModelTag.inputTag]?.map(({ deviceSn }: { deviceSn: string }) => deviceSn)),
  ];
  tell(Tag.changeDeviceTag, { sn: B, signalType: Tab.InputSource });
  await expect.poll(listSourceDevices).toEqual([B]);
});

test('without a switcher there is nothing for the keys, but small consoles can still be laid out', async () => {
  const { tell, readFed } = await startWithWindow();
  const { deviceList } = useDeviceListStore.getState();
  useDeviceListStore.setState({ deviceList: deviceList.map((device) => ({ ...device, modelId: ModelId.Zoze1 })) });
  tell(Tag.virtualConsoleReady);
  const count = (tag: ConsoleModelTag) => readFed()[tag]?.length;
  const counts = () =>
    [ConsoleModelTag.miniDeviceListTag, ConsoleModelTag.deviceTag, ConsoleModelTag.screenTag].map(count);
  await expect.poll(counts).toEqual([2, 0, 0]);
  useScreenStore.setState(({ allScreen }) => ({ allScreen: [...allScreen] }));
  await new Promise((resolve) => setTimeout(resolve, 3 * COMMON_THROTTLE_INTERVAL));
  expect(counts()).toEqual([2, 0, 0]);
});

test('the live desk follows when the window has laid a preset on another key', async () => {
  const { tell, service, other } = await startWithWindow();
  tell(Tag.virtualConsoleReady);
  const readKeys = () => service.state.desk.businessSnapshot.presets?.find(({ name }) => name === 'Keynote')?.index;
  await expect.poll(readKeys).toEqual([2]);
  const isPreset = ({ businessType }: KeyPositionBinding) => businessType === CommandCategory.preset;
  await expect.poll(() => service.state.desk.keyPositions.some(isPreset)).toBe(true);
  const { activeHabitConfig: habit } = useConsoleConfigStore.getState();
  if (!habit) return expect.unreachable();
  const range = { configId: habit.configId, habitId: habit.id, projectId: 'PRJ1', areaType: CommandCategory.preset };
  const businessObjects = [{ id: '2', originId: 'PRJ1' }];
  other('POST vexhub/video-station/position/singleBinding', { body: { ...range, businessObjects, keyPosition: 9 } });
  tell(Tag.habitPositionsTag, { habitId: habit.id, projectId: 'PRJ1' });
  await expect.poll(readKeys).toEqual([2, 9]);
});

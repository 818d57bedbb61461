import { afterEach, expect, test, vi } from 'vitest';
import { startLiveDesk } from '../../../../tests/support/liveDesk';
import { ConsoleModelTag, VirtualConsoleTag as Tag } from '../../foundation/enums/messages';
import { useBizModelStore } from '../stores/bizModelStore';
import { FROM_VESKO_IPC_MESSAGE, FROM_VIRTUAL_IPC_MESSAGE } from './windowMessengers';

interface Message {
  tag: string;
  data?: unknown;
}

afterEach(() => vi.unstubAllGlobals());

/** A live desk whose window is open, with what the main page has told that window. */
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
  const tell = (tag: Tag) => {
    for (const listener of listeners) listener({ tag });
  };
  return { ...live, told, tell };
}

test('the window is fed and its keys are lit from the moment it is ready until it closes', async () => {
  const { told, tell, service } = await startWithWindow();
  expect(told.map(({ tag }) => tag)).toEqual([Tag.pcVeskoReload]);

  tell(Tag.virtualConsoleReady);
  const readScreens = () => service.state.desk.businessSnapshot.screens?.map(({ name }) => name);
  await expect.poll(readScreens).toContain('Main');
  const readFed = () =>
    Object.assign({}, ...told.flatMap(({ tag, data }) => (tag === ConsoleModelTag.fullDataTag ? [data] : [])));
  expect(readFed()).toHaveProperty(ConsoleModelTag.engineCommonDataTag);

  const moved = [{ unique: 'opacity', value: 40 }];
  useBizModelStore.getState().setter({ tag: ConsoleModelTag.pushProgressValueTag, data: moved });
  await expect
    .poll(() => told.at(-1))
    .toEqual({
      tag: ConsoleModelTag.fullDataTag,
      data: { [ConsoleModelTag.pushProgressValueTag]: moved },
    });

  tell(Tag.virtualConsoleClose);
  const count = told.length;
  useBizModelStore.getState().setter({ tag: ConsoleModelTag.pushProgressValueTag, data: [] });
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(told).toHaveLength(count);
  expect(useBizModelStore.getState().isVirtualConsoleReady).toBe(false);
});

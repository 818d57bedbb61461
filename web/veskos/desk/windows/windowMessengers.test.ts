import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { VirtualConsoleTag as Tag } from '../../foundation/enums/messages';
import { joinDeskWindow } from './joinDeskWindow';
import { currentLocaleAndTheme } from './openVirtualConsoleRoute';
import {
  crossWindowMessenger,
  FROM_VESKO_IPC_MESSAGE,
  FROM_VIRTUAL_IPC_MESSAGE,
  listenToVesko,
  listenToVirtual,
} from './windowMessengers';

/** The ids of the open windows, by their number at the shell. */
const openWindows = new Map<number, number>();
const received: unknown[][] = [];
const listeners = new Map<string, (message: unknown) => void>();

beforeEach(() => {
  received.length = 0;
  openWindows.clear();
  vi.stubGlobal('window', {
    desktopBridge: {
      getBrowserWindow: async (slot: number) => openWindows.get(slot) ?? null,
      async sendTo(id: number, channel: string, message: unknown) {
        received.push([id, channel, message]);
        listeners.get(channel)?.(message);
      },
      msg(channel: string, listener: (message: unknown) => void) {
        listeners.set(channel, listener);
        return () => listeners.delete(channel);
      },
    },
  });
});
afterEach(() => vi.unstubAllGlobals());

test('a message goes to its own window only, and to none while that is closed', async () => {
  const { sendMessageToVesko, sendMessageToVirtual } = crossWindowMessenger;
  openWindows.set(1, 11);
  await sendMessageToVirtual({ tag: Tag.routeData, data: '/screen' });
  expect(received).toEqual([]);

  openWindows.set(4, 44);
  await sendMessageToVirtual({ tag: Tag.routeData, data: '/screen' });
  await sendMessageToVesko({ tag: Tag.virtualConsoleReady });
  expect(received).toEqual([
    [44, FROM_VESKO_IPC_MESSAGE, { tag: Tag.routeData, data: '/screen' }],
    [11, FROM_VIRTUAL_IPC_MESSAGE, { tag: Tag.virtualConsoleReady }],
  ]);
});

test('each side hears the tags that it knows until it stops', async () => {
  openWindows.set(1, 11).set(4, 44);
  const heard: unknown[] = [];
  const stop = listenToVesko({ [Tag.routeData]: (route) => heard.push(route) });
  listenToVirtual({ [Tag.virtualConsoleReady]: () => heard.push('ready') });
  const { sendMessageToVesko, sendMessageToVirtual } = crossWindowMessenger;
  await sendMessageToVirtual({ tag: Tag.consoleType, data: ConsoleType.orlan });
  await sendMessageToVirtual({ tag: Tag.routeData, data: '/screen' });
  await sendMessageToVesko({ tag: Tag.virtualConsoleReady });
  stop();
  await sendMessageToVirtual({ tag: Tag.routeData, data: '/presets' });
  expect(heard).toEqual(['/screen', 'ready']);
});

test('the window of the desk is told the look whenever it starts, as its address keeps that of its opening', async () => {
  openWindows.set(1, 11).set(4, 44);
  onTestFinished(joinDeskWindow());
  await crossWindowMessenger.sendMessageToVesko({ tag: Tag.virtualConsoleReady });
  const look = { tag: Tag.changeLangTag, data: currentLocaleAndTheme() };
  await expect.poll(() => received).toContainEqual([44, FROM_VESKO_IPC_MESSAGE, look]);
});

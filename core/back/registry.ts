import { freemem, totalmem } from 'node:os';
import type { Clock } from '../../platform/clock';
import type { FileDialogOptions, PlatformWindow } from '../../platform/index';
import { preset } from '../business.config';
import { appLog, messageOf } from '../log';
import { getRuntimeArgv } from '../production';
import { WindowSlot, WindowSlotMap } from '../store';
import { createWriteLogFile } from '../tool/writeLogFile';
import { writeLog } from '../writeLog';
import { LOAD_NOTE, type Note, type PageToShell, type ServedRequest, type ShellToPage } from './bridgeProtocol';
import type { ChildWindowHost } from './ChildWindow';
import { createChildWindows } from './childWindows';
import { createCompanionWindows } from './companionWindow';
import { openDialog, saveDialog } from './fileDialogs';
import { createFileHandlers } from './files/createFileHandlers';
import { serveDiskFiles } from './files/diskFiles';
import { type FileHost, findFocusedWindow } from './files/fileHost';
import type { FileRequests } from './files/fileRequests';
import { createLanguageRequests } from './language';
import { createLargeBytes } from './largeBytes';
import { createLocalToolRequests, type LocalToolsHost } from './localTools';
import { sendToPage } from './pageMessages';
import { runCMD } from './runCMD';
import { createSerialRequests } from './serialPower';
import { createVirtualDeviceRequests } from './virtualDevices';
import { createWindowHandlers, type WindowControlHost } from './windows';

export interface RegistryHost extends WindowControlHost, FileHost, ChildWindowHost, LocalToolsHost {
  clock: Clock;
  isConsoleRuntime(): boolean;
}

/** The requests that only one window may send. The pages of all other windows are refused. */
const ONLY_SENDERS: Partial<Record<ServedRequest, WindowSlot>> = {
  orlanminiGetPCUUID: WindowSlot.orlanMini,
  orlanminiSetPCUUID: WindowSlot.orlanMini,
  orlanminiGetLocalTokenBySn: WindowSlot.orlanMini,
  orlanminiGetSourceId: WindowSlot.orlanMini,
  orlanminiGetAppearance: WindowSlot.orlanMini,
  orlanminiMainIpcResponse: WindowSlot.main,
};

type Handler = (...args: never[]) => unknown;

/** The bridge takes the argument and result types of its members from here. */
export type RequestHandlers = ReturnType<typeof createRequestHandlers>;

interface Features {
  childWindows: ReturnType<typeof createChildWindows>;
  companion: ReturnType<typeof createCompanionWindows>;
  serial: ReturnType<typeof createSerialRequests>;
}

function createRequestHandlers(host: RegistryHost, fileRequests: FileRequests, features: Features) {
  const { platform, clock } = host;
  return {
    ...createWindowHandlers(host),
    ...fileRequests,
    ...features.childWindows.requests,
    ...features.companion.requests,
    ...features.serial.requests,
    ...createLanguageRequests(host),
    ...createLocalToolRequests(host),
    ...createVirtualDeviceRequests(host.tools, clock),

    getBrowserWindow: (slot: number) => WindowSlotMap.get(Number(slot)) ?? null,
    sendTo(windowId: number | null, name: string, message: unknown): void {
      sendToPage(
        platform.getAllWindows().find(({ id }) => id === windowId),
        name,
        message,
      );
    },

    getRuntimeApp: getRuntimeArgv,
    getResidentPreset: () => preset,
    _getSystemMemoryInfo: () => ((freemem() / totalmem()) * 100).toFixed(2),
    openUrlInBrowser({ url }: { url: string }) {
      // The address must be one of the web. The system would open any other with whatever program is registered for it.
      const { protocol, href } = new URL(url);
      if (protocol !== 'http:' && protocol !== 'https:') throw new Error('Only web addresses can be opened.');
      return platform.openExternal(href);
    },

    setLog: writeLog,
    writeLogFile: createWriteLogFile(platform.getPath, () => clock.now()),
    nodeCMD(command: string[], replyName: string) {
      const window = host.getMainWindow();
      return runCMD(command, (output) => sendToPage(window, replyName, output));
    },

    selectFiles: (options?: FileDialogOptions) => openDialog(platform.dialogs, options, () => findFocusedWindow(host)),
    saveFile: async (options?: FileDialogOptions) =>
      saveDialog(platform.dialogs, options, await findFocusedWindow(host)),
  } satisfies Record<ServedRequest, Handler>;
}

export interface ShellServices {
  /** Makes the shell answer the pages of a window. */
  serveBridge(window: PlatformWindow): void;
  /** Finds out which disks belong to the system, before others are plugged in. */
  initializeSystemDisks(): Promise<unknown>;
  /** Tells the serial worker to end. */
  closeChildProcess(): Promise<void>;
}

/** Sets the handlers up, once per process. */
export function ipcChannel(host: RegistryHost): ShellServices {
  const { requests, unbridged, getListedDisks } = createFileHandlers(host);
  const features: Features = {
    childWindows: createChildWindows(host),
    companion: createCompanionWindows(host),
    serial: createSerialRequests(host),
  };
  const handlers = new Map<string, Handler>(
    Object.entries<Handler>({ ...createRequestHandlers(host, requests, features), ...unbridged }),
  );
  const notes: Partial<Record<string, (sender: PlatformWindow, argument?: never) => void>> = {
    ...features.childWindows.notes,
    ...features.companion.notes,
  } satisfies Record<Exclude<Note, 'pushMsgToMain'>, unknown>;
  const replaceLargeBytes = createLargeBytes(host.clock);
  serveDiskFiles(getListedDisks);

  async function answer(sender: PlatformWindow, name: string, args: unknown[]): Promise<unknown> {
    const onlySender = ONLY_SENDERS[name as ServedRequest];
    if (onlySender !== undefined && WindowSlotMap.get(onlySender) !== sender.id) {
      throw new Error(`${name} is not for this window.`);
    }
    const handler = handlers.get(name);
    if (!handler) throw new Error(`Unknown request: ${name}`);
    return handler(...(args as never[]));
  }

  function serveBridge(window: PlatformWindow): void {
    window.events.on('page-message', (received, reply: (message: ShellToPage) => void) => {
      const message = received as PageToShell;
      if (message.kind === 'request') {
        answer(window, message.name, message.args)
          .then((value) => reply({ kind: 'reply', id: message.id, value: replaceLargeBytes(value) }))
          .catch((error) => reply({ kind: 'reply', id: message.id, error: messageOf(error) }));
      } else if (message.name === LOAD_NOTE) {
        appLog.info('预加载脚本就绪:', JSON.stringify(message.args[0]));
      } else {
        notes[message.name]?.(window, message.args[0] as never);
      }
    });
  }
  return {
    serveBridge,
    initializeSystemDisks: unbridged.initializeSystemDisks,
    closeChildProcess: features.serial.closeChildProcess,
  };
}

import type { WindowSlot } from '../../../../core/store';
import { VirtualConsoleTag } from '../../foundation/enums/messages';
import { stopAll } from '../../foundation/utils/stopAll';
import type {
  MessagesFromPlugIn,
  MessagesToPlugIn,
  MessagesToVesko,
  MessagesToVirtual,
  RouterChange,
  WindowMessage,
} from './windowMessages';

/** The channel from the main page to the desk's window. */
export const FROM_VESKO_IPC_MESSAGE = 'FROM_VESKO_IPC_MESSAGE';
/** The channel from the desk's window to the main page. */
export const FROM_VIRTUAL_IPC_MESSAGE = 'FROM_VIRTUAL_IPC_MESSAGE';
/** The channel from the main page to the companion's window. */
export const FROM_VESKO_TO_PLUG_IPC_MESSAGE = 'FROM_VESKO_TO_PLUG_IPC_MESSAGE';
/** The channel from the companion's window to the main page. */
export const FROM_PLUG_IPC_MESSAGE = 'FROM_PLUG_IPC_MESSAGE';

/** The shell's numbers of the windows that a page may write to. */
const MAIN: WindowSlot.main = 1;
const VIRTUAL_CONSOLE: WindowSlot.virtualConsole = 4;
const COMPANION: WindowSlot.companionManage = 5;

const getBridge = () => globalThis.window?.desktopBridge;

/** Gives the shell's id of the window with this number, or nothing while it is closed. */
const getWebContentId = async (slot: WindowSlot): Promise<number | undefined> =>
  (await getBridge()?.getBrowserWindow(slot)) ?? undefined;

/** Sends a message to the page in a window. While that window is closed, the message is dropped. */
const sendToWindow =
  <Message>(slot: WindowSlot, channel: string) =>
  async (message: Message): Promise<void> => {
    const id = await getWebContentId(slot);
    if (id !== undefined) await getBridge()?.sendTo(id, channel, message);
  };

/** The messages between the main page and the desk's window, for code outside of views. */
export const crossWindowMessenger = {
  getWebContentId,
  sendMessageToVesko: sendToWindow<WindowMessage<MessagesToVesko>>(MAIN, FROM_VIRTUAL_IPC_MESSAGE),
  sendMessageToVirtual: sendToWindow<WindowMessage<MessagesToVirtual> | RouterChange>(
    VIRTUAL_CONSOLE,
    FROM_VESKO_IPC_MESSAGE,
  ),
};

/** Has the desk's window join the main page anew, since it has missed what that has said before. */
export const rejoinDeskWindow = () =>
  void crossWindowMessenger.sendMessageToVirtual({ tag: VirtualConsoleTag.pcVeskoReload });

/**
 * Has this page join the others again whenever its line to the shell was cut, since all messages from and to it were lost
 * meanwhile. Gives the function that ends it.
 */
export function afterEachCut(rejoin: () => void): () => void {
  globalThis.addEventListener?.('reconnected', rejoin);
  return () => globalThis.removeEventListener?.('reconnected', rejoin);
}

/** The messages between the main page and the companion's window. */
export const windowMessenger = {
  getWebContentId,
  sendMessageToVesko: sendToWindow<WindowMessage<MessagesFromPlugIn>>(MAIN, FROM_PLUG_IPC_MESSAGE),
  sendMessageToPlugIn: sendToWindow<WindowMessage<MessagesToPlugIn>>(COMPANION, FROM_VESKO_TO_PLUG_IPC_MESSAGE),
};

type Handlers<Messages> = { readonly [Tag in keyof Messages]?: (data: Messages[Tag]) => unknown };

const listenOn =
  <Messages>(channel: string) =>
  (handlers: Handlers<Messages>): (() => void) =>
    getBridge()?.msg(channel, (message) => {
      const { tag, data } = message as { tag: keyof Messages; data: never };
      handlers[tag]?.(data);
    }) ?? (() => {});

const listenToWindow = listenOn<MessagesToVesko>(FROM_VIRTUAL_IPC_MESSAGE);
const virtualListeners = new Set<Handlers<MessagesToVesko>>(); // @owner view

/** Has the main page hear what the desk's window sends. Gives the function that ends it. */
export function listenToVirtual(handlers: Handlers<MessagesToVesko>): () => void {
  virtualListeners.add(handlers);
  return stopAll(listenToWindow(handlers), () => virtualListeners.delete(handlers));
}

/**
 * Tells the main page what the desk's window can no longer tell itself after it was closed. The message does not go
 * through the shell: there it could overtake, or be overtaken by, what the window says after a reload.
 */
export function announceClosedWindow(): void {
  for (const handlers of [...virtualListeners]) handlers[VirtualConsoleTag.virtualConsoleClose]?.(undefined);
}

/** Has the desk's window hear what the main page sends. Gives the function that ends it. */
export const listenToVesko = listenOn<MessagesToVirtual>(FROM_VESKO_IPC_MESSAGE);

/** Has the main page hear what the companion's management window sends. Gives the function that ends it. */
export const listenToPlugIn = listenOn<MessagesFromPlugIn>(FROM_PLUG_IPC_MESSAGE);

/** Has a window of the companion hear what the main page and the shell send. Gives the function that ends it. */
export const listenAsPlugIn = listenOn<MessagesToPlugIn>(FROM_VESKO_TO_PLUG_IPC_MESSAGE);

/** Has the desk's window follow the main page to another of its own pages. Gives the function that ends it. */
export const listenToRouterChange = (follow: (change: RouterChange) => void): (() => void) =>
  getBridge()?.msg(FROM_VESKO_IPC_MESSAGE, (message) => {
    if ((message as Partial<RouterChange>).type === 'router-change') follow(message as RouterChange);
  }) ?? (() => {});

import {
  BYTES_ADDRESS,
  LOAD_NOTE,
  NOTES,
  type Note,
  type PageToShell,
  SERVED_REQUESTS,
  ShellMessage,
  type ShellToPage,
} from '../core/back/bridgeProtocol';
import type { RequestHandlers } from '../core/back/registry';
import type { AppRecord } from '../core/packagedConfig';
import type { PageLink } from '../platform/index';

/** What the shell hands the bridge before the page's scripts run. */
export interface BridgeStart {
  config: AppRecord;
  isMacOS: boolean;
}

type Requests = {
  [Name in keyof RequestHandlers]: (
    ...args: Parameters<RequestHandlers[Name]>
  ) => Promise<Awaited<ReturnType<RequestHandlers[Name]>>>;
};

type Notes = Record<Note, (argument?: unknown) => void>;
type Callback = (content: unknown, envelope: { name: string }) => void;

export type DesktopBridge = ReturnType<typeof createBridge>;

/** Puts the bytes into an answer that only names their addresses: one after the other, to leave connections free. */
async function fetchLargeBytes(value: unknown): Promise<unknown> {
  if (typeof value !== 'object' || value === null || ArrayBuffer.isView(value)) return value;
  const address: unknown = Reflect.get(value, BYTES_ADDRESS);
  if (typeof address === 'string') {
    // A tab may know the page server by another name, such as "localhost".
    const response = await fetch(new URL(new URL(address).pathname, globalThis.location?.origin ?? address));
    if (!response.ok) throw new Error(`The shell no longer has the bytes of this answer (${response.status}).`);
    return readPiecemeal(response);
  }
  for (const [key, item] of Object.entries(value)) Reflect.set(value, key, await fetchLargeBytes(item));
  return value;
}

/** Reads the body of a response piece by piece. Read in one go, a large body would hold up the page's thread. */
async function readPiecemeal({ headers, body }: Response): Promise<Uint8Array> {
  const bytes = new Uint8Array(Number(headers.get('Content-Length')));
  const reader = body?.getReader();
  let filled = 0;
  for (let piece = await reader?.read(); piece && !piece.done; piece = await reader?.read()) {
    bytes.set(piece.value, filled);
    filled += piece.value.length;
  }
  if (filled < bytes.length) throw new Error('The bytes of this answer broke off.');
  return bytes;
}

/** The only road from a page to the shell. */
export function createBridge(link: PageLink, start: BridgeStart) {
  const send: (message: PageToShell) => void = link.send;
  const config: AppRecord = { ...start.config, wasAway: link.wasAway, servicePrefix: link.servicePrefix };
  const waiting = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>();
  const subscriptions = new Set<{ name: string; callback: Callback }>();
  let lastId = 0;

  const request = (name: string, args: unknown[]) =>
    new Promise((resolve, reject) => {
      const id = ++lastId;
      send({ kind: 'request', id, name, args });
      waiting.set(id, { resolve, reject });
    });
  const note = (name: string, args: unknown[]) => send({ kind: 'note', name, args });
  const members = (names: readonly string[], call: (name: string, args: unknown[]) => unknown) =>
    Object.fromEntries(names.map((name) => [name, (...args: unknown[]) => call(name, args)]));

  function subscribe(name: string, callback: Callback): () => void {
    const subscription = { name, callback };
    subscriptions.add(subscription);
    return () => void subscriptions.delete(subscription);
  }

  function deliver(name: string, content: unknown): void {
    for (const subscription of [...subscriptions]) {
      try {
        if (subscription.name === name) subscription.callback(structuredClone(content), { name });
      } catch (error) {
        console.error(error);
      }
    }
  }

  link.onMessage((received) => {
    const message = received as ShellToPage;
    if (message.kind === 'message') return deliver(message.name, message.content);
    const caller = waiting.get(message.id);
    waiting.delete(message.id);
    if (message.error === undefined) fetchLargeBytes(message.value).then(caller?.resolve, caller?.reject);
    else caller?.reject(new Error(message.error));
  });
  link.onCut?.(() => {
    for (const { reject } of waiting.values()) reject(new Error('The connection to the shell was cut.'));
    waiting.clear();
  });
  note(LOAD_NOTE, [{ configLoaded: true, timestamp: Date.now() }]);

  return Object.freeze({
    ...(members(SERVED_REQUESTS, request) as unknown as Requests),
    ...(members(NOTES, note) as Notes),

    msg: subscribe,
    onMainSendMsg: (callback: (content: unknown) => void) =>
      subscribe(ShellMessage.broadcast, (content) => callback(content)),
    removeAllListeners(name?: string): void {
      for (const subscription of subscriptions) {
        if (name === undefined || subscription.name === name) subscriptions.delete(subscription);
      }
    },

    config: structuredClone(config),
    getConfig: () => structuredClone(config),
    /** Always true, since a shell that could not decipher its configuration opens no window. */
    isConfigDecrypted: true,
    isMacOS: () => start.isMacOS,
    /** The page runs on the machine of the shell, so its clock is the system's. */
    onSystemTime: () => Date.now(),
  });
}

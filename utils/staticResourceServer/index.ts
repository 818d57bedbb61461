import { MessageChannel } from 'node:worker_threads';
import type { Logger } from '../../core/log';
import { getAppRoot } from '../../core/packagedPath';
import { DEFAULT_PORT } from '../../core/runProfile';
import { followWriting } from '../../core/tool/writeWhole';
import { writeLog } from '../../core/writeLog';
import type { PageCookie, TabHost } from '../../platform/index';
import type { FromPageServer, MessageEnd, ToPageServer } from './messages';
import { listPagePorts } from './pagePorts';
import { HOST, PICTURE_PREFIX, runPageServer } from './pageServer';
import { answerRoute } from './shellRoutes';

export interface StaticResourceServer {
  origin: string;
  port: number;
  rootPath: string;
}

export type PageServerThread = MessageEnd<ToPageServer, FromPageServer>;

let thread: PageServerThread | undefined;
let running: StaticResourceServer | undefined;
let pendingStart: Promise<StaticResourceServer> | undefined;
let noteStopped = () => {};

export interface PageServerOptions {
  /** Whoever has this cookie may open pages and reach the services. */
  cookie: PageCookie;
  rootPath?: string;
  logger?: Logger;
  /** The first port of the range. */
  port?: number;
  /** The application whose pages these are. */
  appName?: string;
  /** Decides about the documents where the windows are tabs. */
  tabs?: TabHost;
  /** Starts the thread that serves the pages. Without it they are served here. */
  startThread?(): PageServerThread;
  /** Is told when that thread has ended by itself. The pages then reach nothing any more. */
  onLost?(exitCode: number): void;
}

/**
 * Serves the pages on the first free port of the range, and passes their requests on to the services. That happens in a
 * thread of its own, so that nothing else that the shell does can hold up a request or a report. Callers share one start
 * and one server.
 */
export function startStaticResourceServer(options: PageServerOptions): Promise<StaticResourceServer> {
  pendingStart ??= start(options).catch((error) => {
    pendingStart = undefined;
    throw error;
  });
  return pendingStart;
}

function start(options: PageServerOptions): Promise<StaticResourceServer> {
  const { rootPath = getAppRoot(), logger = console, port = DEFAULT_PORT, appName } = options;
  const { tabs, startThread, onLost } = options;
  const ports = listPagePorts(port, appName);
  const started = startThread?.() ?? serveHere();
  /** The files that the device service writes for pages. */
  const files = new Map<number, (reason?: string) => void>();
  return new Promise((resolve, reject) => {
    started.on('exit', (exitCode) => {
      reject(new Error(`The thread that serves the pages has ended with ${exitCode}.`));
      noteStopped();
      if (thread !== started) return;
      thread = undefined;
      onLost?.(exitCode);
    });
    started.on('message', (message) => {
      if (message.kind === 'log') logger[message.level](...message.values);
      else if (message.kind === 'page-log') writeLog(message.level, message.text);
      else if (message.kind === 'failed') reject(message.error);
      else if (message.kind === 'stopped') noteStopped();
      else if (message.kind === 'listening') {
        thread = started;
        running = { origin: `http://${HOST}:${message.port}`, port: message.port, rootPath };
        resolve(running);
      } else if (message.kind === 'file') {
        const ended = new Promise<string | undefined>((end) => files.set(message.id, end));
        const written = ended.then((reason) => {
          if (reason) throw new Error(reason);
        });
        followWriting(message.path, written);
      } else if (message.kind === 'file-ended') {
        files.get(message.id)?.(message.reason);
        files.delete(message.id);
      } else if (message.kind === 'line') tabs?.connect(message.target, message.line);
      else {
        const { id, target, browser } = message;
        const answered = tabs && browser ? tabs.answer(target, browser) : answerRoute(target);
        void answered.then((answer) => started.postMessage({ kind: 'answer', id, answer }));
      }
    });
    started.postMessage({ kind: 'start', cookie: options.cookie, rootPath, ports, tabPath: tabs?.path });
  });
}

function serveHere(): PageServerThread {
  const { port1, port2 } = new MessageChannel();
  runPageServer(port2);
  return port1;
}

export const getStaticResourceServer = (): StaticResourceServer | undefined => running;
export const getStaticResourceOrigin = () => running?.origin ?? '';

/** Passes everything under "/vesko/v1/" on to the device service at this address, from now on. */
export function registerLocalHttpApiRedirect(serviceBaseUrl: string): void {
  passOn('/vesko/v1/', serviceBaseUrl);
}

/** Passes requests on to the service of the on-screen keyboard. Only a hardware console has one. */
export function registerKeyboardService(baseUrl: string): void {
  passOn('/keyboard/', baseUrl);
}

/** Passes requests on to the system of the factory, whose address stands in a setting alone. */
export function registerFactorySystem(baseUrl: string): void {
  passOn('/factory-system/', baseUrl, '/factory-system');
}

/**
 * Passes requests on for what the device service keeps at its root: pictures, such as those of a desk's keys, and the
 * documents of the smart screen.
 */
export function registerServicePictures(baseUrl: string): void {
  passOn(PICTURE_PREFIX, baseUrl, PICTURE_PREFIX.slice(0, -1));
}

const passOn = (prefix: string, baseUrl: string, ownPrefix?: string) =>
  thread?.postMessage({ kind: 'pass-on', prefix, baseUrl, ownPrefix });

export async function stopStaticResourceServer(): Promise<void> {
  const stopped = thread;
  thread = undefined;
  running = undefined;
  pendingStart = undefined;
  if (!stopped) return;
  await new Promise<void>((resolve) => {
    noteStopped = resolve;
    stopped.postMessage({ kind: 'stop' });
  });
}

import type { MessagePort } from 'node:worker_threads';
import type { PageCookie, TabAnswer, TabBrowser } from '../../platform/index';

/** What the shell tells the thread that serves the pages. */
export type ToPageServer =
  | { kind: 'start'; cookie: PageCookie; rootPath: string; ports: number[]; tabPath?: string }
  /** Passes the addresses below a prefix on to a service, which does not get the beginning `ownPrefix` of them. */
  | { kind: 'pass-on'; prefix: string; baseUrl: string; ownPrefix?: string }
  | { kind: 'answer'; id: number; answer: ShellAnswer | undefined }
  | { kind: 'stop' };

/** What that thread tells the shell. */
export type FromPageServer =
  | { kind: 'listening'; port: number }
  | { kind: 'failed'; error: Error }
  /** A page wants what only the shell has. With `browser`, the host of the tabs answers. */
  | { kind: 'ask'; id: number; target: string; browser?: TabBrowser }
  /** The device service writes a file for a page, and has ended that, with the reason when the file is not there. */
  | { kind: 'file'; id: number; path: string }
  | { kind: 'file-ended'; id: number; reason?: string }
  | { kind: 'line'; target: string; line: MessagePort }
  | { kind: 'log'; level: 'info' | 'warn' | 'error'; values: [string, ...unknown[]] }
  | { kind: 'page-log'; level: string; text: string }
  | { kind: 'stopped' };

/** What the shell has for a page: bytes, or a file that the thread reads. */
export type RouteAnswer = { type: string } & ({ bytes: Uint8Array } | { path: string });

export type ShellAnswer = RouteAnswer | TabAnswer;

/** One end of the line between the two: a worker, or a port where there is no thread. */
export interface MessageEnd<Sent, Received> {
  postMessage(message: Sent): void;
  on(event: 'message', listener: (message: Received) => void): unknown;
  /** Only a thread raises this, also when it has crashed. */
  on(event: 'exit', listener: (exitCode: number) => void): unknown;
}

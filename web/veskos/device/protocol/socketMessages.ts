import type { DeviceReport, UniformProtocolFrame } from '../../../common/frames/index';
import type { LogLevel } from '../../../common/logging/logEntry';
import type { TrafficLine } from '../../foundation/logging/logger';

export enum PortMessageType {
  INIT = 'INIT',
  MSG = 'MSG',
  OPEN_PORT = 'OPEN_PORT',
  CALLBACK = 'CALLBACK',
  REPORTS = 'REPORTS',
  STATE = 'STATE',
  LOG = 'LOG',
  SHELL_LOG = 'SHELL_LOG',
}

export interface ThreadLogSetting {
  /** The page's own settings of the log. */
  config?: Record<string, unknown>;
}

export type ToSocketWorker =
  | { type: PortMessageType.INIT; payload: { wsURL: string; log?: ThreadLogSetting } }
  /** A frame for the service. */
  | { type: PortMessageType.MSG; payload: UniformProtocolFrame }
  | { type: PortMessageType.OPEN_PORT; payload: { port: MessagePort; tags: readonly number[] } }
  | { type: PortMessageType.LOG; payload: TrafficLine[] };

export interface SocketLogLine {
  message: string;
  payload?: unknown;
}

/** Finished lines for the shell's log. */
export interface ShellLogLines {
  level: LogLevel;
  text: string;
}

export type FromSocketWorker =
  /** Reports in the order in which they arrived, and when they left the thread, by the clock of the system. */
  | { type: PortMessageType.REPORTS; payload: DeviceReport[]; sentAtMs: number }
  | { type: PortMessageType.STATE; payload: { isOpen: boolean } }
  | { type: PortMessageType.LOG; data: SocketLogLine };

/** What the page hears from the thread in which the worker runs. */
export type FromSocketThread = FromSocketWorker | { type: PortMessageType.SHELL_LOG; payload: ShellLogLines };

/** A message on a port that `openReportPort` has opened. It carries one report. */
export interface CallbackMessage {
  type: PortMessageType.CALLBACK;
  payload: DeviceReport;
}

import type { DeviceReport, UniformProtocolFrame } from '../../../common/frames/index';

export enum PortMessageType {
  INIT = 'INIT',
  MSG = 'MSG',
  OPEN_PORT = 'OPEN_PORT',
  CALLBACK = 'CALLBACK',
  REPORTS = 'REPORTS',
  STATE = 'STATE',
  LOG = 'LOG',
}

export type ToSocketWorker =
  | { type: PortMessageType.INIT; payload: { wsURL: string } }
  /** A frame for the service. */
  | { type: PortMessageType.MSG; payload: UniformProtocolFrame }
  | { type: PortMessageType.OPEN_PORT; payload: { port: MessagePort; tags: readonly number[] } };

export interface SocketLogLine {
  message: string;
  payload?: unknown;
}

export type FromSocketWorker =
  /** Reports in the order in which they arrived. */
  | { type: PortMessageType.REPORTS; payload: DeviceReport[] }
  | { type: PortMessageType.STATE; payload: { isOpen: boolean } }
  | { type: PortMessageType.LOG; data: SocketLogLine };

/** A message on a port that `openReportPort` has opened. It carries one report. */
export interface CallbackMessage {
  type: PortMessageType.CALLBACK;
  payload: DeviceReport;
}

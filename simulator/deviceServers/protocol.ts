import { createInterface } from 'node:readline';
import type { Duplex } from 'node:stream';
import type { VirtualIdentity } from '../model/nodes/virtualDevices';
import type { DeviceState } from '../model/state';

/** Where a process that plays a device joins the simulated service. The connection carries a line for each message. */
export const JOIN_PATH = '/simulator/virtual-device';
export const JOIN_PROTOCOL = 'vesko-virtual-device';

export type ToService = { join: VirtualIdentity; kept?: DeviceState } | { leave: true };

export interface FromService {
  /** The show as it is now, for the process to keep. */
  show?: DeviceState;
  /** The device has left or was not let in, and its process ends. */
  end?: string;
}

/** Calls back with every message that arrives. */
export function readMessages<Message>(socket: Duplex, head: Buffer, take: (message: Message) => void): void {
  if (head.length > 0) socket.unshift(head);
  createInterface({ input: socket })
    .on('line', (line) => take(JSON.parse(line)))
    // The lines repeat the errors of the socket, to which both ends listen there.
    .on('error', () => {});
}

export const writeMessage = <Message>(socket: Duplex, message: Message) => socket.write(`${JSON.stringify(message)}\n`);

import { createInterface } from 'node:readline';
import type { Duplex } from 'node:stream';
import type { VirtualIdentity } from '../model/nodes/virtualDevices';
import type { DeviceState } from '../model/state';

/** The address at which a process that plays a device joins the simulated service. Each message is a line. */
export const JOIN_PATH = '/simulator/virtual-device';
export const JOIN_PROTOCOL = 'vesko-virtual-device';

export type ToService = { join: VirtualIdentity; kept?: DeviceState } | { leave: true };

export interface FromService {
  /** The present show of the device, for the process to keep. */
  show?: DeviceState;
  /** Why the process must end: the device has left, or was not let in. */
  end?: string;
}

/** Calls back with every message that arrives. */
export function readMessages<Message>(socket: Duplex, head: Buffer, take: (message: Message) => void): void {
  if (head.length > 0) socket.unshift(head);
  createInterface({ input: socket })
    .on('line', (line) => take(JSON.parse(line)))
    // Errors are ignored here, because both ends listen to those of the socket itself.
    .on('error', () => {});
}

export const writeMessage = <Message>(socket: Duplex, message: Message) => socket.write(`${JSON.stringify(message)}\n`);

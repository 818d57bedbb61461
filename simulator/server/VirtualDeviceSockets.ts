import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import {
  type FromService,
  JOIN_PATH,
  JOIN_PROTOCOL,
  readMessages,
  type ToService,
  writeMessage,
} from '../deviceServers/protocol';
import { join, leave } from '../model/nodes/virtualDevices';
import type { DeviceState, ServiceState } from '../model/state';
import type { SimulatedService } from '../SimulatedService';

/** How long changes are gathered for the process that keeps the show. */
const GATHER_MS = 200;
/** How long a process may take to read the last message. */
const LAST_WORDS_MS = 1000;

/** The processes that play virtual devices. Each device is there as long as its process is connected. */
export class VirtualDeviceSockets {
  private readonly sockets = new Map<string, Duplex>();
  private readonly changed = new Set<string>();
  /** The show of each device as its process has it. */
  private readonly kept = new Map<string, DeviceState>();

  constructor(private readonly service: SimulatedService) {
    service.watch(({ devices }, before) => {
      for (const [sn, socket] of this.sockets) {
        if (devices[sn] === before.devices[sn]) continue;
        if (devices[sn]) this.sendSoon(sn);
        else this.end(socket, { show: this.findNews(sn, before), end: 'it was shut down' });
      }
    });
  }

  serves = ({ url, headers }: IncomingMessage): boolean => url === JOIN_PATH && headers.upgrade === JOIN_PROTOCOL;

  accept({ headers }: IncomingMessage, socket: Duplex, head: Buffer): void {
    // Only a process may join. A page always names its origin, and is refused.
    if (headers.origin !== undefined) return void socket.destroy();
    socket.write(`HTTP/1.1 101 Switching Protocols\r\nConnection: Upgrade\r\nUpgrade: ${JOIN_PROTOCOL}\r\n\r\n`);
    let own: string | undefined;
    const letGo = () => {
      if (own && this.sockets.get(own) === socket)
        this.service.happen((step) => leave(step, step.getDevice(own ?? '')));
    };
    readMessages<ToService>(socket, head, (message) => {
      if ('leave' in message) return letGo();
      const { sn } = message.join;
      try {
        this.service.happen((step) => join(step, message.join, message.kept));
        own = sn;
        this.sockets.set(sn, socket);
        this.sendSoon(sn);
      } catch (error) {
        this.end(socket, { end: (error as Error).message });
      }
    });
    for (const event of ['end', 'error']) socket.on(event, () => socket.destroy());
    socket.on('close', letGo);
  }

  stop(): void {
    for (const [sn, socket] of this.sockets)
      this.end(socket, { show: this.findNews(sn, this.service.state), end: 'the service ends' });
  }

  /** The show of a device, unless its process has it already. */
  private findNews(sn: string, { devices }: ServiceState): DeviceState | undefined {
    const show = devices[sn];
    if (!show || this.kept.get(sn) === show) return undefined;
    this.kept.set(sn, show);
    return show;
  }

  private sendSoon(sn: string): void {
    if (this.changed.has(sn)) return;
    this.changed.add(sn);
    setTimeout(() => {
      this.changed.delete(sn);
      const socket = this.sockets.get(sn);
      const show = socket && this.findNews(sn, this.service.state);
      if (show) writeMessage<FromService>(socket, { show });
    }, GATHER_MS).unref();
  }

  private end(socket: Duplex, message: FromService): void {
    for (const [sn, other] of this.sockets) {
      if (other !== socket) continue;
      this.sockets.delete(sn);
      this.kept.delete(sn);
    }
    writeMessage(socket, message);
    socket.end();
    setTimeout(() => socket.destroy(), LAST_WORDS_MS).unref();
  }
}

import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocketServer } from 'ws';
import type { TakeFault } from '../faults';
import { findScene } from '../preview/findScene';
import { FRAME_RATE } from '../preview/H264Encoder';
import { PreviewStream } from '../preview/PreviewStream';
import type { SimulatedService } from '../SimulatedService';

/** The WebSockets of all who watch a preview stream. */
export class PreviewSockets {
  private readonly server = new WebSocketServer({ noServer: true });
  /** The time from which all streams count. A player that has reconnected must not see its time go back. */
  private readonly startMs = performance.now();

  constructor(private readonly service: SimulatedService) {}

  /** Lets a viewer in. `sn` is that of the device whose own address was called. */
  accept(request: IncomingMessage, socket: Duplex, head: Buffer, sn?: string): void {
    const { service } = this;
    const [path = ''] = (request.url ?? '').split('?');
    const takeFault: TakeFault = (kinds) => service.faults.takeForStream(kinds, path, sn);
    if (!findScene(service.state, path, sn) || takeFault(['streamRefusal'])) {
      socket.destroy();
      return;
    }

    this.server.handleUpgrade(request, socket, head, (viewer) => {
      const stream = new PreviewStream(takeFault);
      const beat = setInterval(() => {
        const scene = findScene(service.state, path, sn);
        if (!scene) return viewer.terminate();
        // A slow reader gets fewer frames, so that nothing piles up for it.
        if (viewer.bufferedAmount > 0) return;
        for (const message of stream.next(scene, performance.now() - this.startMs)) viewer.send(message);
      }, 1000 / FRAME_RATE);
      viewer.on('error', () => viewer.terminate());
      viewer.on('close', () => clearInterval(beat));
    });
  }

  stop(): void {
    this.server.close();
    for (const viewer of this.server.clients) viewer.terminate();
  }
}

import { deviceDirectory } from '../../foundation/instances/currentDevice';
import { EventBus } from '../../foundation/instances/EventBus';

interface WorkerRequest {
  method: string;
  type: string;
  data: unknown;
  headers?: Readonly<Record<string, unknown>>;
  onSuccess?(reply: unknown): void;
  onError?(reason: unknown): void;
}

/** A request that another thread is to send to the entered device. */
export interface WorkerMessage extends WorkerRequest {
  /** The token of the device. */
  auth: string;
}

export const workerMessageBus = new EventBus<{ 'worker-message': WorkerMessage }>();

const LOCAL_ADDRESS = '127.0.0.1';

const withoutEmpty = (headers: Readonly<Record<string, unknown>> = {}) =>
  Object.fromEntries(Object.entries(headers).filter(([, value]) => value !== undefined && value !== null));

/** Hands a request to the thread that listens on the bus. Without an entered device it goes to this computer. */
export function emitWorkerMessage({ headers, ...request }: WorkerRequest): void {
  const device = deviceDirectory.getCurrentDevice();
  workerMessageBus.emit('worker-message', {
    ...request,
    auth: device?.token ?? '',
    headers: {
      ip: device?.sn ? device.ip : LOCAL_ADDRESS,
      port: device?.port,
      protocol: device?.protocol,
      ...withoutEmpty(headers),
    },
  });
}

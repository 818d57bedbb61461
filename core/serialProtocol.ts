/** What the shell asks of the serial worker. */
export enum SerialRequest {
  setUp = 'serial-set-up',
  listPorts = 'serial-list-ports',
  powerCycle = 'serial-power-cycle',
  closeAll = 'serial-close-all',
  /** Ends the worker. This request gets no answer. */
  shutDown = 'serial-shut-down',
}

export interface SerialParams {
  [SerialRequest.setUp]: { bps: number; uartCom: string };
  [SerialRequest.listPorts]: undefined;
  [SerialRequest.powerCycle]: { com: string; powerWaitTime: number };
  [SerialRequest.closeAll]: undefined;
  [SerialRequest.shutDown]: undefined;
}

export interface ToSerialWorker {
  type: SerialRequest;
  param?: SerialParams[SerialRequest];
  id: number;
}

export interface FromSerialWorker {
  type: SerialRequest;
  data: unknown;
  /** The number of the request that this answers. Without one the reply belongs to the oldest request of its kind. */
  id?: number;
}

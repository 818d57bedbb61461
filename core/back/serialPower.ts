import { type ChildProcess, fork } from 'node:child_process';
import { join } from 'node:path';
import type { CancelTimer, Clock } from '../../platform/clock';
import { appLog, messageOf } from '../log';
import { getResourcesPath } from '../packagedPath';
import { type FromSerialWorker, type SerialParams, SerialRequest, type ToSerialWorker } from '../serialProtocol';

const ANSWER_LIMIT_MS = 30_000;
const POWER_WAIT_MS = 60_000;

interface SerialHost {
  clock: Clock;
  startSerialWorker?(path: string): ChildProcess;
}

interface Waiter {
  type: SerialRequest;
  id: number;
  answer(data: unknown): void;
  cancelTimer: CancelTimer;
}

export const getSerialWorkerPath = () => join(getResourcesPath(), 'app', 'wokers', 'serialPortWorker.mjs');

/**
 * The power controller on a serial port. A process of its own drives the port, so that no driver can hold the shell up.
 */
export function createSerialRequests({ clock, startSerialWorker = (path) => fork(path) }: SerialHost) {
  let worker: ChildProcess | undefined;
  let waiting: Waiter[] = [];
  let lastId = 0;

  function settle(waiter: Waiter, data: unknown): void {
    waiting = waiting.filter((other) => other !== waiter);
    waiter.cancelTimer();
    waiter.answer(data);
  }

  function receive({ type, data, id }: FromSerialWorker): void {
    const waiter = waiting.find((other) => other.type === type && (id === undefined || other.id === id));
    if (waiter) settle(waiter, data);
  }

  function ask<Kind extends SerialRequest>(
    type: Kind,
    param: SerialParams[Kind],
    { unavailable = null as unknown, limitMs = ANSWER_LIMIT_MS } = {},
  ): Promise<unknown> {
    const target = worker;
    if (!target?.connected) return Promise.resolve(unavailable);
    return new Promise((answer) => {
      const id = ++lastId;
      const waiter: Waiter = { type, id, answer, cancelTimer: clock.after(limitMs, () => settle(waiter, null)) };
      // When the worker ends before it has answered, the time limit ends the request.
      target.send({ type, param, id } satisfies ToSerialWorker, () => {});
      waiting.push(waiter);
    });
  }

  return {
    requests: {
      handleInitSerialPortWorker(): null | undefined {
        try {
          const started = startSerialWorker(getSerialWorkerPath());
          started.on('error', (error) => appLog.error('[serialPortWorker]', error.message));
          started.on('message', (message) => receive(message as FromSerialWorker));
          worker = started;
          return undefined;
        } catch (error) {
          appLog.error('[serialPortWorker] worker file not found. ', messageOf(error));
          return null;
        }
      },
      handleSerialPowerControl(param: SerialParams[SerialRequest.setUp]): Promise<unknown> {
        if (worker?.connected) appLog.info(`获取串口通信对象: ${JSON.stringify(param)}`);
        return ask(SerialRequest.setUp, param);
      },
      handleGetComList: () => ask(SerialRequest.listPorts, undefined),
      handleSerialPowerStart: (com: string) =>
        ask(
          SerialRequest.powerCycle,
          { com, powerWaitTime: POWER_WAIT_MS },
          { unavailable: false, limitMs: POWER_WAIT_MS + ANSWER_LIMIT_MS },
        ),
      handleSerialCloseAll: (_com?: string) => ask(SerialRequest.closeAll, undefined),
    },

    /** Asks the worker to end. It does so by itself, after it has switched on what it had switched off. */
    async closeChildProcess(): Promise<void> {
      const target = worker;
      if (!target?.connected) return;
      for (const { cancelTimer } of waiting) cancelTimer();
      waiting = [];
      const message: ToSerialWorker = { type: SerialRequest.shutDown, id: ++lastId };
      await new Promise<void>((resolve) => target.send(message, () => resolve()));
    },
  };
}

import type { SetBindsPayload } from '../device/settings/deskControls';
import { followKey } from '../foundation/utils/readInputTime';
import type { DataChangePayloads } from '../sync/dataChangeCommands';
import type { BizData } from './modelTypes';
import { PageChannelEmitter } from './PageChannelEmitter';
import {
  type BizDataMessage,
  type FromCommandWorker,
  type PostToPage,
  type ToCommandWorker,
  type WorkerInit,
  WorkerMessageType,
} from './protocol';

export interface CommandThread {
  post(message: ToCommandWorker, ports?: MessagePort[]): void;
  stop(): void;
}

export type StartCommandThread = (onMessage: PostToPage, onDeath: () => void) => CommandThread;

let instance: ConsoleWorkerBridge | undefined; // @owner page

/** The page's end of the command worker. The page makes it when it starts. */
export class ConsoleWorkerBridge {
  static peekInstance = () => instance;

  private readonly events = new PageChannelEmitter<FromCommandWorker>();
  private readonly thread: CommandThread;

  constructor(startThread: StartCommandThread, settings: WorkerInit, reportPort: MessagePort, onDeath: () => void) {
    this.thread = startThread(
      (message) => followKey(message.sentAtMs ?? Date.now(), () => this.events.emit('message', message)),
      onDeath,
    );
    this.thread.post({ type: WorkerMessageType.INIT, payload: settings }, [reportPort]);
    instance = this;
  }

  /** Adds a listener, which gets every message. Gives the function that removes it. */
  listen(listener: PostToPage): () => void {
    return this.events.on('message', listener);
  }

  /** Adds the only listener that carries out the messages. */
  handle(handler: PostToPage): () => void {
    return this.events.handle(handler);
  }

  post(message: ToCommandWorker): void {
    this.thread.post(message);
  }

  sendBizData<Tag extends keyof BizData>(tag: Tag, data: BizData[Tag]): void {
    this.post({ type: WorkerMessageType.BIZ_DATA_MSG, payload: { tag, data } as BizDataMessage['payload'] });
  }

  sendDataChangeCommand<Tag extends keyof DataChangePayloads>(command: Tag, payload: DataChangePayloads[Tag]): void {
    this.post({ type: WorkerMessageType.DATA_CHANGE_MSG, payload: { command, payload } });
  }

  /** Tells the worker which values the desk's knobs and faders can control now. */
  setBinding(payload: SetBindsPayload): void {
    this.post({ type: WorkerMessageType.SET_BINDING, payload });
  }

  stop(): void {
    this.events.destroy();
    this.thread.stop();
    if (instance === this) instance = undefined;
  }
}

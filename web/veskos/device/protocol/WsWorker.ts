import type { UniformProtocolFrame } from '../../../common/frames/index';
import { logHost } from '../../../common/logging/logHost';
import { EventBus } from '../../foundation/instances/EventBus';
import { handTrafficLinesTo, logger, reportLogger } from '../../foundation/logging/logger';
import { changeInBatch } from '../../foundation/stores/changeBatch';
import type { PageReport } from '../../foundation/types/pageReport';
import { watchWorker } from '../../foundation/utils/watchWorker';
import { type FromSocketThread, PortMessageType, type ToSocketWorker } from './socketMessages';
import { readThreadLogSetting } from './threadLog';

export interface SocketThread {
  post(message: ToSocketWorker, transfer?: Transferable[]): void;
  stop(): void;
}

export type StartSocketThread = (onMessage: (message: FromSocketThread) => void, onDeath: () => void) => SocketThread;

interface Events {
  DATA_REPORT_CHANGE: PageReport;
  /**
   * Tells whether the connection is open. The first event comes when the first attempt to connect has succeeded or
   * failed.
   */
  CONNECTION_CHANGE: boolean;
  /** Sent when the thread had died and runs anew. Report ports that were opened before bring nothing more. */
  THREAD_RESTART: undefined;
}

/** The page's side of the thread that holds the connection to the service. */
export class WsWorker extends EventBus<Events> {
  private thread: SocketThread;
  private isOpen: boolean | undefined;

  constructor(
    private readonly wsURL: string,
    private readonly startThread: StartSocketThread = startSocketThread,
  ) {
    super();
    this.thread = this.start();
  }

  /** Sends a frame to the service. Without a connection the frame is dropped. */
  sendFrame(frame: UniformProtocolFrame): void {
    this.thread.post({ type: PortMessageType.MSG, payload: frame });
  }

  /**
   * Opens a port that brings the reports with these tags straight to another thread, without passing through the page.
   * They arrive in time however busy the page is.
   */
  openReportPort(tags: readonly number[]): MessagePort {
    const { port1: port, port2: farEnd } = new MessageChannel();
    this.thread.post({ type: PortMessageType.OPEN_PORT, payload: { port, tags } }, [port]);
    return farEnd;
  }

  stop(): void {
    handTrafficLinesTo(undefined);
    this.thread.stop();
    this.removeAllListeners();
  }

  private start(): SocketThread {
    const thread = this.startThread(
      (message) => this.receive(message),
      () => this.restart(),
    );
    const log = readThreadLogSetting();
    thread.post({ type: PortMessageType.INIT, payload: { wsURL: this.wsURL, log } });
    handTrafficLinesTo(log && ((lines) => thread.post({ type: PortMessageType.LOG, payload: lines })));
    return thread;
  }

  /** Starts the thread anew. This is told as a lost connection, because reports may have got lost. */
  private restart(): void {
    this.noteState(false);
    this.thread = this.start();
    this.emit('THREAD_RESTART', undefined);
  }

  private receive(message: FromSocketThread): void {
    if (message.type === PortMessageType.REPORTS) {
      changeInBatch(() => {
        for (const { tag, header: protocolHeader, data: protocolData } of message.payload) {
          this.emit('DATA_REPORT_CHANGE', { tag, protocolHeader, protocolData, sentAtMs: message.sentAtMs });
        }
      });
    } else if (message.type === PortMessageType.LOG) {
      reportLogger.info(message.data.message, message.data.payload ?? '');
    } else if (message.type === PortMessageType.SHELL_LOG) {
      void logHost.desktopBridge?.setLog?.({ level: message.payload.level }, message.payload.text);
    } else {
      this.noteState(message.payload.isOpen);
    }
  }

  private noteState(isOpen: boolean): void {
    if (isOpen === this.isOpen) return;
    this.isOpen = isOpen;
    logger.info(`[WsWorker] the connection to the service is ${isOpen ? 'open' : 'down'}`);
    this.emit('CONNECTION_CHANGE', isOpen);
  }
}

const startSocketThread: StartSocketThread = (onMessage, onDeath) =>
  watchWorker(new Worker(new URL('./socketThread.ts', import.meta.url), { type: 'module', name: 'socket' }), {
    name: 'WsWorker',
    onMessage,
    onDeath,
  });

import { type CallbackMessage, PortMessageType } from '../device/protocol/socketMessages';
import { ConfigManage } from '../foundation/config/configManage';
import type { ConsoleWorker } from './ConsoleWorker';
import { type ToCommandWorker, type WorkerInit, WorkerMessageType } from './protocol';
import { runLogged } from './workerLog';

/** Receives the page's messages, and the reports on the port that comes with the first one. */
export function receiveMessages(worker: ConsoleWorker) {
  let reportPort: MessagePort | undefined;

  /** Closes the old port, because with two ports every key would act twice. */
  function closePort(): void {
    if (reportPort) reportPort.onmessage = null;
    reportPort?.close();
  }

  function init(settings: WorkerInit, port: MessagePort | undefined): void {
    if (settings.cfg) ConfigManage.getInstance().setConfig(settings.cfg);
    worker.initFetch(settings);
    closePort();
    reportPort = port;
    if (!port) return;
    port.onmessage = ({ data }: MessageEvent<CallbackMessage | undefined>) => {
      if (data?.type !== PortMessageType.CALLBACK) return;
      runLogged(worker.appLogger, 'a report', () => worker.handlePanelCommand(data.payload));
    };
  }

  function dispatch(message: ToCommandWorker, ports: readonly MessagePort[]): unknown {
    if (message.type === WorkerMessageType.INIT) return init(message.payload, ports[0]);
    switch (message.type) {
      case WorkerMessageType.BIZ_DATA_MSG:
        return worker.bizDataModel.commandDispatcher(message.payload);
      case WorkerMessageType.DATA_CHANGE_MSG:
        return worker.handleDataChamge(message.payload);
      case WorkerMessageType.PANEL_COMMAND_MSG:
        return worker.handlePanelCommand(message.payload);
      case WorkerMessageType.SETTING_APPLIED:
        return worker.bizDataModel.takeSettingAnswer();
      case WorkerMessageType.SCREEN_CHOSEN:
        return worker.bizDataModel.screenKeys.takeAnswer(message.overtakenAtMs);
      case WorkerMessageType.ScreenClicked:
        return worker.bizDataModel.screenKeys.noteClick(message.clickedAtMs);
      case WorkerMessageType.RequestNumbered:
        return worker.noteRequest(message.payload);
      case WorkerMessageType.SET_BINDING:
        return worker.setBinding(message.payload);
    }
  }

  function receive(message: ToCommandWorker | undefined, ports: readonly MessagePort[] = []): void {
    if (message) runLogged(worker.appLogger, message.type, () => dispatch(message, ports));
  }

  return { receive, closePort };
}

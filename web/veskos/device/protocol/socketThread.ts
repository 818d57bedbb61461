// The thread that holds the connection to the service.
import { serveWatchedWorker } from '../../foundation/utils/watchWorker';
import { serveReportSocket } from './serveReportSocket';
import { PortMessageType, type ToSocketWorker } from './socketMessages';
import { openThreadLog } from './threadLog';

const { receive } = serveReportSocket(
  (message) => postMessage(message),
  (url) => new WebSocket(url),
);

serveWatchedWorker((message: ToSocketWorker) => {
  // Opening the log comes first, so whatever `receive` logs while it handles INIT already finds
  // the bridge. Without a `log` setting this thread sets up no bridge.
  if (message.type === PortMessageType.INIT && message.payload.log) {
    openThreadLog(message.payload.log, (lines) => postMessage({ type: PortMessageType.SHELL_LOG, payload: lines }));
  }
  receive(message);
});

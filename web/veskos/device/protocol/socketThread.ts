// This file starts the thread that holds the connection to the service.
import { serveWatchedWorker } from '../../foundation/utils/watchWorker';
import { serveReportSocket } from './serveReportSocket';

const { receive } = serveReportSocket(
  (message) => postMessage(message),
  (url) => new WebSocket(url),
);

serveWatchedWorker(receive);

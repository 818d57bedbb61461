// This file starts the thread that holds the connection to the service.
import { serveReportSocket } from './serveReportSocket';

const { receive } = serveReportSocket(
  (message) => postMessage(message),
  (url) => new WebSocket(url),
);

addEventListener('message', ({ data }) => receive(data));

// The entry of the socket's thread.
import { serveReportSocket } from './serveReportSocket';

const { receive } = serveReportSocket(
  (message) => postMessage(message),
  (url) => new WebSocket(url),
);

addEventListener('message', ({ data }) => receive(data));

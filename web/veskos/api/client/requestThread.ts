// The thread that sends the page's requests.
import { serveWatchedWorker } from '../../foundation/utils/watchWorker';
import { serveRequests } from './serveRequests';

const receive = serveRequests((message) => postMessage(message));
serveWatchedWorker(receive);

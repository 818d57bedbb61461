// The entry of the command worker's thread.
import { serveWatchedWorker } from '../foundation/utils/watchWorker';
import { serveCommands } from './serveCommands';

serveWatchedWorker(serveCommands((message) => postMessage(message)).receive);

// The entry of the command worker's thread.
import { serveCommands } from './serveCommands';

const { receive } = serveCommands((message) => postMessage(message));

addEventListener('message', ({ data, ports }) => receive(data, ports));

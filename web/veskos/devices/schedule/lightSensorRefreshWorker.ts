import { createTicks, type TickRequest } from './sensorTicks';

// A thread that only ticks. The timers of the page itself become slow while its window is hidden.

const take = createTicks((message) => self.postMessage(message));
self.addEventListener('message', ({ data }: MessageEvent<TickRequest>) => take(data));

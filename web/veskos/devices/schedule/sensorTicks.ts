/** The usual time between two ticks, which is eight minutes. */
const USUAL_INTERVAL_MS = 480 * 1000;

export type TickRequest = { type: 'START'; interval?: number } | { type: 'STOP' };

/** Makes a repeating timer that is started and stopped by messages. */
export function createTicks(tell: (message: { type: 'TICK' }) => void): (request: TickRequest) => void {
  let timer: ReturnType<typeof setInterval> | undefined;
  return (request) => {
    if (request.type !== 'START' && request.type !== 'STOP') return;
    clearInterval(timer);
    timer = undefined;
    if (request.type === 'START') {
      timer = setInterval(() => tell({ type: 'TICK' }), request.interval ?? USUAL_INTERVAL_MS);
    }
  };
}

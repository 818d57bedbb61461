import { subscribe, unsubscribe } from 'node:diagnostics_channel';
import type { IncomingMessage } from 'node:http';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Simulator } from '../../simulator/startSimulator';
import { median } from './measure';

/** The presses that must leave at once, with their requests. FREEZE, which waits for nothing, is the yardstick. */
export const REQUESTS = {
  FREEZE: 'POST vexhub/screen/freeze',
  CUT: 'POST vexhub/screen/cut',
  TAKE: 'POST vexhub/screen/take',
  MATCH: 'POST vexhub/screen/cut',
  'a preset': 'POST vexhub/preset/apply',
  'the T-bar': 'POST vexhub/screen/tbar',
} as const;

export interface Press {
  /** Makes the press, or the first step of the T-bar. */
  begin(): Promise<void>;
  /** Gives the moment at which the console got it, by the clock of the system. */
  readTime(): Promise<number>;
  /** Puts back what must not stay as it is. */
  end?(): Promise<void>;
}

/** The channel on which Node tells that a server has read the head of a request. */
const ARRIVAL = 'http.server.request.start';
const ANSWER_MS = 150;
const ROUNDS = 30;
/** So long all that follows from a press may take. */
const REST_MS = 600;

/**
 * Prints how long each press takes until its request begins to arrive, on devices that answer late. What the simulator
 * then does with the request does not count.
 */
export async function timePresses(
  by: string,
  { service, httpUrl, httpsUrl }: Simulator,
  presses: Readonly<Record<keyof typeof REQUESTS, Press>>,
  untilFree: () => Promise<unknown>,
): Promise<void> {
  const names = Object.keys(REQUESTS) as (keyof typeof REQUESTS)[];
  const times = new Map(names.map((name) => [name, [] as number[]]));
  for (const endpoint of new Set(Object.values(REQUESTS)))
    service.faults.add({ kind: 'delay', delayMs: ANSWER_MS, endpoint });
  const ports = [httpUrl, httpsUrl].map((url) => Number(new URL(url).port));
  let awaited = '';
  let tellArrival = (_atMs: number) => {};
  const noteArrival = (message: unknown) => {
    const { url = '', socket } = (message as { request: IncomingMessage }).request;
    if (url.endsWith(awaited) && ports.includes(Number(socket.localPort)))
      tellArrival(performance.timeOrigin + performance.now());
  };
  subscribe(ARRIVAL, noteArrival);
  for (let round = 0; round <= ROUNDS; round++) {
    for (const name of names) {
      const { begin, readTime, end } = presses[name];
      awaited = REQUESTS[name].replace('POST ', '/');
      const arrival = new Promise<number>((resolve) => {
        tellArrival = resolve;
      });
      // Nothing else runs here meanwhile, since the request would wait for it.
      const [arrivedAtMs] = await Promise.all([arrival, begin()]);
      // The first round is a warm-up.
      if (round > 0) times.get(name)?.push(arrivedAtMs - (await readTime()));
      await end?.();
      await sleep(REST_MS);
      await untilFree();
    }
  }
  unsubscribe(ARRIVAL, noteArrival);
  const yardstickMs = median(times.get('FREEZE') ?? []);
  for (const [name, all] of times) {
    const ms = median(all);
    console.log(
      `${name} by ${by} to its request, devices answering in ${ANSWER_MS} ms, against FREEZE, median: ` +
        `${(ms / yardstickMs).toFixed(2)} x (${ms.toFixed(2)} ms against ${yardstickMs.toFixed(2)} ms)`,
    );
  }
}

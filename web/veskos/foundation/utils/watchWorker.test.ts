import { expect, onTestFinished, test, vi } from 'vitest';
import { ASK_EVERY_MS, watchWorker } from './watchWorker';

function start(askEveryMs?: number) {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const worker = { isAlive: true, postMessage: vi.fn(), terminate: vi.fn() } as Partial<Worker> & { isAlive: boolean };
  const tell = (data: unknown) => worker.onmessage?.call(worker as Worker, { data } as MessageEvent);
  vi.mocked(worker.postMessage as Worker['postMessage']).mockImplementation((data) => worker.isAlive && tell(data));
  const [onMessage, onDeath] = [vi.fn(), vi.fn()];
  const { stop } = watchWorker(worker as Worker, { name: 'test', onMessage, onDeath, askEveryMs });
  const pass = (asks: number) => vi.advanceTimersByTime(asks * (askEveryMs ?? ASK_EVERY_MS));
  return { worker, tell, onMessage, onDeath, stop, pass };
}

test('a worker that falls silent is ended and reported once, and one that answers is left alone', () => {
  const { worker, tell, onMessage, onDeath, pass } = start();
  pass(100);
  tell('news');
  expect([onMessage.mock.calls, onDeath.mock.calls]).toEqual([[['news']], []]);
  worker.isAlive = false;
  pass(5);
  expect(onDeath).not.toHaveBeenCalled();
  pass(20);
  expect([onDeath, worker.terminate].map((called) => vi.mocked(called as () => void).mock.calls.length)).toEqual([
    1, 1,
  ]);
});

test.for([
  [2000, 30],
  [500, 120],
] as const)(
  'asked every %i ms, a worker has a minute to start, but none when its code cannot be loaded',
  ([ms, asks]) => {
    const slow = start(ms);
    slow.worker.isAlive = false;
    slow.pass(asks);
    expect(slow.onDeath).not.toHaveBeenCalled();
    slow.worker.onerror?.call(slow.worker as Worker, new Event('error') as ErrorEvent);
    slow.pass(1);
    expect(slow.onDeath).toHaveBeenCalledOnce();
  },
);

test('a worker that was stopped on purpose has not died', () => {
  const { worker, onDeath, stop, pass } = start();
  worker.isAlive = false;
  stop();
  pass(100);
  expect(onDeath).not.toHaveBeenCalled();
});

import { expect, test, vi } from 'vitest';
import { pause } from '../platform/clock';
import { ManualClock } from '../tests/support/ManualClock';
import { PowerPorts } from './PowerPorts';

function connect() {
  const clock = new ManualClock();
  const start = clock.now();
  const sent: string[] = [];
  const tell = (text: string) => sent.push(`${(clock.now() - start) / 1000} ${text.trim()}`);
  const open = vi.fn(async () => ({
    write: async (text: string) => void tell(text),
    close: async () => void tell('closed'),
  }));
  return { clock, sent, open, ports: new PowerPorts({ list: async () => [], open }, clock) };
}

test('power is off for 5 s, and the answer waits until the device has started', async () => {
  const { clock, sent, open, ports } = connect();
  await ports.setUp('COM1', 115_200);
  const cycle = ports.runCycle('COM1', 60_000);
  expect(await ports.runCycle('COM1', 60_000), 'a second one meanwhile').toBe(false);
  const answered = vi.fn();
  void cycle.then(answered);
  await clock.advance(64_999);
  expect([sent, answered.mock.calls]).toEqual([['0 OFF', '5 ON'], []]);
  await clock.advance(1);
  expect([answered.mock.calls, open.mock.calls]).toEqual([[[true]], [['COM1', 115_200]]]);
});

test('closing in between switches on first', async () => {
  const { clock, sent, ports } = connect();
  const cycle = ports.runCycle('COM1', 60_000);
  await clock.advance(2000);
  expect([await ports.closeAll(), await cycle, sent]).toEqual([true, false, ['0 OFF', '2 ON', '2 closed']]);
});

test('a port that fails, or a second close, does not end the wait for power that is still off', async () => {
  const clock = new ManualClock();
  const sent: string[] = [];
  const open = async (path: string) => ({
    async write(text: string) {
      await pause(clock, 10);
      sent.push(`${path} ${text.trim()}`);
    },
    async close() {
      if (path === 'COM2') throw new Error('pulled out');
    },
  });
  const ports = new PowerPorts({ list: async () => [], open }, clock);
  void ports.runCycle('COM1', 60_000);
  await ports.setUp('COM2', 9600);
  await clock.advance(2000);

  const ends = [ports.closeAll(), ports.closeAll()].map((end) => end.catch(() => sent.push('ended')));
  await clock.advance(10);
  await Promise.all(ends);
  expect(sent).toEqual(['COM1 OFF', 'COM1 ON', 'ended', 'ended']);
});

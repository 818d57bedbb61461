import { expect, test, vi } from 'vitest';
import type { ProcessMetrics } from '../platform/index';
import { ManualClock } from '../tests/support/ManualClock';
import { MemoryMonitor } from './memoryMonitor';
import { formatBytes } from './tool/formatBytes';

const KIB_PER_MB = 1024;

async function watch(privateMb: (number | undefined)[], totalMb = 64_000) {
  const clock = new ManualClock();
  const log = { info: vi.fn(), warn: vi.fn(), error: vi.fn() };
  const readings = [...privateMb];
  const getProcessMetrics = async (): Promise<ProcessMetrics[]> => {
    const size = readings.shift();
    const memory = size === undefined ? {} : { privateBytes: size * KIB_PER_MB };
    return [{ pid: 5, type: 'Tab', cpu: { cumulativeCPUUsage: 1 }, memory }];
  };
  const monitor = new MemoryMonitor({ getProcessMetrics, getAllWindows: () => [] }, clock, () => totalMb * 2 ** 20);
  monitor.setLogger(log);
  monitor.start(process);
  await clock.advance(privateMb.length * 5000);
  monitor.stop();
  await clock.advance(60_000);
  const alerts = log.warn.mock.calls.flatMap(([line]) => JSON.parse(line.replace('[Memory Spike] ', '')).alerts);
  return { alerts, lines: log.info.mock.calls.map(([line]) => String(line)) };
}

test('a sample every five seconds tells what each process is for', async () => {
  const { alerts, lines } = await watch([1000, 1000]);
  expect([alerts, lines.length]).toEqual([[], 4]);
  expect(JSON.parse((lines[1] ?? '').replace('[Memory Monitor] ', '')).browsers).toEqual([
    {
      pid: 5,
      type: 'Tab',
      cpu: { cumulativeCPUUsage: 1 },
      memory: { privateBytes: '1000 MB' },
      processType: 'Tab',
      processPurpose: '标签页/渲染进程',
    },
  ]);
});

test.for([
  [[1000, 3100], [2100]],
  [[1000, 3048], []],
  [[undefined, 9000], []],
  [
    [52_000, 52_000, 52_000],
    [0, 0],
  ],
] as const)('private memory of %j MB alerts with an increase of %j', async ([readings, increases]) => {
  const { alerts } = await watch([...readings]);
  expect(alerts.map(({ increaseMB }) => increaseMB)).toEqual(increases);
});

test.for([
  [0, '0 B'],
  [1023, '1023 B'],
  [1536, '1.5 KB'],
  [2 ** 20 - 1, '1024 KB'],
  [2 ** 20, '1 MB'],
] as const)('%i bytes are %s', ([bytes, text]) => {
  expect(formatBytes(bytes)).toBe(text);
});

/*
 * Checks the parsers of readProcessMemory with canned tool output, and the Linux branch against
 * the real /proc.
 */
import { expect, test } from 'vitest';
import { readProcessMemory } from './processMemory';

// Both separators are dropped, so 1.056,789 gives 1056789.
test.for([
  ['win32', '"System Idle Process","0","Services","0","8 K"\r\n"chrome.exe","12","Console","1","1.056,789 K"\r\n'],
  ['darwin', '   12 1056789\n'],
] as const)('%s tells the working set of a process', async ([system, output]) => {
  const memory = await readProcessMemory([12], system, async () => output);
  expect(memory.get(12)).toEqual({ workingSetSize: 1056789 });
});

test('a process that has ended holds nothing, and this one does', async () => {
  // 2 ** 30 lies above the highest process id of Linux, so its status file cannot exist.
  const memory = await readProcessMemory([process.pid, 2 ** 30], 'linux');
  expect([memory.get(2 ** 30), Number(memory.get(process.pid)?.privateBytes) > 1024]).toEqual([{}, true]);
});

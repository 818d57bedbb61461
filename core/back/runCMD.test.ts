import { expect, test } from 'vitest';
import { type CommandOutput, runCMD } from './runCMD';

const TALKER = [process.execPath, '-e', 'process.stdout.write(process.argv[1]); process.exitCode = 3', '$HOME; 中'];
const MISSING = ['/nowhere/program'];

test.for([
  [
    TALKER,
    [
      { status: 0, info: '$HOME; 中' },
      { status: 2, info: 3 },
    ],
  ],
  [
    MISSING,
    [
      { status: 1, info: expect.stringContaining('ENOENT') },
      { status: 2, info: expect.any(Number) },
    ],
  ],
])('an allowed command reports its output and its end: %#', async ([command, expected]) => {
  const outputs: CommandOutput[] = [];
  expect(runCMD(command as string[], (output) => outputs.push(output), [TALKER, MISSING])).toBe(true);
  await expect.poll(() => outputs).toEqual(expected);
});

test('an allowed program with other arguments is refused', () => {
  expect(runCMD([...TALKER, 'more'], () => {}, [TALKER])).toBe(false);
});

// Keeps what a test logs, and prints it if the test fails. The page logs a great deal, which is of no use otherwise.
import { format } from 'node:util';
import { beforeEach, onTestFinished } from 'vitest';

const print = console.error;
let lines: string[] = [];

for (const level of ['debug', 'error', 'info', 'log', 'trace', 'warn'] as const) {
  console[level] = (...values) => void lines.push(format(...values));
}

// What the test sets up after this ends before it, so its last lines are here too.
beforeEach(() =>
  onTestFinished(({ task }) => {
    if (task.result?.state === 'fail') print(lines.join('\n'));
    lines = [];
  }),
);

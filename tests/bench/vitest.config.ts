import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['tests/bench/*.bench.ts'],
    // Two measurements at once would measure each other.
    fileParallelism: false,
    testTimeout: 600_000,
    expect: { poll: { timeout: 30_000 } },
    disableConsoleIntercept: true,
    reporters: [
      { onTestCaseResult: (test) => test.result().errors?.forEach((error) => void console.error(error.stack)) },
    ],
  },
});

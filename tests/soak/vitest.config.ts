import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['tests/soak/show.soak.ts'],
    // The run keeps its own time, and gives each step a limit.
    testTimeout: 0,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 30_000 } },
    disableConsoleIntercept: true,
    reporters: [
      {
        onTestRunEnd(modules, unhandledErrors) {
          const tests = modules.flatMap((module) => [...module.children.allTests()]);
          const errors = [
            ...unhandledErrors,
            ...modules.flatMap((module) => module.errors()),
            ...tests.flatMap((test) => test.result().errors ?? []),
          ];
          for (const { message, diff } of errors) console.error([message, diff].filter(Boolean).join('\n'));
          // Only here is it known whether the console has also ended well.
          console.log(errors.length === 0 && tests.length > 0 ? 'PASSED' : 'FAILED');
        },
      },
    ],
  },
});

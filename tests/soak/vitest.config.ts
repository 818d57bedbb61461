import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['tests/soak/show.soak.ts'],
    // The run has no time limit here, because it keeps its own time and limits each step.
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
          // The result is printed here, because only now is it known whether the console has ended well too.
          console.log(errors.length === 0 && tests.length > 0 ? 'PASSED' : 'FAILED');
        },
      },
    ],
  },
});

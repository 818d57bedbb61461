import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    unstubEnvs: true,
    restoreMocks: true,
    // The page logs a great deal, which is of use only beside a failure.
    silent: 'passed-only',
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          include: ['{app,core,utils,platform,simulator,web,scripts}/**/*.test.{ts,tsx}'],
          setupFiles: ['tests/support/everyLanguage.ts', 'tests/support/viewTests.ts'],
          // Only what hangs should meet it: the first load of a process alone can take that long on a busy machine.
          testTimeout: 45_000,
          hookTimeout: 45_000,
          expect: { poll: { timeout: 15_000, interval: 10 } },
        },
      },
      {
        extends: true,
        test: {
          name: 'journeys',
          include: ['tests/journeys/**/*.test.ts'],
          testTimeout: 180_000,
          hookTimeout: 60_000,
          expect: { poll: { timeout: 30_000 } },
          // Each journey runs a whole browser; more of them at once only slow each other down.
          maxWorkers: 3,
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});

import { defineConfig } from 'vitest/config';

/** It kills the service at chosen moments of a switch, which other browsers beside it would shift. */
const TIMED_JOURNEY = 'tests/journeys/showUnderFaults.test.ts';
const JOURNEY_LIMITS = { testTimeout: 90_000, hookTimeout: 60_000, expect: { poll: { timeout: 30_000 } } };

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
          setupFiles: ['tests/support/everyLanguage.ts'],
          testTimeout: 15_000,
          expect: { poll: { timeout: 5000, interval: 10 } },
        },
      },
      {
        extends: true,
        test: {
          name: 'journeys',
          include: ['tests/journeys/**/*.test.ts'],
          exclude: [TIMED_JOURNEY],
          ...JOURNEY_LIMITS,
          // Each journey runs a whole browser; more of them at once only slow each other down.
          maxWorkers: 3,
          sequence: { groupOrder: 1 },
        },
      },
      {
        extends: true,
        test: {
          name: 'timed journey',
          include: [TIMED_JOURNEY],
          ...JOURNEY_LIMITS,
          maxWorkers: 1,
          sequence: { groupOrder: 2 },
        },
      },
    ],
  },
});

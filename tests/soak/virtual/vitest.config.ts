import { defineConfig } from 'vitest/config';

const { SOAK_SHOW, SOAK_CORES, SOAK_MINUTES } = process.env;

const shared = {
  testTimeout: 0,
  restoreMocks: true,
  disableConsoleIntercept: true,
  // Each show leaves much behind. With more room for what is young, that is cleared away a third faster.
  execArgv: ['--max-semi-space-size=64'],
};

/** More than a search ever needs. Those for which no time is left end at once. */
const RUN_COUNT = Number(SOAK_CORES) * (Number(SOAK_MINUTES) + 2);
const endMs = Date.now() + Number(SOAK_MINUTES) * 60_000;

const searches = Array.from({ length: RUN_COUNT }, (_, run) => ({
  test: {
    ...shared,
    name: `run ${run}`,
    include: ['tests/soak/virtual/search.soak.ts'],
    env: { SOAK_RUN: String(run), SOAK_END_MS: String(endMs) },
  },
}));

export default defineConfig({
  test: {
    maxWorkers: Number(SOAK_CORES),
    reporters: [
      { onTestCaseResult: (test) => test.result().errors?.forEach((error) => void console.error(error.stack)) },
    ],
    projects: SOAK_SHOW
      ? [{ test: { ...shared, name: 'story', include: ['tests/soak/virtual/tell.soak.ts'] } }]
      : searches,
  },
});

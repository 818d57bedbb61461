import { defineConfig } from 'vitest/config';

const { SOAK_SHOW, SOAK_CORES } = process.env;

const shared = {
  testTimeout: 0,
  restoreMocks: true,
  disableConsoleIntercept: true,
  // Each show leaves much behind. With more room for what is young, that is cleared away a third faster.
  execArgv: ['--max-semi-space-size=64'],
};

/** The search runs once on each core. */
const searches = Array.from({ length: Number(SOAK_CORES) }, (_, core) => ({
  test: {
    ...shared,
    name: `core ${core}`,
    include: ['tests/soak/virtual/search.soak.ts'],
    env: { SOAK_CORE: String(core) },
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

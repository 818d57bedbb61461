import { defineConfig } from 'vitest/config';
import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** Short files whose tests take long, since they play whole shows or long tables. */
const LONG_RUN = /\/(knownShows|virtualShow|lostAnswers\/\w+|journeys\/(layout\w*|ageDevice|deskKeys|show))\.test\.ts$/;

/**
 * Starts the long runs first, and then the largest files. Otherwise a run that begins last would keep one worker busy
 * while all others have nothing left to do.
 */
class LongRunsFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const isLong = ({ moduleId }: TestSpecification) => LONG_RUN.test(moduleId);
    const sorted = await super.sort(files);
    return [...sorted.filter(isLong), ...sorted.filter((file) => !isLong(file))];
  }
}

export default defineConfig({
  test: {
    unstubEnvs: true,
    restoreMocks: true,
    setupFiles: ['tests/support/logOfFailures.ts'],
    sequence: { sequencer: LongRunsFirst },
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
          // Many tests wait for most of their time. More workers than cores gain a minute, and tests that then come too late.
          maxWorkers: '100%',
          // All cores are busy with tests, so further threads that collect garbage only get in their way.
          execArgv: ['--single-threaded-gc'],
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
          // Each journey runs a whole browser, which keeps a second core busy. Beside more of them a page is so slow that it
          // gives up what nobody would expect any more.
          maxWorkers: '50%',
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});

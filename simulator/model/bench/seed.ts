import type { BenchSections, BenchServiceSections } from './sections';

export const seedBench = (): BenchSections => ({
  bench: { isTestProgram: false, boardFaults: {}, lcdSteps: [], cables: [] },
});

/** A sound console with nothing plugged in but the pictures of its multiviewer. */
export const seedBenchService = (): BenchServiceSections => ({
  consoleBench: {
    tests: {},
    runCount: 0,
    drives: {},
    cabled: [],
    isLanLooped: false,
    isClosed: false,
    keys: [],
    swipeCount: 0,
    fanErrors: {},
    brokenParts: [],
    shownSource: 0,
    darkSources: [],
  },
});

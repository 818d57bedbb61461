// What the tests have changed on the console, noted where it outlasts a crash of the page. The tool then starts again
// and puts it back.
import { repeatChange } from '../../../api/changes/repeatChange';
import { isSuccess } from '../../../api/client/serviceReply';
import { putVideoStationPeripheralLight } from '../../../api/endpoints/videoStation';
import { ProductionTestCommand } from '../../../foundation/enums/consoleSettings';
import type { ProductionTestItem } from '../../../foundation/enums/productionTests';
import { logger } from '../../../foundation/logging/logger';
import { pageStorage } from '../../../foundation/storage/pageStorage';
import type { LightRecord } from '../../../foundation/types/consoleSettings';
import { notifyProductionTest } from '../requests/productionProtocol';

const KEY = 'production-left-on-console';
/** Later than this somebody may have set the lights anew. */
const LIGHTS_COUNT_MS = 10 * 60_000;

interface Left {
  tests: readonly ProductionTestItem[];
  /** As they were before the test. */
  lights?: { records: readonly LightRecord[]; atMs: number };
}

function read(): Left {
  try {
    return { tests: [], ...JSON.parse(pageStorage.getItem(KEY) ?? '{}') };
  } catch {
    return { tests: [] };
  }
}

function change(part: Partial<Left>): void {
  const left = { ...read(), ...part };
  if (left.tests.length > 0 || left.lights) pageStorage.setItem(KEY, JSON.stringify(left));
  else pageStorage.removeItem(KEY);
}

/** Before the console is told to begin it. */
export const noteTest = (test: ProductionTestItem): void => change({ tests: [...new Set([...read().tests, test])] });

/** Before the first of them is changed. */
export const noteLights = (records: readonly LightRecord[]): void => change({ lights: { records, atMs: Date.now() } });

/** Ends a test on the console. */
export async function endTest(operationType: ProductionTestItem) {
  const reply = await notifyProductionTest({ action: ProductionTestCommand.stop, operationType });
  if (reply && isSuccess(reply)) change({ tests: read().tests.filter((test) => test !== operationType) });
  return reply;
}

export async function putLightsBack(lights: readonly LightRecord[]) {
  const send = () => putVideoStationPeripheralLight([...lights]);
  // The console belongs to no project.
  const failure = await repeatChange(send, { untilTaken: true, isStillMeant: () => true });
  if (!failure) change({ lights: undefined });
  return failure;
}

/** Ends what a page before this one could not end. What the console refuses now is tried again at the next start. */
export async function putConsoleBack(): Promise<void> {
  const { tests, lights } = read();
  if (tests.length > 0 || lights) logger.warn('[production] a test was left on the console', { tests });
  for (const test of tests.toReversed()) await endTest(test);
  if (!lights) return;
  if (Date.now() - lights.atMs < LIGHTS_COUNT_MS) await putLightsBack(lights.records);
  else change({ lights: undefined });
}

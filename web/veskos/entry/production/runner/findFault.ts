import { openReply } from '../../../api/changes/openReply';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { type AnyReply, isSuccess } from '../../../api/client/serviceReply';
import type { TestRun } from './productionTest';

class Fault extends Error {}

/** Runs a part of a test whose failure does not end the run. Gives the reason of that failure. */
export async function findFault<State>(
  run: TestRun<State>,
  work: (run: TestRun<State>) => unknown,
): Promise<string | undefined> {
  const fail = (reason: string): never => {
    throw new Fault(reason);
  };
  async function need<Data>(answer: AnyReply<Data> | Promise<AnyReply<Data>>): Promise<Data> {
    const reply = openReply(await answer);
    return isSuccess(reply) ? run.need(reply) : fail(describeRefusal(reply));
  }
  try {
    await work({ ...run, fail, need });
    return undefined;
  } catch (error) {
    if (error instanceof Fault) return error.message;
    throw error;
  }
}

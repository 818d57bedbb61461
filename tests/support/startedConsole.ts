import type { TestRun } from './isolatedRun';
import { operate } from './operator';
import { allowAttaching, attach, findConsolePage, startConsole } from './runningConsole';

/** Runs `npm start`, with an operator at its page. */
export async function openStartedConsole(run: TestRun, env: NodeJS.ProcessEnv = {}) {
  allowAttaching(run);
  const running = startConsole(run, { env });
  const page = await findConsolePage(await attach(run));
  await page.setViewport({ width: 1600, height: 900 });
  return {
    ...operate(page),
    /** Closes the window, and gives the exit status. */
    quit: () => page.close().then(() => running.exited),
  };
}

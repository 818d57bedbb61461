import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { expect, test, vi } from 'vitest';
import { claimRun, simulate } from '../support/isolatedRun';
import { operate } from '../support/operator';
import { listProcesses } from '../support/runningConsole';
import { B } from '../support/showBench';
import { openInBrowser, openStartedConsole, startWithoutDisplay } from '../support/startedConsole';

const CUT = 'POST vexhub/screen/cut';

async function openTab(...setting: Parameters<typeof startWithoutDisplay>) {
  const { address } = await startWithoutDisplay(...setting);
  return operate(await openInBrowser(address));
}

test.each([
  ['a window', openStartedConsole],
  ['a tab', openTab],
])(
  'CUT in %s reaches the devices, and its report the page, while all that the shell asks of the system is slow',
  async (_, open) => {
    const run = await claimRun();
    const { service } = await simulate(run);
    const slowSystem = pathToFileURL(resolve('tests/support/slowSystem.mjs')).href;
    const { page, text, enter, goTo, cut, untilSwitchable, agreesWith } = await open(run, {
      NODE_OPTIONS: `--import=${slowSystem}`,
    });
    await text(`[data-sn=${B}] .device-activity`).toBe('Online');
    await enter(B);
    await goTo('/editor');
    await untilSwitchable();

    const arrivals = new Map<string, number>();
    const answer = service.answer.bind(service);
    vi.spyOn(service, 'answer').mockImplementation((request) => {
      arrivals.set(request.name, Date.now());
      return answer(request);
    });
    const shell = listProcesses(run).find(({ command }) => command.includes('app.mjs'));
    const turnSlowness = () => process.kill(shell?.pid ?? Number.NaN, 'SIGWINCH');
    turnSlowness();
    try {
      await page.evaluate(() => {
        addEventListener('click', () => Object.assign(window, { pressedAtMs: Date.now() }), { capture: true });
        for (const name of ['saveFile', 'selectFiles', 'getInstallLang', 'getUDiskPathName'] as const) {
          void window.desktopBridge?.[name]();
        }
      });
      await cut();
      await expect.poll(() => arrivals.has(CUT)).toBe(true);
      await agreesWith(() => service.state);
      const pressedAtMs = await page.evaluate(() => Number(Reflect.get(window, 'pressedAtMs')));
      expect(Number(arrivals.get(CUT)) - pressedAtMs).toBeLessThan(2000);
      expect(Date.now() - pressedAtMs).toBeLessThan(10_000);
    } finally {
      turnSlowness();
      // The shell hears of that once it is free again.
      await page.evaluate(() => window.desktopBridge?.getNetworkInfo());
    }
  },
);

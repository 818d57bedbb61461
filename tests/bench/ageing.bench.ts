import { expect, test } from 'vitest';
import type { Command } from '../../simulator/model/command';
import { isInput } from '../../simulator/model/interfaces/lookups';
import type { Body } from '../../web/veskos/api/contract/index';
import { OnOff, ScreenType } from '../../web/veskos/foundation/enums/screen';
import { measureHeapMb } from '../soak/measureMemory';
import { claimRun, simulate } from '../support/isolatedRun';
import { operate } from '../support/operator';
import { createOtherConsole } from '../support/otherConsole';
import { allowAttaching, attach, findPage, startConsole } from '../support/runningConsole';
import { A } from '../support/showBench';
import { signInAtFactory } from '../support/signInAtFactory';

const [FEW, MANY] = [100, 500];
const SHOWN_MS = 5000;
const LIMIT_MS = 600_000;

/** Makes a preset load at once, so that the next one need not wait for it. */
function withoutEffect(command: Command): Command {
  const body = (command.body as Body<'POST vexhub/preset/apply'>).map(({ sn, data }) => ({
    sn,
    data: { ...data, auxiliary: { ...data.auxiliary, effect: { enable: OnOff.off } } },
  }));
  return { ...command, body };
}

test(
  'a device is aged for many rounds',
  async () => {
    const run = await claimRun();
    const { service } = await simulate(run);
    allowAttaching(run);
    startConsole(run, { command: 'npm start -- APP=production' });
    const page = await findPage(await attach(run), 'entry/production', '.production-login');
    const { click } = operate(page);
    await signInAtFactory(page);
    await click('[name=scanned-sn]');
    await page.keyboard.type(A);
    await page.keyboard.press('Enter');
    await page.waitForSelector(`[data-device=${A}][aria-pressed=true]`);
    await click('[data-command=ageing-tool]');
    await click('[data-command=start-test]:not(:disabled)');
    await page.waitForSelector('[data-test=agingSetUp] [data-tone=good]', { timeout: 120_000 });

    // With one source, one screen, no effect and hardly a wait, the page keeps as much of a round as otherwise.
    const { other } = createOtherConsole(service);
    const { interfaceList = [], screenList = [] } = service.state.devices[A] ?? {};
    for (const { interfaceId } of interfaceList.filter(isInput).slice(1)) {
      service.cause(A, 'signal', { interfaceId, signal: 'none' });
    }
    const [, ...spare] = screenList.filter(({ type }) => type === ScreenType.normal).map(({ guid }) => guid);
    other('POST vexhub/screen/normal-delete', { sn: A, body: { guidList: spare } });
    const answer = service.answer.bind(service);
    service.answer = (command) =>
      answer(command.name === 'POST vexhub/preset/apply' ? withoutEffect(command) : command);
    await page.evaluate((shownMs) => {
      const start = globalThis.setTimeout;
      const startShorter = (act: () => void, ms?: number) => start(act, ms === shownMs ? 0 : ms);
      globalThis.setTimeout = startShorter as typeof setTimeout;
    }, SHOWN_MS);

    const session = await page.createCDPSession();
    const readRound = () => page.$eval('[data-round]', (element) => Number(element.getAttribute('data-round')));
    async function measureAfter(rounds: number): Promise<number> {
      await expect.poll(readRound, { timeout: LIMIT_MS, interval: 100 }).toBeGreaterThan(rounds);
      return measureHeapMb(session);
    }

    await click('[data-test=agingLoop]');
    await click('[data-command=start-test]:not(:disabled)');
    const few = await measureAfter(FEW);
    const many = await measureAfter(MANY);
    console.log(
      `memory after ${MANY} ageing rounds against ${FEW}: ${(many / few).toFixed(2)} x (${many.toFixed(1)} MB against ${few.toFixed(1)} MB)`,
    );
  },
  2 * LIMIT_MS,
);

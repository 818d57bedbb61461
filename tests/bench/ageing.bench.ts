import { expect, test } from 'vitest';
import { isInput } from '../../simulator/model/interfaces/lookups';
import { SwitchEffectType } from '../../web/veskos/foundation/enums/presets';
import { measureHeapMb } from '../soak/measureMemory';
import { claimRun, simulate } from '../support/isolatedRun';
import { operate } from '../support/operator';
import { createOtherConsole } from '../support/otherConsole';
import { allowAttaching, attach, findPage, startConsole } from '../support/runningConsole';
import { A } from '../support/showBench';
import { signInAtFactory } from '../support/signInAtFactory';

const [FEW, MANY] = [100, 500];
const PRESETS_A_ROUND = 3;
const SHOWN_MS = 5000;
const LIMIT_MS = 1_200_000;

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

    // One source, no effect and hardly a wait: what the page keeps of a round is the same.
    for (const { interfaceId } of service.state.devices[A]?.interfaceList.filter(isInput).slice(1) ?? []) {
      service.cause(A, 'signal', { interfaceId, signal: 'none' });
    }
    const { other } = createOtherConsole(service);
    other('PUT screen/global/switch-effect', { sn: A, body: { type: SwitchEffectType.CUT, time: 0 } });
    await page.evaluate((shownMs) => {
      const start = globalThis.setTimeout;
      const startShorter = (act: () => void, ms?: number) => start(act, ms === shownMs ? 20 : ms);
      globalThis.setTimeout = startShorter as typeof setTimeout;
    }, SHOWN_MS);

    let loads = 0;
    const answer = service.answer.bind(service);
    service.answer = async (command) => {
      const given = await answer(command);
      if (command.name === 'POST vexhub/preset/apply') loads++;
      return given;
    };
    const session = await page.createCDPSession();
    async function measureAfter(rounds: number): Promise<number> {
      await expect.poll(() => loads, { timeout: LIMIT_MS, interval: 100 }).toBeGreaterThan(rounds * PRESETS_A_ROUND);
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

import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import type { Simulator } from '../../simulator/startSimulator';
import { startHosted } from '../support/hostedConsole';
import { verbsOn } from '../support/show/verbs';
import { compare } from './measure';
import { readThreadClock } from './threadClock';

const SN = 'SIM30006A';
const REPORTS_PER_SECOND = 200;
const SECONDS = 5;
const ROUNDS = 3;
const REST_MS = 1000;

/** Inputs lose their signals and get them back, one after the other. */
async function flicker({ service }: Simulator): Promise<void> {
  const inputs = service.state.devices[SN]?.interfaceList.slice(0, 12) ?? expect.unreachable();
  const start = performance.now();
  for (let count = 0; count < SECONDS * REPORTS_PER_SECOND; count++) {
    const waitMs = start + (count * 1000) / REPORTS_PER_SECOND - performance.now();
    if (waitMs > 0) await sleep(waitMs);
    const { interfaceId } = inputs[count % inputs.length] ?? expect.unreachable();
    const isOn = Math.floor(count / inputs.length) % 2 === 1;
    service.cause(SN, 'signal', { interfaceId, signal: isOn ? 'good' : 'none' });
  }
}

test('the rear panel under 200 signal reports a second', async () => {
  const { page, simulator } = await (await startHosted()).openConsole();
  const { enter, click } = verbsOn(page);
  await enter(SN);
  const clock = await readThreadClock(page);
  const measure = (tab: string, shown: string) => async () => {
    await click(`[data-tester--id=${tab}]`);
    await (page as Page).waitForSelector(shown);
    await sleep(REST_MS);
    const before = await clock.readBusyMs();
    await flicker(simulator);
    await sleep(REST_MS);
    return (await clock.readBusyMs()) - before;
  };
  await compare(
    `${REPORTS_PER_SECOND} signal reports a second, the rear panel against the overview`,
    ROUNDS,
    measure('device-home-rear-panel', '.rear-panel svg'),
    measure('device-home-overview', '.device-details .cards'),
  );
});

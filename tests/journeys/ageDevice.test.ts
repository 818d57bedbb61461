import { expect, test } from 'vitest';
import { isInput } from '../../simulator/model/interfaces/lookups';
import { SignalState } from '../../web/veskos/foundation/enums/interface';
import { claimRun, simulate } from '../support/isolatedRun';
import { operate } from '../support/operator';
import { allowAttaching, attach, findPage, startConsole } from '../support/runningConsole';
import { signInAtFactory } from '../support/signInAtFactory';

const MACHINE_ROOM = 'SIM30006M';
const LAPTOP = 3;
const OTHER_SOURCE = 1;
const PLUGGED_IN = 32;

test('a technician takes a device through its self check and input test, and ages it for a round in which a source drops', async () => {
  const run = await claimRun();
  const { service, factory } = await simulate(run);
  allowAttaching(run);
  const env = { VESKO_FACTORY_SYSTEM: `http://127.0.0.1:${run.ports.http}/factory` };
  startConsole(run, { command: 'npm start -- APP=production', env });
  const page = await findPage(await attach(run), 'entry/production', '.production-login');
  await page.setViewport({ width: 1600, height: 900 });
  const { click, text } = operate(page);
  await signInAtFactory(page);

  await click('[name=scanned-sn]');
  await page.keyboard.type(MACHINE_ROOM);
  await page.keyboard.press('Enter');
  await page.waitForSelector(`[data-device=${MACHINE_ROOM}][aria-pressed=true]`);

  await click('[data-command=start-test]:not(:disabled)');
  await click('[role=dialog] ::-p-text(Continue Test)');
  await text('.test-view h2').toBe('Input');
  await click('[data-command=start-test]:not(:disabled)');
  await page.waitForSelector('[data-command=pass-test]:not(:disabled)');
  service.cause(MACHINE_ROOM, 'signal', { interfaceId: PLUGGED_IN, signal: 'good' });
  await page.waitForSelector(`[data-connector="${PLUGGED_IN}"] [data-tone=active]`);
  await click('[data-command=pass-test]');
  await text('[data-test=input] .state').toBe('Pass');

  await click('[data-command=ageing-tool]');
  await click('[data-test=agingOnce]');
  await page.waitForSelector('[data-command=start-test]:disabled');
  await click('[data-test=agingSetUp]');
  await click('[data-command=start-test]:not(:disabled)');
  await page.waitForSelector('[data-test=agingSetUp] [data-tone=good]', { timeout: 60_000 });

  await text('.test-view h2').toBe('Single Test');
  // With only two sources left, the round is short.
  for (const { interfaceId, state } of service.state.devices[MACHINE_ROOM]?.interfaceList.filter(isInput) ?? []) {
    const isLeft = interfaceId === LAPTOP || interfaceId === OTHER_SOURCE;
    if (!isLeft && state !== SignalState.noSignal) {
      service.cause(MACHINE_ROOM, 'signal', { interfaceId, signal: 'none' });
    }
  }
  await click('[data-command=start-test]:not(:disabled)');
  await page.waitForSelector('[data-test=agingOnce] [data-tone=active]');
  service.cause(MACHINE_ROOM, 'signal', { interfaceId: LAPTOP, signal: 'none' });
  await text('[data-panel=source-drops]').toContain('IN 2-1');
  // The round goes on without the source, and shows all others.
  await page.waitForSelector('[data-test=agingOnce] [data-tone=error]', { timeout: 120_000 });
  await click('[role=dialog] ::-p-text(Continue Test)');
  await click('[data-command=upload-results]');
  const testResults = [
    { testKey: 'selfCheck', isPassed: true },
    { testKey: 'input', isPassed: true },
    { testKey: 'agingSetUp', isPassed: true },
    { testKey: 'agingOnce', isPassed: false, reason: expect.stringContaining('IN 2-1') },
  ];
  await expect.poll(() => factory.results).toMatchObject([{ sn: MACHINE_ROOM, testResults }]);
}, 240_000);

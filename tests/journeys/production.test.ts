import { expect, test } from 'vitest';
import { readText } from '../support/hostedConsole';
import { claimRun, simulate } from '../support/isolatedRun';
import { allowAttaching, attach, findPage, startConsole } from '../support/runningConsole';
import { handsOn } from '../support/show/hands';
import { signInAtFactory } from '../support/signInAtFactory';

const MACHINE_ROOM = 'SIM30006M';
const REHEARSAL_ROOM = 'SIM28942M';

test('a technician signs in, scans a device and passes its self check and input test, and the factory gets the result', async () => {
  const run = await claimRun();
  const { factory, service } = await simulate(run);
  allowAttaching(run);
  const env = { VESKO_FACTORY_SYSTEM: `http://127.0.0.1:${run.ports.http}/factory` };
  startConsole(run, { command: 'npm start -- APP=production', env });
  const page = await findPage(await attach(run), 'entry/production', '.production-login');
  await page.setViewport({ width: 1600, height: 900 });
  const { click, until } = handsOn(page);
  const text = (selector: string) => expect.poll(() => readText(page, selector));
  async function signIn(): Promise<void> {
    await until('[name=employeeId]');
    await signInAtFactory(page);
    await until(`[data-device=${MACHINE_ROOM}]`);
  }
  async function scan(sn: string): Promise<void> {
    await click('[name=scanned-sn]');
    await page.keyboard.type(sn);
    await page.keyboard.press('Enter');
  }
  const answer = (label: string) => click(`::-p-xpath(//*[@role="dialog"]//button[.="${label}"])`);
  const readProject = () => service.state.devices[REHEARSAL_ROOM]?.baseInfo.projectInfo.identify;
  const result = () => text('[data-test=selfCheck] .state');

  await signIn();
  await scan(MACHINE_ROOM);
  await until(`[data-device=${MACHINE_ROOM}][aria-pressed=true]`);
  await scan('SIM30006A');
  await text('.scanned-sn .flaw').toContain(`SIM30006A≠${MACHINE_ROOM}`);
  await until('[data-command=start-test]:disabled');
  await scan(MACHINE_ROOM);

  service.cause(MACHINE_ROOM, 'selfTest', { faults: [{ slotId: 1, type: 2 }] });
  await click('[data-command=start-test]:enabled');
  await text('[role=dialog]').toContain('Diagnostics result abnormal.');
  await result().toBe('Fail');
  service.cause(MACHINE_ROOM, 'selfTest', { faults: [] });
  await answer('Diagnose Again');
  await text('[role=dialog]').toContain('Test result normal.');
  await answer('Continue Test');
  await result().toBe('Pass');
  await text('.test-view h2').toBe('Input');
  await text('[data-fact=production-statistics-passRate] dd').toBe('50.0 %');

  // The input test comes next. It shows the source that was plugged in last.
  await click('[data-command=start-test]:enabled');
  await until('[data-command=pass-test]:enabled');
  service.cause(MACHINE_ROOM, 'signal', { interfaceId: 32, signal: 'good' });
  await until('[data-connector="32"] [data-tone=active]');
  await click('[data-command=pass-test]');
  await text('[data-test=input] .state').toBe('Pass');

  // Results that the factory refuses are kept, also over a restart of the page.
  factory.refusal = 'line stopped';
  await click('[data-command=upload-results]');
  await text('.production-log').toContain('line stopped');
  factory.refusal = undefined;
  await page.reload();
  await signIn();
  await scan(MACHINE_ROOM);
  await result().toBe('Pass');
  await click('[data-command=upload-results]');
  await expect
    .poll(() => factory.results)
    .toMatchObject([
      {
        sn: MACHINE_ROOM,
        operator: { employeeId: 'A17' },
        testResults: [
          { testKey: 'selfCheck', isPassed: true },
          { testKey: 'input', isPassed: true },
        ],
      },
    ]);

  // After its reset the device belongs to no project, like a new one.
  await click('[data-command=end-tests]');
  await scan(REHEARSAL_ROOM);
  await until(`[data-device=${REHEARSAL_ROOM}][aria-pressed=true]`);
  await click('[data-command=settings]');
  await click('.ant-dropdown ::-p-text(Factory Reset)');
  await answer('OK');
  await until(`[data-device=${REHEARSAL_ROOM}]:disabled`);
  await until(`[data-device=${REHEARSAL_ROOM}]:enabled`);
  expect(readProject()).toBe('');
  await scan(REHEARSAL_ROOM);
  await expect.poll(readProject).not.toBe('');
  await until(`[data-device=${REHEARSAL_ROOM}][aria-pressed=true]`);
}, 150_000);

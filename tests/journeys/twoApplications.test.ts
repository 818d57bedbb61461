import { expect, test } from 'vitest';
import { claimRun, simulate } from '../support/isolatedRun';
import {
  allowAttaching,
  attach,
  findConsolePage,
  findPage,
  listProcesses,
  startConsole,
} from '../support/runningConsole';
import { signInAtFactory } from '../support/signInAtFactory';

test('the devices go on while a second application uses them, with their power on, and then nothing is left', async () => {
  const run = await claimRun();
  allowAttaching(run);
  const first = startConsole(run);
  const page = await findConsolePage(await attach(run));
  const second = startConsole(run, { command: 'npm start -- APP=ect' });
  await expect.poll(() => second.output(), { timeout: 60_000 }).toContain('The console is running');

  const readOnline = async () => {
    const reply = await fetch(`http://127.0.0.1:${run.ports.http}/simulator/state`);
    return (await reply.json()).state.devices.SIM30006A.baseInfo.online;
  };
  const ports = await page.evaluate(async () => {
    const bridge = window.desktopBridge;
    bridge?.handleInitSerialPortWorker();
    const list = (await bridge?.handleGetComList()) as { path: string }[];
    void bridge?.handleSerialPowerStart('SIM-POWER-SIM30006A');
    return list.map(({ path }) => path);
  });
  expect(ports).toContain('SIM-POWER-SIM30006A');
  await expect.poll(readOnline).toBe(0);

  expect(await page.evaluate(() => window.desktopBridge?.handleStartConsoleMonitor())).toBe(true);
  expect(await page.evaluate(() => window.desktopBridge?.handleGetConsoleMonitorInfo())).toMatchObject({
    memory: { usage: expect.any(Number) },
    fans: [{ speedRpm: expect.any(Number) }],
  });

  await page.close();
  await expect.poll(readOnline).toBe(1);
  await expect.poll(() => first.output()).toContain('Another console uses the simulated devices');
  second.signal('SIGINT');
  await second.exited;
  expect(await first.exited).toBe(0);
  await expect.poll(() => listProcesses(run)).toEqual([]);
});

test.for([
  ['dorazi', 'Smart Screen', ['socket']],
  ['ect', 'Calibration', ['socket']],
] as const)('%s shows its own name and follows no device', async ([name, title, threads]) => {
  const run = await claimRun();
  allowAttaching(run);
  startConsole(run, { command: `npm start -- APP=${name}` });
  const page = await findPage(await attach(run), `entry/${name}`, '#root > *');
  await expect.poll(() => page.title()).toBe(title);
  const readThreads = () => Promise.all(page.workers().map((worker) => worker.evaluate('name')));
  await expect.poll(readThreads).toEqual(threads);
});

test('the test tool for boards begins with the boards once somebody has signed in', async () => {
  const run = await claimRun();
  await simulate(run);
  allowAttaching(run);
  const env = { VESKO_FACTORY_SYSTEM: `http://127.0.0.1:${run.ports.http}/factory` };
  startConsole(run, { command: 'npm start -- APP=production-board', env });
  const page = await findPage(await attach(run), 'entry/production', '[name=employeeId]');
  await signInAtFactory(page);
  await page.waitForSelector('.production-header nav a[aria-current=page]');
  expect(await page.evaluate(() => location.hash)).toMatch(/\/boardTest$/);
});

test('the key screen shows the keys over its whole window, and hears of them from the service alone', async () => {
  const run = await claimRun();
  allowAttaching(run);
  startConsole(run, { command: 'npm start -- APP=veckeyboard', env: { VESKO_RUNTIME: 'orlanpro' } });
  const page = await findPage(await attach(run), 'entry/veckeyboard', '.stage:not([inert]) [data-light=lit]');
  expect(await page.title()).toBe('Virtual event controller');
  expect(await Promise.all(page.workers().map((worker) => worker.evaluate('name')))).toEqual(['socket']);
  const readBox = (selector: string) => page.$eval(selector, (element) => element.getBoundingClientRect().toJSON());
  expect((await readBox('.key-panel')).height).toBe(await page.evaluate(() => innerHeight));
  expect(await page.$$eval('.desk-key', (keys) => keys.length)).toBe(203);

  // The keys are carried out by the console, which is an application by itself.
  const { output, signal } = startConsole(run);
  await expect.poll(output, { timeout: 60_000 }).toContain('The console is running');
  await page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        window.desktopBridge?.msg('console-state', (content) => {
          if ((content as { isRunning: boolean }).isRunning) resolve();
        });
      }),
  );
  expect(await page.$('.stage[inert]')).toBeNull();
  signal('SIGINT');
  await page.waitForSelector('.stage[inert]');
  expect(await page.$eval('[role=alert]', ({ textContent }) => textContent)).toContain('main window is closed');
}, 120_000);

import { expect, test, vi } from 'vitest';
import { connectDesk } from '../support/connectDesk';
import { startHosted } from '../support/hostedConsole';
import { operate } from '../support/operator';
import { A, B, MAIN } from '../support/showBench';

async function openWithDesk() {
  const { simulator, page } = await (await startHosted()).openConsole();
  const { desk, service } = simulator;
  await connectDesk(desk);
  return {
    page,
    desk,
    service,
    press: (label: string) => desk.press('functions', label),
    readLights: () => Object.keys(desk.readLitKeys('functions')),
    readFreeze: () => [A, B].map((sn) => service.state.devices[sn]?.screenList[0]?.freeze),
  };
}

test('keys of the desk reach the devices and the page, and light up, also after a reload', async () => {
  const { page, service, press, readLights, readFreeze } = await openWithDesk();
  const answer = vi.spyOn(service, 'answer');
  press('FREEZE');
  await expect.poll(readLights).toEqual(['SWAP', 'FREEZE']);
  expect(readFreeze()).toEqual([1, 1]);
  expect(answer.mock.calls.map(([command]) => command)).toContainEqual(
    expect.objectContaining({
      name: 'POST vexhub/screen/freeze',
      body: { freeze: 1, screenGuidList: [MAIN] },
      headers: expect.objectContaining({ source: await page.evaluate('SOURCE_ID'), timeout: '15000' }),
    }),
  );

  for (const key of ['SWAP', 'TIME +', 'TIME +', 'LOAD TO PGM']) press(key);
  await expect.poll(readLights).toEqual(['LOAD TO PGM', 'FREEZE']);

  await page.reload();
  await expect.poll(readLights).toEqual(['FREEZE']);
  expect(JSON.stringify(service.state.desk.businessSnapshot.additionInfos)).toContain('700');
  press('BLACK');
  await expect.poll(readLights).toEqual(['BLACK']);
});

test.each(['commands', 'socket'])('keys work again after the worker "%s" has died', async (name) => {
  const { page, press, readLights, readFreeze } = await openWithDesk();
  const findWorkers = async () =>
    (await Promise.all(page.workers().map(async (worker) => ({ worker, name: await worker.evaluate('name') })))).filter(
      (one) => one.name === name,
    );
  const [found] = await findWorkers();
  await found?.worker.evaluate('setTimeout(close)');
  await page.waitForFunction(() => document.body.textContent?.includes('have stopped working'));
  // The key is pressed again and again, because nobody hears the desk before the new worker has connected.
  const pressUntilHeard = () => {
    if (readFreeze()[0] === 0) press('FREEZE');
    return readLights();
  };
  await expect.poll(pressUntilHeard, { interval: 3000 }).toEqual(['SWAP', 'FREEZE']);
});

test('freeze goes on and off again while the page stands still', async () => {
  const { page, press, readLights, readFreeze } = await openWithDesk();
  const driver = await page.createCDPSession();
  // The worker hangs in a loop that only the test can end. A paused debugger would stop the other workers too.
  const hasBegun = new Promise((resolve) => page.on('console', (line) => line.text() === 'still' && resolve(true)));
  const stall = driver.send('Runtime.evaluate', { expression: 'console.log("still"); for (;;);' }).catch(() => {});
  await hasBegun;

  try {
    press('FREEZE');
    await expect.poll(readLights).toEqual(['SWAP', 'FREEZE']);
    press('FREEZE');
    await expect.poll(readLights).toEqual(['SWAP']);
    expect(readFreeze()).toEqual([0, 0]);
  } finally {
    await driver.send('Runtime.terminateExecution');
    await stall;
  }
});

test('a key that would delete all presets asks beside the switching keys, which go on working', async () => {
  const { page, desk, service } = await openWithDesk();
  const { click, goTo, enter } = operate(page);
  const readPresets = () => service.state.devices[A]?.presetList.length;
  const before = readPresets();
  const ask = async () => {
    desk.hold('functions', 'DEL');
    desk.press('presets', 'Opening');
    return page.waitForSelector('.delete-question');
  };
  const readTop = (selector: string) => page.$eval(selector, (element) => element.getBoundingClientRect().top);
  await enter(A);
  await goTo('/editor');
  const cutTop = await readTop('[data-key=cut]');
  await ask();
  expect(await readTop('[data-key=cut]')).toBe(cutTop);
  await click('[data-key=freeze]');
  await expect.poll(() => service.state.devices[A]?.screenList[0]?.freeze).toBe(1);
  await click('.delete-question button::-p-text(Cancel)');
  await page.waitForSelector('.delete-question', { hidden: true });
  expect(readPresets()).toBe(before);

  await goTo('/screen');
  await ask();
  await click('.delete-question button::-p-text(Delete)');
  await expect.poll(readPresets).toBe(0);
});

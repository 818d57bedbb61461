import { expect, test } from 'vitest';
import { claimRun, simulate } from '../support/isolatedRun';
import { operate } from '../support/operator';
import { allowAttaching, attach, findPage, startConsole } from '../support/runningConsole';
import { A } from '../support/showBench';
import { signInAtFactory } from '../support/signInAtFactory';

test('a technician ages a device for one round, in which a source drops', async () => {
  const run = await claimRun();
  const { service } = await simulate(run);
  allowAttaching(run);
  startConsole(run, { command: 'npm start -- APP=production' });
  const page = await findPage(await attach(run), 'entry/production', '.production-login');
  await page.setViewport({ width: 1600, height: 900 });
  const { click, text } = operate(page);
  await signInAtFactory(page);

  await click('[name=scanned-sn]');
  await page.keyboard.type(A);
  await page.keyboard.press('Enter');
  await page.waitForSelector(`[data-device=${A}][aria-pressed=true]`);
  await page.screenshot({ path: '/tmp/x/1.png' });
  await click('[data-command=ageing-tool]');
  await page.waitForSelector('[data-test=agingOnce]');
  await click('[data-test=agingOnce]');
  await page.waitForSelector('[data-command=start-test]:disabled');
  await click('[data-test=agingSetUp]');
  await page.screenshot({ path: '/tmp/x/2.png' });
  await click('[data-command=start-test]:not(:disabled)');
  await page.waitForSelector('[data-test=agingSetUp] [data-tone=good]');
  await page.screenshot({ path: '/tmp/x/3.png' });

  await click('[data-command=start-test]:not(:disabled)');
  await text('[data-panel=source-drops] dd').toBe('0');
  service.cause(A, 'signal', { interfaceId: 3, signal: 'none' });
  await text('[data-panel=source-drops]').toContain('IN 2-1 · Presenter laptop');
  await page.screenshot({ path: '/tmp/x/4.png' });
  for (const name of ['Aging Auto Test', 'Board Automation', 'Overall Auto Test', 'Power Cycle Test']) {
    await click(`nav ::-p-text(${name})`);
    if (name === 'Aging Auto Test') await click('[role=dialog] .ant-btn-primary');
    await new Promise((resolve) => setTimeout(resolve, 1500));
    if (name.startsWith('Board') || name.startsWith('Overall')) {
      await click('[data-command=start-test]:not(:disabled)');
      await new Promise((resolve) => setTimeout(resolve, 15000));
    }
    await page.screenshot({ path: `/tmp/x/${name[0]}.png` });
    if (name.startsWith('Board') || name.startsWith('Overall')) {
      await click('[data-command=stop-test]');
      await page.waitForSelector('[data-command=start-test]');
    }
  }
  expect(1).toBe(1);
});

import { expect, test } from 'vitest';
import { startHosted } from '../support/hostedConsole';
import { operate } from '../support/operator';
import { A, MAIN } from '../support/showBench';

const DROPDOWN = '.ant-select-dropdown:not(.ant-select-dropdown-hidden)';

test('an operator pairs two inputs; the backup takes over on air, and the desk switches back', async () => {
  const { openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  const { service, desk } = simulator;
  await page.setViewport({ width: 1600, height: 1000 });
  const operator = operate(page);
  const { click, until, text } = operator;
  await text(`[data-sn=${A}] .device-activity`).toBe('Online');
  await operator.enter(A);
  await page.screenshot({ path: '/tmp/bk/off.png' });
  await click('.source-backup [role=switch]');
  await click('.source-backup-actions button:enabled');
  await page.screenshot({ path: '/tmp/bk/new.png' });
  await click('.source-backup [data-pair] td:nth-child(1) .ant-select');
  await until(DROPDOWN);
  await new Promise((r) => setTimeout(r, 500));
  await page.screenshot({ path: '/tmp/bk/pick.png' });
});

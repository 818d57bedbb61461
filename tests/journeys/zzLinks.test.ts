import { expect, test } from 'vitest';
import { readText, startHosted } from '../support/hostedConsole';
import { verbsOn } from '../support/show/verbs';

const [A, B] = ['SIM30006A', 'SIM30006B'];

test('look', { timeout: 240_000 }, async () => {
  const { openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  const { service } = simulator;
  await page.setViewport({ width: 1600, height: 900 });
  const hands = verbsOn(page);
  page.on('pageerror', (error) => console.log('PAGEERROR', String(error)));
  const text = (selector: string) => expect.poll(() => readText(page, selector), { timeout: 20_000 });
  let n = 0;
  const shot = async (name: string) => {
    await new Promise((r) => setTimeout(r, 700));
    await page.screenshot({ path: `/tmp/links/${String(++n).padStart(2, '0')}-${name}.png` });
  };
  await text(`[data-sn=${A}] .device-activity`).toBe('Online');
  await text(`[data-sn=${B}] .device-activity`).toBe('Online');
  await hands.chooseFromMenu('#settings', 'Uniform Control');
  await hands.until('.uniform-item');
  await shot('uniform');
  await hands.click('.uniform-item [role=switch]');
  await shot('uniform-on');
  service.cause(B, 'cascade', { previousSn: A });
  await shot('uniform-cascade');
  await hands.click('.uniform-item .ant-select');
  await shot('uniform-select');
});

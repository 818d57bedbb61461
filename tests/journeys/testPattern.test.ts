import { expect, test } from 'vitest';
import { openPage } from '../support/operator';
import { listedScreen, output } from '../support/show/screenVerbs';
import { A, B, MAIN } from '../support/showBench';

const SHOWN = '[data-field=enable] [role=switch][aria-label="Show test pattern"]';

test('a whole-screen pattern is dimmed by a knob and locks the outputs, which can be cropped after it', async () => {
  const operator = await openPage('/screen', { widthPx: 1600, heightPx: 1400 });
  const { page, service, simulator, click, until, text, drag, pointAt } = operator;
  const { desk } = simulator;
  const shareOf = (sn: string) => service.state.devices[sn]?.screenList.find(({ guid }) => guid === MAIN);
  const patterns = () => [A, B].map((sn) => shareOf(sn)?.testPattern);
  const cropOf = (sn: string) => shareOf(sn)?.mosaic.outputs[0]?.crop.width;
  desk.connect();

  await click(listedScreen(MAIN));
  await click('[aria-label="Whole screen: grid with name"]');
  await click(SHOWN);
  await expect.poll(patterns).toMatchObject([A, B].map(() => ({ enable: 1, type: 101, bright: 4 })));

  await until(`${SHOWN}:not([disabled])`);
  await expect.poll(() => desk.read().knobs[2]?.boundTo).toBe('bright');
  for (let turn = 0; turn < 2; turn++) desk.turnKnob(3, -1);
  await expect.poll(() => page.$eval('[data-field=bright] input', ({ value }) => value)).toBe('50');
  await click('.test-pattern-apply button');
  await expect.poll(() => patterns().map((pattern) => pattern?.bright)).toEqual([2, 2]);

  await click(output(A, 101));
  await drag(await pointAt(output(A, 101)), await pointAt(output(B, 101)));
  await text('.toast').toContain('test pattern is enabled');
  await page.keyboard.press('Delete');
  expect(await page.$$('.output-box')).toHaveLength(2);

  await click(SHOWN);
  await expect.poll(() => patterns().map((pattern) => pattern?.enable)).toEqual([0, 0]);
  await click(output(A, 101));
  await until('[data-field=width] input:not([disabled])');
  await page.locator('[data-field=width] input').click({ count: 3 });
  await page.keyboard.type('1600');
  await page.keyboard.press('Enter');
  await text(output(A, 101)).toContain('1600 × 1080');
  await expect.poll(() => [A, B].map(cropOf)).toEqual([1600, 1920]);
});

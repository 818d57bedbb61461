import { expect, test, vi } from 'vitest';
import { OPENING, PREPARED, readLookOnAir } from '../support/looks';
import { openPage } from '../support/operator';
import { SWITCH_STATUS, switchKey, T_BAR } from '../support/show/switchingVerbs';
import { B } from '../support/showBench';

test('an operator takes, cuts, works the T-bar and blacks out, and no stray key does', async () => {
  const { page, click, text, goTo, take, moveTBar, toggleFreeze, toggleBlack, service, simulator } =
    await openPage('/editor');
  const readOnAir = () => readLookOnAir(service);
  const requests = vi.spyOn(service, 'answer');
  const readMain = () => service.state.devices[B]?.screenList[0];
  const attribute = (selector: string, name: string) =>
    expect.poll(() => page.$eval(selector, (element, wanted) => element.getAttribute(wanted), name));
  async function untilOnAir(look: string[]): Promise<void> {
    await expect.poll(readOnAir).toEqual(look);
    await text(SWITCH_STATUS).toBe('Target: Main');
  }

  await untilOnAir(OPENING);
  await page.locator(switchKey('Transition duration')).fill('2.5');
  await take();
  await attribute(switchKey('CUT'), 'title').toContain('Please wait');
  await attribute(switchKey('Transition duration'), 'aria-valuenow').toBe('2.5');
  await untilOnAir(PREPARED);

  // Neither the space bar nor the repeats of a held Enter count, only its first stroke.
  await page.focus(switchKey('CUT'));
  await page.keyboard.press('Space');
  await page.keyboard.down('Enter');
  await untilOnAir(OPENING);
  await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');

  await moveTBar(40);
  await expect.poll(() => readMain()?.tbar.percent).toBeGreaterThan(20);
  expect(requests.mock.calls.filter(([{ name }]) => name === 'POST vexhub/screen/cut')).toHaveLength(1);
  expect(readOnAir()).toEqual(OPENING);
  await attribute(switchKey('TAKE'), 'aria-disabled').toBe('true');
  await goTo('/device');
  await goTo('/editor');
  await text(SWITCH_STATUS).toContain('T-Bar in progress…');
  await moveTBar(100);
  await untilOnAir(PREPARED);

  await page.focus(T_BAR);
  for (let stroke = 0; stroke < 4; stroke++) await page.keyboard.press('PageDown');
  await untilOnAir(OPENING);
  simulator.desk.press('functions', 'TAKE');
  await untilOnAir(PREPARED);

  await toggleFreeze();
  await attribute(switchKey('FREEZE'), 'aria-pressed').toBe('true');
  await toggleBlack();
  await attribute(switchKey('FREEZE'), 'aria-pressed').toBe('false');
  expect(readMain()).toMatchObject({ freeze: 0, ftb: { enable: 1 } });

  // With swap, a second cut by a double click would bring the old look back.
  requests.mockClear();
  await click(`${switchKey('CUT')}[aria-disabled=false]`, { count: 2 });
  await toggleBlack();
  await attribute(switchKey('BLACK'), 'aria-pressed').toBe('false');
  expect(requests.mock.calls.filter(([{ name }]) => name === 'POST vexhub/screen/cut')).toHaveLength(1);
});

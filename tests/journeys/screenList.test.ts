import { expect, test } from 'vitest';
import { SubcardOnlineState } from '../../web/veskos/foundation/enums/cards';
import { DeviceBusinessState } from '../../web/veskos/foundation/enums/device';
import { openPage } from '../support/operator';
import { DIALOG_OK, listedScreen } from '../support/show/screenVerbs';
import { A, B, LEFT_WING, MAIN } from '../support/showBench';

test('an operator makes, names, orders, groups and deletes screens', async () => {
  const { page, service, click, text, untilGone, tick, openAddDialog, drag, pointAt, goTo } = await openPage('/screen');
  const { keyboard } = page;
  const listed = () => page.$$eval('.listed-screen .name', (names) => names.map(({ textContent }) => textContent));
  const namesOn = (sn: string) => service.state.devices[sn]?.screenList.map(({ name }) => name);
  async function retype(name: string, lastKey: 'Enter' | 'Escape'): Promise<void> {
    await page.locator('#screen-attr-name').click({ count: 3 });
    await keyboard.type(name);
    await keyboard.press(lastKey);
  }

  // After a refusal the dialog still has what was filled in.
  await openAddDialog('Create screen');
  await keyboard.type('Foyer');
  for (const sn of [A, B]) await tick(sn);
  service.faults.add({ kind: 'refusal', code: 4711, endpoint: 'POST vexhub/screen/normal-create', times: 1 });
  await click(DIALOG_OK);
  await text('.action-dialog .ant-alert').toContain('4711');
  await click(DIALOG_OK);
  await untilGone('.action-dialog');
  await text('.listed-screen[data-selected=true]').toBe('FoyerNo outputs · 2 devices');

  await retype('Given up', 'Escape');
  await retype('main', 'Enter');
  await text('.toast').toContain('already exists');
  await retype('Lobby', 'Enter');
  await expect.poll(() => namesOn(B)).toEqual(['Main', 'Right wing', 'Lobby']);

  // One screen goes to the top by mouse, and another one down by keyboard.
  await drag(await pointAt(listedScreen(LEFT_WING), 0.35), await pointAt(listedScreen(MAIN), 0.35, 0.1));
  await expect.poll(async () => (await listed()).slice(0, 3)).toEqual(['Left wing', 'Main', 'Right wing']);
  await click(`${listedScreen(LEFT_WING)} .choose`);
  await keyboard.press('ArrowDown');
  await page.waitForSelector(`${listedScreen(MAIN)} .choose:focus`);
  await keyboard.down('Alt');
  for (const key of ['ArrowDown', 'ArrowDown', 'ArrowUp'] as const) await keyboard.press(key);
  await keyboard.up('Alt');
  await expect.poll(async () => (await listed()).slice(0, 3)).toEqual(['Left wing', 'Right wing', 'Main']);
  await goTo('/editor');
  await text('.screen-chooser').toMatch(/Left wing.*Right wing.*Main/);
  await goTo('/screen');

  await openAddDialog('Create super screen');
  for (const guid of [LEFT_WING, MAIN]) await tick(guid);
  await click(DIALOG_OK);
  await untilGone('.action-dialog');
  await text('.screen-attr .members').toBe('Left wing1920 × 1080Main3840 × 1080');

  // The question follows the devices while it is open.
  await click(`${listedScreen(MAIN)} .choose`);
  await keyboard.press('F2');
  await page.waitForSelector('#screen-dialog-name:focus');
  await keyboard.press('Escape');
  await page.waitForSelector(`${listedScreen(MAIN)} .choose:focus`);
  await keyboard.press('Delete');
  await text('.action-dialog .ant-alert').toContain('Main is on air');
  for (const sn of [A, B]) service.cause(sn, 'condition', { status: DeviceBusinessState.underUpgrade });
  await page.waitForSelector(`${listedScreen(MAIN)} [data-flag=busy]`);
  await page.waitForSelector(`${DIALOG_OK}:disabled`);
  for (const sn of [A, B]) service.cause(sn, 'condition', { status: DeviceBusinessState.businessFree });
  await click(DIALOG_OK);
  await untilGone(listedScreen(MAIN));
  expect(namesOn(B)).toEqual(['Right wing', 'Lobby']);

  const output = service.state.devices[A]?.interfaceList.find(({ interfaceId }) => interfaceId === 102);
  service.cause(A, 'card', { slotId: output?.interfaceIdObj.slotId ?? 0, online: SubcardOnlineState.pullOut });
  await page.waitForSelector(`${listedScreen(LEFT_WING)} [data-flag=pulled-out]`);
});

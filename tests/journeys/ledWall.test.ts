import { test } from 'vitest';
import { openPage } from '../support/operator';

test('a technician lays out an LED wall', async () => {
  const { page, goTo } = await openPage('/screen');
  await page.locator('[data-screen="SIM25116A-1"] .choose').click();
  await goTo('/screen-led');
  await new Promise((r) => setTimeout(r, 3000));
  await page.screenshot({ path: '/tmp/wall/a.png' });
});

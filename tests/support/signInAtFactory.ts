import type { Page } from 'puppeteer-core';
import { handsOn } from './show/hands';

/** Signs a technician in to the factory's test tool. */
export async function signInAtFactory(page: Page): Promise<void> {
  const { click } = handsOn(page);
  const choose = async (field: string, choice: string) => {
    await click(`.field:has([id$="-${field}"]) .ant-select`);
    await click(`.ant-select-dropdown:not(.ant-select-dropdown-hidden) ::-p-text(${choice})`);
  };
  await page.type('[name=employeeId]', 'A17');
  await page.type('[name=station]', '4');
  await choose('location', 'South');
  await choose('line', 'Production line 1');
  await choose('process', 'Aging');
  await click('button[type=submit]');
}

import type { Page } from 'puppeteer-core';
import { EN_MESSAGES } from '../../web/veskos/foundation/messages/dictionaries';
import { handsOn } from './show/hands';

/** Signs a technician in to the factory's test tool, whose page is in the language of these texts. */
export async function signInAtFactory(page: Page, texts: Readonly<Record<string, string>> = EN_MESSAGES) {
  const { click } = handsOn(page);
  const choose = async (field: string, id: string) => {
    await click(`.field:has([id$="-${field}"]) .ant-select`);
    const choice = texts[id] || texts[`${id}.own`];
    await click(`.ant-select-dropdown:not(.ant-select-dropdown-hidden) ::-p-text(${choice})`);
  };
  await page.type('[name=employeeId]', 'A17');
  await page.type('[name=station]', '4');
  await choose('location', 'production-login-factory-south');
  await choose('line', 'production-login-line-one');
  await choose('process', 'production-login-process-aging');
  await click('button[type=submit]');
}

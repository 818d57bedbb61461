import type { Browser } from 'puppeteer-core';
import { findPage } from './runningConsole';

/** Chooses a file in the open dialog of the desktop, once that has listed its folder. Before, it may not hear a key. */
export async function answerFileDialog(browser: Browser, path: string): Promise<void> {
  const dialog = await findPage(browser, 'listbox', '#entries[data-empty]:not([data-empty="…"])');
  await dialog.locator('#name').fill(path);
  await dialog.focus('#name');
  // The dialog may be gone before the key is released.
  await dialog.keyboard.press('Enter').catch(() => {});
}

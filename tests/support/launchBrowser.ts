import puppeteer, { type Browser, type LaunchOptions } from 'puppeteer-core';
import { requireBrowser } from '../../platform/chromium/findBrowser';

export function launchBrowser({ args = [], ...options }: LaunchOptions = {}): Promise<Browser> {
  const executablePath = requireBrowser();
  // The browser refuses to run as root with its sandbox.
  const sandbox = process.getuid?.() === 0 ? ['--no-sandbox'] : [];
  return puppeteer.launch({ executablePath, pipe: true, args: [...sandbox, ...args], ...options });
}

import { test } from 'vitest';
import { startHosted } from '../support/hostedConsole';
import { operate } from '../support/operator';

const SPOT = /^-?\d+\.\d{6}, -?\d+\.\d{6}$/;

/** Puts this map into the configuration that the page gets from the shell, or has already. It runs in the page. */
function configureMap(map: Record<string, string>): void {
  const { desktopBridge } = window;
  if (desktopBridge) return void Object.assign(desktopBridge.config, { map });
  const { defineProperty } = Object;
  Object.defineProperty = (target, key, attributes) => {
    if (key === 'desktopBridge') Object.assign(attributes.value.config, { map });
    return defineProperty(target, key, attributes);
  };
}

test.for(['bing', 'baidu'])('a map of %s shows where the operator clicks, and what a search finds', async (service) => {
  const { run, openConsole } = await startHosted();
  const { page } = await openConsole();
  await page.evaluateOnNewDocument(configureMap, { [service]: `http://127.0.0.1:${run.ports.http}/map/${service}.js` });
  await page.reload();
  const { enter, click, text, until } = operate(page);
  await text('[data-sn=SIM30006A] .device-activity').toBe('Online');
  await enter('SIM30006A');

  await click('[data-command=map]');
  await until('.device-map input:not([disabled])');
  await click('.device-map iframe');
  await text('.device-map [role=status]').toMatch(SPOT);
  const search = async (place: string) => {
    await page.locator('.device-map input').fill(place);
    await page.keyboard.press('Enter');
  };
  await search('nowhere');
  await text('.device-map [role=status]').not.toMatch(SPOT);
  await search('Vienna');
  await text('.device-map [role=status]').toBe('48.200000, 16.370000');
});

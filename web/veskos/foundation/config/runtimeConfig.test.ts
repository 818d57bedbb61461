import { afterEach, expect, test, vi } from 'vitest';

function loadPage(globals: object = {}) {
  vi.resetModules();
  for (const [name, value] of Object.entries(globals)) vi.stubGlobal(name, value);
  return import('./runtimeConfig');
}

afterEach(() => vi.unstubAllGlobals());

test("the shell's record replaces defaults whole, and the page then talks to its own server", async () => {
  const config = { isDesktopShell: true, httpURL: 'https://127.0.0.1:19998', supportLang: ['ko', 'xx', 'us'] };
  const page = await loadPage({ desktopBridge: { config }, location: new URL('http://127.0.0.1:8080/web/veskos/') });
  expect(Reflect.get(globalThis, 'cfg')).toMatchObject({ ...config, runtime: 'pc' });
  expect(page.ConfigManage.getCfg()).toBeUndefined();
  expect(page.getHttpBaseUrl()).toBe(config.httpURL);

  page.ConfigManage.getInstance().setConfig(page.withPageServerAddresses(page.cfg));
  expect(page.getHttpBaseUrl()).toBe('');
  expect(page.ConfigManage.getCfg()).toMatchObject({
    wsURL: 'ws://127.0.0.1:8080/vesko/v1/vexhub/ws',
    wsPTZURL: 'ws://127.0.0.1:8080/vesko/v1/vexhub/ptz/video',
    supportLang: ['ko-KR', 'en-US'],
  });
  expect(page.withPageServerAddresses({ ...page.cfg, servicePrefix: '/tab/1' })).toMatchObject({
    httpURL: '/tab/1',
    wsURL: 'ws://127.0.0.1:8080/tab/1/vesko/v1/vexhub/ws',
  });
});

test.each([
  ['/files/a.png', 'files/a.png'],
  ['static\\smartscreen\\Doors #2, 100%.png', 'static/smartscreen/Doors%20%232%2C%20100%25.png'],
  ['../vesko/v1/cabinet/coefficient?param={}&as=a.png', 'vesko/v1/cabinet/coefficient%3Fparam%3D%7B%7D%26as%3Da.png'],
  ['%2e%2e/a.png', '%252e%252e/a.png'],
])('a stored picture %s is asked for by its path alone', async (path, asked) => {
  await loadPage({ desktopBridge: { config: { isDesktopShell: true } } });
  const { getServicePictureUrl } = await import('./serviceAddress');
  expect(getServicePictureUrl(path)).toBe(`/service-pictures/${asked}`);
});

test.each([
  ['skelda', ['isSmallConsole']],
  ['orlanpro', ['isBigConsole']],
  ['web', ['IsNormalScreen']],
  ['PC', []],
])('the runtime %s is %o until a record without one is set', async (runtime, flags) => {
  const manager = (await loadPage()).ConfigManage.getInstance();
  const raisedFlags = () => Object.entries(manager.getExpandCfg()).flatMap(([flag, isSet]) => (isSet ? flag : []));
  manager.setConfig({ runtime, supportLang: ['zh-TW'] });
  expect([raisedFlags(), manager.getConfig().supportLang]).toEqual([flags, ['zh-TW']]);
  manager.setConfig({ version: 'V9' });
  expect([raisedFlags(), manager.getConfig()]).toEqual([[], { runtime, version: 'V9', supportLang: [] }]);
});

test.each([
  ['http://192.168.0.10/index.html', false, 'http://192.168.0.10:19999'],
  ['http://console.example/', false, ''],
  ['http://localhost:5173/', false, ''],
  ['http://localhost:5173/', true, 'http://127.0.0.1:5173'],
])('a web build at %s (development: %s) finds the service at "%s"', async (address, isDevelopment, baseUrl) => {
  vi.stubEnv('DEV', isDevelopment);
  expect((await loadPage({ location: new URL(address) })).getHttpBaseUrl('web')).toBe(baseUrl);
});

test('each page load publishes a source id of its own', async () => {
  const [first, second] = [await loadPage(), await loadPage()];
  expect(second.SOURCE_ID).not.toBe(first.SOURCE_ID);
  expect(Reflect.get(globalThis, 'SOURCE_ID')).toBe(second.SOURCE_ID);
});

test('the default login does not reach the log', async () => {
  const cfg = { ...(await loadPage()).cfg, defaultLogin: { username: 'admin', password: btoa('123456') } };
  const info = vi.spyOn(console, 'info').mockImplementation(() => {});
  globalThis.AppLogger?.info(cfg, cfg, JSON.stringify(cfg));
  expect(JSON.stringify(info.mock.calls)).toContain(cfg.defaultLogin.username);
  expect(JSON.stringify(info.mock.calls)).not.toContain(cfg.defaultLogin.password);
});

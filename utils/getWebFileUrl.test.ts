/*
 * Checks the addresses of pages for an installed build and for sources, and the path functions
 * behind them. The installation is state of the path module, so each test sets it first.
 */
import { expect, test } from 'vitest';
import * as path from '../core/packagedPath';
import { servePages } from '../tests/support/servePages';
import { GetWebFileUrl } from './getWebFileUrl';

const INSTALLED = { isPackaged: true, resourcesPath: '/opt/resources', appRoot: '/opt/resources/app' };
const fileUrl = ['web', 'veskos', 'index.html'];

// A route with a leading slash replaces only a final "/index.html", so "中.html" stays in front of
// "/x". A slash inside a segment becomes %2F.
test.for([
  [{ fileUrl, routerData: '#/a' }, '/web/veskos/index.html#/a'],
  [{ fileUrl, routerData: '/switcher' }, '/web/veskos/switcher'],
  [{ fileUrl: ['a b/中.html'], routerData: '/x' }, '/a%20b%2F%E4%B8%AD.html/x'],
  [{}, '/'],
] as const)('%j is served at %s', async ([request, expected]) => {
  path.setInstallation(INSTALLED);
  const { origin } = await servePages();
  expect(GetWebFileUrl(request as object).url).toBe(origin + expected);
});

test('without the page server an installed build has only complete addresses; sources have file addresses', () => {
  path.setInstallation(INSTALLED);
  expect(() => GetWebFileUrl({ fileUrl })).toThrow('本地静态资源服务尚未启动');
  // A complete address returns before the origin is needed, so nothing throws.
  expect(GetWebFileUrl({ url: 'http://a/' })).toEqual({ url: 'http://a/', indexPath: '/opt/resources/app' });
  // This holds only while NODE_ENV is not "production".
  path.setInstallation({ ...INSTALLED, isPackaged: false });
  expect(GetWebFileUrl({ fileUrl }).url).toBe('file:///opt/resources/app/web/veskos/index.html');
});

test('an installed build anchors relative paths and its programs to the resources folder', () => {
  path.setInstallation(INSTALLED);
  const paths = [
    path.join('a', undefined, 'b'),
    path.join(null),
    path.normalize('/x/../y'),
    path.getExecutablePath('tool'),
  ];
  // Missing parts are dropped, and with none left the result is empty.
  expect(paths).toEqual(['/opt/resources/a/b', '', '/y', '/opt/resources/tool']);
});

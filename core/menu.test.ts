import { expect, test, vi } from 'vitest';
import { createMenuTemplate, getSystemLanguage } from './menu';

test.for([
  ['zh-HK', 'zh-TW'],
  ['zh-Hant-TW', 'zh-TW'],
  ['zh-SG', 'zh-CN'],
  ['fr-FR', 'en'],
] as const)('a system in %s has the menu in %s', ([locale, language]) => {
  expect(getSystemLanguage(locale)).toBe(language);
});

test('each menu names its items, and only the help opens an address', () => {
  const openExternal = vi.fn(async () => {});
  const menu = createMenuTemplate({ getLocale: () => 'zh-CN', openExternal }, 'vesko-ec');
  // The counts include separators, and the speech submenu counts as one item.
  expect(menu.map(({ label, submenu }) => `${label} ${submenu?.length}`)).toEqual([
    'vesko-ec 9',
    '编辑 12',
    '视图 9',
    '窗口 4',
    '帮助 2',
  ]);
  // Standard items carry a role and no click handler.
  for (const { click } of menu.flatMap(({ submenu = [] }) => submenu)) click?.();
  expect(openExternal).toHaveBeenCalledTimes(2);
});

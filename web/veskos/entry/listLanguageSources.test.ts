/*
 * Runs the real source list through the language choice with a stubbed shell that says Chinese and
 * a browser that says Korean, so the result shows which of them was heard.
 */
import { expect, test, vi } from 'vitest';
import { chooseLanguage } from '../foundation/messages/chooseLanguage';
import { LocaleId } from '../foundation/messages/localeId';
import { listLanguageSources } from './listLanguageSources';

test.for([
  [true, LocaleId.koKR],
  [false, LocaleId.zhCN],
])('the language of the computer with the shell counts unless the page is in a tab: %s', async ([isTab, expected]) => {
  const fromShell = async () => 'zh-CN';
  // The installation answers without `data`, so outside a tab the first language comes from
  // `queryLang`.
  const bridge = { config: { isTab }, isMacOS: () => false, getInstallLang: async () => ({}), queryLang: fromShell };
  vi.stubGlobal('window', { desktopBridge: { ...bridge, getSystemLang: fromShell } });
  vi.stubGlobal('navigator', { platform: 'Win32', language: 'ko-KR' });
  expect(await chooseLanguage(listLanguageSources(), Object.values(LocaleId))).toBe(expected);
});

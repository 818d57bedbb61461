// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { KitConfigProviderProps } from './index';

beforeEach(() => {
  localStorage.clear();
  // These classes stand for the page's own. The tests expect them to survive each change of theme
  // and language.
  document.body.className = 'own-theme-blue theme-editor';
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

/** Loads the kit as a page finds it after a reload. */
async function loadKit(stored: Record<string, string> = {}) {
  for (const [key, value] of Object.entries(stored)) localStorage.setItem(key, value);
  // Storage is filled first and the modules are forgotten next, so the imports below build their
  // shared state afresh from what is stored.
  vi.resetModules();
  const kit = {
    ...(await import('./index')),
    ...(await import('../useKitMessage')),
    ...(await import('../sharedDictionaries')),
    ...(await import('../../theme/tokens')),
    ...(await import('../../theme/sizes')),
  };
  // Shows the theme, the language and one message as a single text. The number 3 is there for
  // messages with a placeholder, such as `month.number`.
  function Probe({ id }: { id: string }) {
    const { theme, locale } = kit.useConfig();
    return `${theme} ${locale} ${kit.useKitMessage()(id, { number: 3 })}`;
  }
  const page = (props: KitConfigProviderProps = {}, id = 'button.copy') => (
    <kit.SharedConfigProvider {...props}>
      <Probe id={id} />
    </kit.SharedConfigProvider>
  );
  return { ...kit, page };
}

// The unknown themes `11` and `gray` fall back to 0. The short `en` becomes `en-US`, while `de-DE`
// is kept as the language although the text comes out in Chinese.
test.each([
  [{ theme: '2', locale: 'zh-TW' }, '2 zh-TW 複製', 'theme-black zh-tw'],
  [{ theme: '10', locale: 'en' }, '10 en-US Copy', 'theme-ublack en-us'],
  [{ theme: '11', locale: 'ko-KR' }, '0 ko-KR 복사', 'theme-default ko-kr'],
  [{ theme: 'gray', locale: 'de-DE' }, '0 de-DE 复制', 'theme-default de-de'],
])('a page starts with what is stored: %o', async (stored, shown, classes) => {
  const { page } = await loadKit(stored);
  expect(render(page()).container.textContent).toBe(shown);
  // Both sides are sorted, because the order of the classes does not matter.
  expect(document.body.className.split(' ').sort()).toEqual(`own-theme-blue theme-editor ${classes}`.split(' ').sort());
});

test('given values are stored and applied when they change, and a switch from code holds until then', async () => {
  const kit = await loadKit({ theme: '2' });
  const { container, rerender } = render(kit.page({ theme: 5, locale: 'de-DE' }));
  expect([localStorage.getItem('theme'), localStorage.getItem('locale')]).toEqual(['5', 'de-DE']);

  // The switch from code gives theme 9. The next render still passes 5, which is no change, so 9
  // stays while the new language is applied.
  act(() => kit.setGlobalTheme(kit.ThemeId.gray));
  rerender(kit.page({ theme: 5, locale: 'zh-Hant' }));
  expect(container.textContent).toBe('9 zh-Hant 複製');
  expect(kit.getThemeToken('a06')).toBe('#1A91FA');
  expect(document.body.className).toBe('own-theme-blue theme-editor zh-hant theme-gray');

  // Now the given theme itself changes from 5 to 1, which overrides the switch from code.
  rerender(kit.page({ theme: 1, locale: 'zh-Hant' }));
  expect(container.textContent).toBe('1 zh-Hant 複製');
  const styles = [...document.querySelectorAll('style[data-key="theme"]')];
  // A list with a single true proves two things: there is just one theme style element, and it
  // holds the new colours.
  expect(styles.map(({ textContent }) => textContent?.includes('--bg01: #132353;'))).toEqual([true]);
});

test('a full storage does not keep the theme from switching', async () => {
  const kit = await loadKit();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Reading still works here, and only writing throws.
  vi.stubGlobal('localStorage', {
    getItem: () => '0',
    setItem() {
      throw new Error('full');
    },
  });
  kit.setGlobalTheme(kit.ThemeId.gray);
  expect(kit.getThemeToken('bg01')).toBe('#181D27');
  expect(document.body.className).toContain('theme-gray');
});

// The language is matched as a whole word: `kok-IN` begins with the letters of `ko` but does not
// count as Korean.
test.each([
  ['en-GB', 'en-US'],
  ['zh', 'zh-CN'],
  ['zh-HK', 'zh-Hant'],
  ['ko', 'ko-KR'],
  ['kok-IN', 'en-US'],
])('with nothing stored, a system in %s gives %s', async (language, locale) => {
  const { KitLocaleStore } = await loadKit();
  // The system language is replaced after the kit has loaded, so it has to be looked up when `get`
  // is called.
  vi.stubGlobal('navigator', { language });
  expect(KitLocaleStore.get()).toBe(locale);
});

// The kit's text for `button.copy` wins over the page's "Duplicate". Every plain object inherits a
// `constructor`, which must not be taken for a message.
test.each([
  ['button.copy', '복사'],
  ['page.own', 'Own'],
  ['month.number', '3번째'],
  ['control.close', '닫기'],
  ['constructor', 'constructor'],
])('the text of %s is looked up in the kit, then in the page, else it is shown as it stands', async (id, text) => {
  const kit = await loadKit({ locale: 'ko-KR' });
  kit.configureKit({ messages: { 'button.copy': 'Duplicate', 'page.own': 'Own' } });
  expect(render(kit.page({}, id)).container.textContent).toBe(`0 ko-KR ${text}`);
});

test("the kit's own vocabulary comes with its own provider", async () => {
  const { KitConfigProvider, useKitMessage } = await loadKit({ locale: 'ko-KR' });
  const Text = () => useKitMessage()('index');
  expect(render(<KitConfigProvider children={<Text />} />).container.textContent).toBe('No.');
});

// The offset of 4 turns a height of 40 into 44 in what `getCompdata` gives. The table itself keeps
// 40, and the style property stays at 0px until `applyThemeVars` runs again.
test('the size offset reaches the table at once and the styles with the next theme', async () => {
  const { componentSizeScale, applyThemeVars, COMPONENT_SIZE_TABLE } = await loadKit();
  const readOffset = () => document.documentElement.style.getPropertyValue('--cbb-n');
  applyThemeVars();
  componentSizeScale.setN(4);
  expect(componentSizeScale.getCompdata({ key: 'InputIp', size: 'large' })?.style).toEqual({ height: 44 });
  expect([COMPONENT_SIZE_TABLE.InputIp.large.style.height, readOffset()]).toEqual([40, '0px']);
  applyThemeVars();
  expect(readOffset()).toBe('4px');
});

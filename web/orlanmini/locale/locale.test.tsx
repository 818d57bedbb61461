// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

beforeEach(() => localStorage.clear());
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

/** Loads the page as it starts after a reload. */
async function loadPage() {
  vi.resetModules();
  // The texts are loaded first, because on a busy machine that takes longer than a test waits for a view.
  const { fetchPageMessages, PAGE_LANGUAGES } = await import('./pageLanguages');
  await Promise.all(PAGE_LANGUAGES.map(({ key }) => fetchPageMessages(key)));
  const page = {
    ...(await import('./AppConfigProvider')),
    ...(await import('./localeStore')),
    ...(await import('./PageRoot')),
    ...(await import('./PageRuntime')),
    ...(await import('../messages/lookup')),
    ...(await import('../../kit/config/useKitMessage')),
    ...(await import('../../kit/theme/tokens')),
  };
  function Probe() {
    const own = page.useFormatMessage()({ id: 'common-input-required' }, { item: 'IP' });
    return <p>{[own, page.useKitMessage()('button.copy'), page.usePageRuntime()].join(' ')}</p>;
  }
  return { ...page, Probe };
}

const SHOWN = {
  'en-US': 'IP cannot be empty. Copy pc',
  'zh-CN': 'IP不能为空 复制 pc',
  'zh-Hant': 'IP不可空白 複製 pc',
  'ko-KR': 'IP은(는) 비워 둘 수 없습니다. 복사 pc',
};

test.each([
  ['en-GB', 'en-US'],
  ['fr', 'zh-CN'],
  ['EN-US', 'zh-CN'],
])('without a choice, a browser in %s gives %s', async (language, locale) => {
  vi.stubGlobal('navigator', { language });
  const { LocaleStore } = await loadPage();
  expect([LocaleStore.get(), LocaleStore.isEn()]).toEqual([locale, locale === 'en-US']);
});

test.each([
  ['ko-KR', SHOWN['ko-KR']],
  ['zh-TW', SHOWN['zh-Hant']],
  ['de-DE', SHOWN['en-US']],
  [undefined, SHOWN['en-US']],
])('a page in %s shows "%s", and leaves the choices of the console alone', async (locale, text) => {
  localStorage.setItem('locale', 'zh-CN');
  localStorage.setItem('theme', '2');
  const { AppConfigProvider, getGlobalTheme, Probe, ThemeId } = await loadPage();
  render(
    <AppConfigProvider locale={locale} theme={99}>
      <Probe />
    </AppConfigProvider>,
  );
  expect(await screen.findByText(text)).toBeTruthy();
  expect(getGlobalTheme()).toBe(ThemeId.gray);
  expect({ ...localStorage }).toEqual({ locale: 'zh-CN', theme: '2' });
});

test('the page speaks the language of the console until the operator chooses another one, also after a reload', async () => {
  async function open() {
    const page = await loadPage();
    render(
      <page.PageRoot>
        <page.Probe />
      </page.PageRoot>,
    );
    return page;
  }
  localStorage.setItem('locale', 'zh-CN');
  const { consoleLook, LocaleStore } = await open();
  expect(await screen.findByText(SHOWN['zh-CN'])).toBeTruthy();
  act(() => consoleLook.setState({ locale: 'zh-HK' }));
  expect(await screen.findByText(SHOWN['zh-Hant'])).toBeTruthy();

  act(() => LocaleStore.set('ko-KR'));
  expect(await screen.findByText(SHOWN['ko-KR'])).toBeTruthy();
  act(() => consoleLook.setState({ locale: 'zh-CN' }));
  cleanup();

  await open();
  expect(await screen.findByText(SHOWN['ko-KR'])).toBeTruthy();
});

// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { createMemoryRouter, HashRouter, RouterProvider } from 'react-router';
import { beforeAll, expect, test, vi } from 'vitest';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { GlobalLoading } from './GlobalLoading';
import { LayoutLoading, LoadingContext, LoadingType } from './LayoutLoading';
import { LogExportProgressOverlay, ProgressOverlay } from './ProgressOverlay';
import { addPendingLoading, createGlobalLoading, forgetPendingLoading, showGlobalLoadingNow } from './pendingLoading';
import { useSettingPageStore } from './settingPageStore';

// The tests compare English texts, so the language is set before the first view renders.
beforeAll(() => setPageLanguage(LocaleId.enUS));

/**
 * Each rerender goes through the same wrapper, so React updates the mounted view instead of
 * building a new one. The hash router also lets a later test read the route from `location.hash`.
 */
const inPage = (view: React.ReactNode) => (
  <HashRouter>
    <PageLanguageProvider>{view}</PageLanguageProvider>
  </HashRouter>
);
/**
 * Looks the element up anew on each call, since a rerender may have replaced it. It is null while
 * no layout overlay is mounted.
 */
const layoutOverlay = () => document.getElementById('J_LayoutLoading');

test('the overlay of a layout takes the place of the global one, and says what it waits for', () => {
  const global = createGlobalLoading();
  showGlobalLoadingNow();
  expect(global.isConnected).toBe(true);
  const { rerender } = render(inPage(<LayoutLoading propsLabel="log-exporting" deviceName="Left" />));
  expect([global.isConnected, layoutOverlay()?.textContent]).toEqual([false, '【Left】：Exporting logs…']);
  // Asking again does nothing while the layout overlay is mounted: its id is found in the
  // document, so the global element is not attached a second time.
  showGlobalLoadingNow();
  expect(global.isConnected).toBe(false);

  // The store is changed from outside React, so `act` is needed for the new z-index to be rendered
  // before it is read.
  act(() => useSettingPageStore.getState().setShowSenderTestModal(true));
  expect(layoutOverlay()?.style.zIndex).toBe('100');
  // Without a label the text is empty, although the device name is still given.
  rerender(inPage(<LayoutLoading deviceName="Left" />));
  expect(layoutOverlay()?.textContent).toBe('');

  const waiting = { styleType: LoadingType.conditionLoading, label: 'device-detail' as const };
  rerender(
    inPage(
      <LoadingContext value={waiting}>
        <LayoutLoading deviceName="Left" />
      </LoadingContext>,
    ),
  );
  expect(layoutOverlay()?.textContent).toBe('View Details');
  expect(layoutOverlay()?.classList).toContain('conditionLoading');
});

test('a slow request covers the page on which it was made, and not the next one', async () => {
  // Unmounts the layout overlay of the test before. While it stays in the document, the global
  // overlay can't be attached.
  cleanup();
  const router = createMemoryRouter([{ path: '*', element: <GlobalLoading /> }]);
  render(<RouterProvider router={router} />);
  // A start at 0, the epoch, is far more than 500 ms ago, so the first poll already counts this
  // request as slow.
  addPendingLoading('slow', 0);
  const overlay = createGlobalLoading();
  await expect.poll(() => overlay.isConnected).toBe(true);
  await act(() => router.navigate('/editor'));
  expect(overlay.isConnected).toBe(false);
  addPendingLoading('quick', Date.now());
  // These 100 ms span several polls of 20 ms but stay below the delay of 500 ms. The overlay would
  // be back by now if the slow request were still waited for.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(overlay.isConnected).toBe(false);
  // Stops the interval that the quick request has started, so it does not run on into the next
  // tests.
  forgetPendingLoading();
});

test.for([
  [0, -28.13],
  [7, 8],
  [100, 488],
])('at %i per cent the number stands %i pixels along the bar', ([percent = 0, shiftPx = 0]) => {
  render(inPage(<ProgressOverlay percent={percent} />));
  // If the style holds no such transform, the shift is undefined and becomes NaN, which fails the
  // comparison.
  const shift = /translateX\((.+)px\)/.exec(screen.getByText(`${percent}%`).style.transform)?.[1];
  expect(Number(shift)).toBeCloseTo(shiftPx, 2);
});

test('the export of logs leads to its details, but not on the panel of the desk', () => {
  const onClickDetail = vi.fn();
  const { rerender, container } = render(inPage(<LogExportProgressOverlay onClickDetail={onClickDetail} />));
  expect(container.textContent).toContain('Please wait');
  fireEvent.click(screen.getByRole('button'));
  expect(onClickDetail).toHaveBeenCalledOnce();

  // Without a handler the same button leads to the route of the upgrade page.
  rerender(inPage(<LogExportProgressOverlay />));
  fireEvent.click(screen.getByRole('button'));
  expect(location.hash).toBe('#/device-upgrade');

  rerender(inPage(<LogExportProgressOverlay isPanelLogexport tips="log-exporting" />));
  expect(screen.queryByRole('button')).toBeNull();
  expect(container.querySelector('.progress-overlay')?.classList).toContain('at-bottom');
});

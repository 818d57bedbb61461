import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { createHashRouter, RouterProvider } from 'react-router';
import { SharedConfigProvider } from '../../kit/config/providers';
import { ToastHost } from '../../kit/toast/ToastHost';
import { serviceConnectionAtom } from '../api/stores/serviceConnection';
import { PageLanguageProvider } from '../foundation/ui/PageLanguage';
import { ConsoleFrame } from './ConsoleFrame';
import { offerShowDump } from './dumpShow';
import { fetchOperatingPageWhenIdle } from './navItems';
import { preparePage } from './preparePage';
import { startPage } from './startPage';

/**
 * The route lies in the address, so that a reload comes back to the same page. Only a router of this kind lets a page
 * hold the operator back: see `useDiscardGuard`.
 */
const router = createHashRouter([{ path: '*', element: <ConsoleFrame /> }]);

async function start(): Promise<void> {
  await preparePage();
  startPage();
  offerShowDump();
  createRoot(document.getElementById('root') as HTMLElement).render(
    <StrictMode>
      <SharedConfigProvider>
        <PageLanguageProvider>
          <ToastHost />
          <RouterProvider router={router} />
        </PageLanguageProvider>
      </SharedConfigProvider>
    </StrictMode>,
  );
}

// The window comes forward when there is something to see in it.
const stopWaiting = serviceConnectionAtom.subscribe(() => {
  stopWaiting();
  void window.desktopBridge?.hideSplash();
  fetchOperatingPageWhenIdle();
});

void start();

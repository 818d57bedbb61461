import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { createHashRouter, RouterProvider } from 'react-router';
import { SharedConfigProvider } from '../../../kit/config/providers';
import { ToastHost } from '../../../kit/toast/ToastHost';
import { PageLanguageProvider } from '../../foundation/ui/PageLanguage';
import { preparePage } from '../preparePage';
import { ProductionFrame } from './shell/ProductionFrame';
import { startProduction } from './shell/startProduction';

// Only a router of this kind can hold the operator back while a test runs.
const router = createHashRouter([{ path: '*', element: <ProductionFrame /> }]);

/** The page of the factory's test tool. */
async function start(): Promise<void> {
  await preparePage();
  startProduction();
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
  void window.desktopBridge?.hideSplash();
}

void start();

import { type ReactNode, StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { createHashRouter, RouterProvider } from 'react-router';
import { SharedConfigProvider } from '../../kit/config/providers';
import { ToastHost } from '../../kit/toast/ToastHost';
import { PageLanguageProvider } from '../foundation/ui/PageLanguage';

/**
 * Draws a window that has pages. Its route lies in the address, so that a reload comes back to the same page. Only a
 * router of this kind lets a page hold the operator back: see `useDiscardGuard`.
 */
export function drawPage(frame: ReactNode): void {
  const router = createHashRouter([{ path: '*', element: frame }]);
  createRoot(document.getElementById('root') as HTMLElement).render(
    <StrictMode>
      <SharedConfigProvider>
        <PageLanguageProvider>
          <ToastHost />
          {/* A page comes with the click that chose it. As a transition it would wait for all that reports change. */}
          <RouterProvider router={router} useTransitions={false} />
        </PageLanguageProvider>
      </SharedConfigProvider>
    </StrictMode>,
  );
}

import { createMemoryRouter, RouterProvider } from 'react-router';
import { ToastHost } from '../../../kit/toast/ToastHost';
import { ROUTES } from '../../foundation/config/routes';
import '../../foundation/ui/sharedLook.css';
import { onDemand } from '../onDemand';
import { LiveDesk } from './LiveDesk';

const DeskSettings = onDemand(async () => (await import('./DeskSettings')).DeskSettings);

/** The pages of the window, which has no address bar: the live desk, and the page on which desks are laid out. */
export const deskRouter = createMemoryRouter([
  { path: ROUTES.deskConfig, element: <DeskSettings /> },
  { path: '*', element: <LiveDesk /> },
]);

export function DeskWindow() {
  return (
    <>
      <ToastHost />
      <RouterProvider router={deskRouter} />
    </>
  );
}

import { createMemoryRouter, RouterProvider } from 'react-router';
import { ToastHost } from '../../../kit/toast/ToastHost';
import { ROUTES } from '../../foundation/config/routes';
import { onDemand } from '../onDemand';
import { LiveDesk } from './LiveDesk';

const DeskConfigPage = onDemand(async () => (await import('../../desk/files/DeskConfigPage')).DeskConfigPage);

/** The pages of the window, which has no address bar: the live desk, and the page on which desks are laid out. */
export const deskRouter = createMemoryRouter([
  { path: ROUTES.deskConfig, element: <DeskConfigPage /> },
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

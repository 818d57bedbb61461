import type { ComponentType } from 'react';
import { ROUTES } from '../foundation/config/routes';
import { onDemand } from './onDemand';

/**
 * A page about the project as a whole. It can be open without an entered device, and has no entry in the navigation.
 */
interface MenuPage {
  route: string;
  Content: ComponentType;
}

/** The pages that the settings menu of the top bar leads to, and the one that Maintain opens. */
export const MENU_PAGES: readonly MenuPage[] = [
  {
    route: ROUTES.uniformControl,
    Content: onDemand(async () => (await import('../devices/uniformControl/UniformControlPage')).UniformControlPage),
  },
  {
    route: ROUTES.linkSetting,
    Content: onDemand(async () => (await import('../devices/link/LinkSettingsPage')).LinkSettingsPage),
  },
  {
    route: ROUTES.userMode,
    Content: onDemand(async () => (await import('../devices/userMode/UserModePage')).UserModePage),
  },
  {
    route: ROUTES.deskConfig,
    Content: onDemand(async () => (await import('../desk/files/DeskConfigPage')).DeskConfigPage),
  },
];

import type { ComponentType } from 'react';
import { DeviceDetails } from '../devices/home/details/DeviceDetails';
import type { NavItemConfig } from '../devices/home/frame/navigation';
import { DeviceListPanel } from '../devices/home/list/DeviceListPanel';
import { ROUTES } from '../foundation/config/routes';
import { ScreenEditPage } from '../screens/page/ScreenEditPage';
import { PCMainLayout } from '../workspace/mainLayout/PCMainLayout';

interface ConsolePage extends NavItemConfig {
  /** Drawn while a device is entered and can be worked with. */
  Content: ComponentType;
  /** Stands left of the content, also when there is none. */
  Panel?: ComponentType;
}

/** The console's pages in the order of the navigation. A row here gives a page its entry and its route. */
export const NAV_ITEMS: readonly ConsolePage[] = [
  {
    key: ROUTES.device,
    localeKey: 'common-nav-devices',
    icon: 'icon-shebeiicon',
    Content: DeviceDetails,
    Panel: DeviceListPanel,
  },
  { key: ROUTES.screen, localeKey: 'frame-nav-screens', icon: 'nav-screens', Content: ScreenEditPage },
  { key: ROUTES.editor, localeKey: 'frame-nav-operate', icon: 'nav-operate', Content: PCMainLayout },
];

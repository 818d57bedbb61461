import type { KitIconName } from '../../../kit/controls/iconFont';
import { ROUTES } from '../../foundation/config/routes';
import type { MessageId } from '../../foundation/messages/lookup';

export interface SettingsRow {
  key: string;
  labelId: MessageId;
  icon: KitIconName;
  route: string;
  /** It is about the entered device. */
  needsDevice?: true;
}

/** The rows of the settings menu, in its order. */
export const SETTINGS_ROWS: readonly SettingsRow[] = [
  { key: 'uniformControl', labelId: 'common-work-mode', icon: 'settings-uniform', route: ROUTES.uniformControl },
  { key: 'linkSetting', labelId: 'nav-setting-link-setting', icon: 'settings-link', route: ROUTES.linkSetting },
  { key: 'maintain', labelId: 'maintain-nav', icon: 'nav-maintain', route: ROUTES.deviceUpgrade },
  {
    key: 'preferences',
    labelId: 'preference-settings',
    icon: 'settings-preferences',
    route: `${ROUTES.device}/general`,
    needsDevice: true,
  },
];

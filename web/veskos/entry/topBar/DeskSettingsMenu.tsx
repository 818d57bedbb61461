import { useNavigate } from 'react-router';
import { KitIcon } from '../../../kit/controls/iconFont';
import { useDeviceDataStore } from '../../api/stores/deviceData';
import { ButtonMenu } from '../../foundation/ui/ButtonMenu';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SETTINGS_ROWS } from './settingsRows';

/** The settings of the project and of the console. */
export function DeskSettingsMenu() {
  const formatMessage = useFormatMessage();
  const navigate = useNavigate();
  const hasDevice = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey !== undefined);
  const label = formatMessage({ id: 'common-menu-setting' });
  const items = SETTINGS_ROWS.map(({ key, labelId, icon, route, needsDevice }) => {
    const isBarred = needsDevice && !hasDevice;
    const obstacle = isBarred ? formatMessage({ id: 'frame-device-none' }) : undefined;
    return {
      key,
      icon: <KitIcon type={icon} />,
      label: <span title={obstacle}>{formatMessage({ id: labelId })}</span>,
      disabled: isBarred,
      onClick: () => void navigate(route, { replace: true }),
    };
  });
  return (
    <ButtonMenu placement="bottomRight" items={items}>
      <button type="button" id="settings" className="bar-button" aria-haspopup="menu" aria-label={label} title={label}>
        <KitIcon type="frame-settings" />
      </button>
    </ButtonMenu>
  );
}

import { KitIcon } from '../../../../kit/controls/iconFont';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../../foundation/ui/PopupMenu';
import { useDeviceCommands } from './useDeviceCommands';

export function DeviceMenu({ sn, name }: { sn: string; name: string }) {
  const label = useFormatMessage()({ id: 'device-home-commands' }, { name });
  const items = useDeviceCommands(sn).map(({ key, icon, label, obstacle, isDangerous, run }) => ({
    key,
    icon: <KitIcon type={icon} />,
    label: <span title={obstacle}>{label}</span>,
    danger: isDangerous,
    disabled: Boolean(obstacle),
    onClick: run,
  }));
  return (
    <PopupMenu placement="bottomRight" items={items}>
      <button
        type="button"
        className="commands list-row fenn-touch-area"
        aria-haspopup="menu"
        aria-label={label}
        title={label}
      >
        <KitIcon type="icon-more" />
      </button>
    </PopupMenu>
  );
}

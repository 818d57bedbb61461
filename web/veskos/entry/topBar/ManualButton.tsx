import { KitIcon } from '../../../kit/controls/iconFont';
import { toast } from '../../../kit/toast/toast';
import { formatMessage } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

/** Opens the user manual in a window of its own. A page in an ordinary browser has none. */
export function ManualButton() {
  const label = useFormatMessage()({ id: 'common-nav-user-manual' });
  const bridge = window.desktopBridge;
  if (!bridge) return null;

  async function open() {
    const failure = await bridge?.openUserMenusWindow().catch((error: unknown) => error);
    if (failure) toast.error(formatMessage({ id: 'frame-manual-failed' }));
  }
  return (
    <button type="button" id="manual" className="bar-button" aria-label={label} title={label} onClick={open}>
      <KitIcon type="frame-manual" />
    </button>
  );
}

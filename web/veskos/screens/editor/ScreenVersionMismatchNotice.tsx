import { ClosableAlert } from '../../../kit/controls/smallControls';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useScreenStore } from '../stores/screenStore';

/**
 * Warns of devices with other versions on a screen. Once closed, the notice stays away until the next mismatch: another
 * screen, another device, or the same one anew.
 */
export function ScreenVersionMismatchNotice() {
  const formatMessage = useFormatMessage();
  const mismatch = useScreenStore((state) => state.versionMatch && `${state.selectedId} ${state.selectedDevice[0]}`);
  if (!mismatch) return null;
  const message = formatMessage({ id: 'screen-empty-match-version' });
  return <ClosableAlert key={mismatch} className="mismatch-notice" type="info" message={message} />;
}

import { KitIcon } from '../../../../kit/controls/iconFont';
import { toReason } from '../../../api/client/toReason';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../../api/stores/projectDevices';
import { serviceConnectionAtom } from '../../../api/stores/serviceConnection';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';

/**
 * The notice in the top bar for as long as what the page shows may not be true. It cannot be closed, and moves nothing
 * on the page.
 */
export function ServiceNotice() {
  const formatMessage = useFormatMessage();
  const connection = useAtomValue(serviceConnectionAtom);
  const projectFailure = useProjectDeviceStore((state) => state.projectFailure);
  const showsData = useDeviceListStore(({ deviceList }) => deviceList.length > 0);

  function describe(): string | undefined {
    if (connection.state === 'lost') return formatMessage({ id: 'service-connection-lost' });
    if (connection.state === 'refused') {
      return formatMessage({ id: 'device-list-unreadable' }, { reason: toReason(connection.failure) });
    }
    return projectFailure && formatMessage({ id: 'frame-project-unreadable' }, { reason: toReason(projectFailure) });
  }

  const text = describe();
  if (!text) return null;
  const stale = showsData && formatMessage({ id: 'frame-stale' });
  return (
    <div className="service-notice" role="alert" title={[text, stale].filter(Boolean).join('\n')}>
      <KitIcon type="frame-disconnected" />
      <strong>{text}</strong>
      {stale && <span>{stale}</span>}
    </div>
  );
}

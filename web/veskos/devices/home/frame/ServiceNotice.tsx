import { Alert } from 'antd';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../../api/stores/projectDevices';
import { serviceConnectionAtom } from '../../../api/stores/serviceConnection';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { toReason } from '../condition/toReason';

/** Stands above every page for as long as what the page shows may not be true. It cannot be put away. */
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
  return (
    <Alert
      banner
      className="service-notice"
      type="warning"
      icon={<KitIcon type="frame-disconnected" />}
      title={
        <>
          <strong>{text}</strong> {showsData && formatMessage({ id: 'frame-stale' })}
        </>
      }
    />
  );
}

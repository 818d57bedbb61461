import { KitIcon } from '../../../../kit/controls/iconFont';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { listDeviceBadges } from './deviceBadges';

export function DeviceListItemIcons({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const badges = listDeviceBadges({
    baseInfo: useDeviceSection(sn, DeviceStoreKey.baseInfo),
    xml: useDeviceSection(sn, DeviceStoreKey.xml),
    screenList: useDeviceSection(sn, DeviceStoreKey.screenList),
    subcardList: useDeviceSection(sn, DeviceStoreKey.subcardList),
    selfCheckInfo: useDeviceSection(sn, DeviceStoreKey.selfCheckInfo),
    deviceOccupyStatus: useDeviceSection(sn, DeviceStoreKey.deviceOccupyStatus),
  });
  return (
    <span className="badges">
      {badges.map(({ icon, textId }) => (
        <span key={icon} title={formatMessage({ id: textId })}>
          <KitIcon type={icon} aria-label={formatMessage({ id: textId })} />
        </span>
      ))}
    </span>
  );
}

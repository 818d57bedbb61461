import { useLocation, useNavigate } from 'react-router';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { isNavItemActive } from '../../../foundation/config/routes';
import { ConfigManage } from '../../../foundation/config/runtimeConfig';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { isRouteBarred, listNavItems, type NavItemConfig } from './navigation';
import './sideNavigation.css';

export function SideNavigation({ items }: { items: readonly NavItemConfig[] }) {
  const formatMessage = useFormatMessage();
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const sn = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey);
  const seriesType = useDeviceDataStore(({ deviceDataModel }) => deviceDataModel?.seriesType);
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const cards = useDeviceSection(sn, DeviceStoreKey.subcardList);
  const shown = listNavItems(items, sn ? { seriesType, description } : undefined, ConfigManage.getCfg()?.runtime);

  return (
    <nav className="side-navigation" aria-label={formatMessage({ id: 'frame-navigation' })}>
      {shown.map(({ key, icon, localeKey }) => {
        const isBarred = isRouteBarred(key, cards);
        return (
          <button
            key={key}
            type="button"
            data-route={key}
            aria-current={isNavItemActive(pathname, key) && 'page'}
            disabled={isBarred}
            title={formatMessage({ id: isBarred ? 'device-subcard-err-notSupported' : localeKey })}
            onClick={() => navigate(key, { replace: true })}
          >
            <KitIcon type={icon} />
            <span className="ellipsis">{formatMessage({ id: localeKey })}</span>
          </button>
        );
      })}
    </nav>
  );
}

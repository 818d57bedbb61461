import { useSyncExternalStore } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { isNavItemActive } from '../../../foundation/config/routes';
import { ConfigManage } from '../../../foundation/config/runtimeConfig';
import { createAtom } from '../../../foundation/stores/atom';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { isRouteBarred, listNavItems, type NavItemConfig } from './navigation';
import { useEnteredDevice } from './useEnteredDevice';
import './sideNavigation.css';

export function SideNavigation({ items }: { items: readonly NavItemConfig[] }) {
  const formatMessage = useFormatMessage();
  const shown = listNavItems(items, useEnteredDevice(), ConfigManage.getCfg()?.runtime);
  return (
    <nav className="side-navigation" aria-label={formatMessage({ id: 'frame-navigation' })}>
      {shown.map((item) => (
        <NavButton key={item.key} item={item} />
      ))}
    </nav>
  );
}

const ALWAYS_OPEN = createAtom('page-open', true);
const ALWAYS_OFFERED = { isOn: () => true, subscribe: () => () => {} };

function NavButton({ item: { key, icon, localeKey, toggle, open, offer = ALWAYS_OFFERED } }: { item: NavItemConfig }) {
  const formatMessage = useFormatMessage();
  const navigate = useNavigate();
  const sn = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey);
  const cards = useDeviceSection(sn, DeviceStoreKey.subcardList);
  const isOpen = useAtomValue(toggle?.isOpen ?? ALWAYS_OPEN);
  const isBarred = isRouteBarred(key, cards);
  const route = toggle?.route ?? key;
  const { pathname } = useLocation();
  const hasPage = !toggle || toggle.route !== undefined;
  const isActive = (!hasPage || isNavItemActive(pathname, route)) && isOpen;
  const isOffered = useSyncExternalStore(offer.subscribe, offer.isOn);

  function press(): void {
    toggle?.isOpen.set(!isActive);
    if (hasPage && (!toggle || !isActive)) void navigate(route, { replace: true });
  }
  if (!isOffered) return null;
  const state = toggle
    ? { 'data-toggle': key, 'aria-pressed': isActive }
    : { [open ? 'data-window' : 'data-route']: key };
  return (
    <button
      type="button"
      {...state}
      aria-current={!toggle && isActive && 'page'}
      disabled={isBarred}
      title={formatMessage({ id: isBarred ? 'device-subcard-err-notSupported' : localeKey })}
      onClick={open ?? press}
    >
      <KitIcon type={icon} />
      <span className="ellipsis">{formatMessage({ id: localeKey })}</span>
    </button>
  );
}

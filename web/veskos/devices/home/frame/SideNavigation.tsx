import { useSyncExternalStore } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { isNavItemActive } from '../../../foundation/config/routes';
import { ConfigManage } from '../../../foundation/config/runtimeConfig';
import { createAtom } from '../../../foundation/stores/atom';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { isRouteBarred, listNavItems, type NavItemConfig } from './navigation';
import { usePageFacts } from './usePageFacts';
import './sideNavigation.css';

export function SideNavigation({ items }: { items: readonly NavItemConfig[] }) {
  const formatMessage = useFormatMessage();
  const facts = usePageFacts();
  return (
    <nav className="side-navigation" aria-label={formatMessage({ id: 'frame-navigation' })}>
      {listNavItems(items, facts, ConfigManage.getCfg()?.runtime).map((item) => (
        <NavButton key={item.key} item={item} isBarred={isRouteBarred(item.key, facts.devices)} />
      ))}
    </nav>
  );
}

const ALWAYS_OPEN = createAtom('page-open', true);
const ALWAYS_OFFERED = { isOn: () => true, subscribe: () => () => {} };

interface NavButtonProps {
  item: NavItemConfig;
  isBarred: boolean;
}

function NavButton({ item, isBarred }: NavButtonProps) {
  const { key, icon, localeKey, isAtFoot, toggle, open, offer = ALWAYS_OFFERED } = item;
  const formatMessage = useFormatMessage();
  const navigate = useNavigate();
  const isOpen = useAtomValue(toggle?.isOpen ?? ALWAYS_OPEN);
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
      data-foot={isAtFoot}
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

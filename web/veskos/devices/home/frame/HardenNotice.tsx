import { useEffect } from 'react';
import { useLocation } from 'react-router';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { isNavItemActive, ROUTES } from '../../../foundation/config/routes';
import { keepOverReload } from '../../../foundation/storage/keepOverReload';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { openDialog } from '../dialogs/openDialog';
import './hardenNotice.css';

const restoreUnsaved = keepOverReload<ReadonlySet<string>>(
  'unsaved-cabinet-settings',
  {
    get: () => useDeviceListStore.getState().needHardenSns,
    set: (unsaved) => useDeviceListStore.getState().setNeedHardenSns(unsaved),
    subscribe: (onChange) =>
      useDeviceListStore.subscribe((now, old) => void (now.needHardenSns !== old.needHardenSns && onChange())),
  },
  (stored, now) => new Set([...stored, ...now]),
);

/**
 * The notice on the page of the LED walls that cabinets have settings which they would lose at power-off. It stays
 * until those are saved.
 */
export function HardenNotice() {
  const formatMessage = useFormatMessage();
  const { pathname } = useLocation();
  useEffect(() => void restoreUnsaved(), []);
  const unsaved = useDeviceListStore(({ needHardenSns }) => needHardenSns);
  const devices = useDeviceListStore(({ deviceList }) => deviceList).filter(({ sn }) => unsaved.has(sn));
  if (devices.length === 0 || !isNavItemActive(pathname, ROUTES.ledScreen)) return null;
  return (
    <div className="harden-notice" role="status">
      {devices.map(({ sn, deviceName }) => (
        <p key={sn} data-unsaved={sn}>
          <strong>{deviceName}</strong>
          <span>{formatMessage({ id: 'led-harden-cabinet-params-changed' })}</span>
          <KitButton size="small" type="primary" onClick={() => openDialog({ kind: 'saveParameters', sn })}>
            {formatMessage({ id: 'led-harden-click-to-solidify' })}
          </KitButton>
        </p>
      ))}
    </div>
  );
}

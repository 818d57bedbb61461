/*
 * Looks up the map service for the current language and offers a button only if there is one. The
 * dialog is mounted just while it is open, so each opening starts with a new map and an empty
 * search.
 */
import { useContext, useMemo, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../kit/controls/iconFont';
import { LocaleContext } from '../../foundation/instances/localeContext';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { MapDialog } from './MapDialog';
import { findMapService } from './mapService';

/** The button that opens a map, where the configuration names a service for it. */
export function MapButton() {
  const formatMessage = useFormatMessage();
  const { locale } = useContext(LocaleContext);
  const service = useMemo(() => findMapService(locale), [locale]);
  const [isOpen, setOpen] = useState(false);
  // This return has to stay below the hooks, since React needs the same hooks in the same order at
  // every render.
  if (!service) return null;
  return (
    <>
      <KitButton
        className="map-button"
        data-command="map"
        icon={<KitIcon type="deviceList-location" />}
        onClick={() => setOpen(true)}
      >
        {formatMessage({ id: 'device-upgrade-map' })}
      </KitButton>
      {isOpen && <MapDialog service={service} onClose={() => setOpen(false)} />}
    </>
  );
}

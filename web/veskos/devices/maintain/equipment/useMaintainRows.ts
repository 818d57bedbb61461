import { useContext, useEffect, useMemo } from 'react';
import { useStore } from 'zustand';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { type MaintainDeviceRow, setDataSource, useDeviceMaintainStore } from '../../../api/stores/deviceMaintain';
import { getSubcardDisplayName } from '../../../device/cards/describedCardNames';
import { useDeviceStoresByKey } from '../../../device/hooks/useDeviceStoresByKey';
import { filterDevicesByEdition } from '../../../foundation/config/editionFilter';
import { LocaleContext } from '../../../foundation/instances/localeContext';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { needsVersionBypass } from '../firmware/maintainVersion';
import { buildCardRows, buildMaintainRow } from './maintainRows';

/** Gives the rows for every device that was found and that this edition supports, each followed by its cards. */
export function useMaintainRows(): readonly MaintainDeviceRow[] {
  const { locale } = useContext(LocaleContext);
  const found = useDeviceListStore(({ allDeviceList }) => allDeviceList);
  const devices = useMemo(() => filterDevicesByEdition(found), [found]);
  const snList = useMemo(() => devices.map(({ sn }) => sn), [devices]);
  const [occupied] = useDeviceStoresByKey(snList, DeviceStoreKey.deviceOccupyStatus);
  const [cards] = useDeviceStoresByKey(snList, DeviceStoreKey.subcardList);
  const [descriptions] = useDeviceStoresByKey(snList, DeviceStoreKey.xml);
  const patches = useStore(useDeviceMaintainStore, ({ maintainDisplayPatch }) => maintainDisplayPatch);

  const rows = useMemo(() => {
    const occupantOf = new Map(occupied.map(({ sn, data }) => [sn, data?.status]));
    const cardsOf = new Map(cards.map(({ sn, data }) => [sn, data ?? []]));
    const descriptionOf = new Map(descriptions.map(({ sn, data }) => [sn, data]));
    return devices.flatMap((record) => {
      const { sn } = record;
      // What was read of a device outside the project no longer counts once the device is loaded as a whole.
      const patch = needsVersionBypass(record) ? patches[sn] : undefined;
      const device = { ...buildMaintainRow(record, occupantOf.get(sn)), ...patch };
      const nameCard = (card: Parameters<typeof getSubcardDisplayName>[0]) =>
        getSubcardDisplayName(card, descriptionOf.get(sn), locale);
      return [device, ...buildCardRows(device, cardsOf.get(sn) ?? [], nameCard)];
    });
  }, [devices, occupied, cards, descriptions, patches, locale]);
  // The store keeps the rows that are equal to those before.
  useEffect(() => setDataSource(rows), [rows]);
  return useStore(useDeviceMaintainStore, ({ dataSource }) => dataSource);
}

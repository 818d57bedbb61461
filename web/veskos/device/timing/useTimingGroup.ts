/*
 * Resolves a chosen connector to the one that stands for its group. Sections of the device store
 * feed the lookup of the main connector, and the record found there leads to the other members and
 * their names. The result is kept until an input changes.
 */
import { useMemo } from 'react';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { DeviceRecord } from '../../foundation/types/device';
import { getGroupMainConnector } from '../connectors/interfaceGroups';
import type { DeviceInterface } from '../settings/interfaceSetting';
import { nameConnector } from './connectorLabel';
import { getSameGroupInterfaces } from './groupTiming';

/** Finds the connector through which the timing of a group is set, and the names of the others that get it too. */
export function useTimingGroup(chosen: DeviceInterface) {
  const { sn } = chosen;
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList);
  const groups = useDeviceSection(sn, DeviceStoreKey.interfaceGroupList);
  const subcards = useDeviceSection(sn, DeviceStoreKey.subcardList);
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  return useMemo(() => {
    const device = { mode: readDeviceBaseInfo(sn)?.mode, subcards: [...(subcards ?? [])] } as DeviceRecord;
    const { interfaceId } = getGroupMainConnector(chosen, description, groups, device);
    const main = interfaces?.find((one) => one.interfaceId === interfaceId);
    // If the interface list is missing or lacks the main connector, the chosen one is used. The
    // entry is copied to add `sn`, which leaves the stored one unchanged.
    const record = main && interfaceId !== chosen.interfaceId ? { ...main, sn } : chosen;
    // The chosen connector is left out, not `record`. With 5 chosen in a group of 3, 5 and 7 whose
    // main one is 3, the names are those of 3 and 7.
    const others = getSameGroupInterfaces(record).filter((one) => one.interfaceId !== chosen.interfaceId);
    return { record, others: others.map((one) => nameConnector(sn, one.interfaceId)).join(', ') };
  }, [chosen, sn, interfaces, groups, subcards, description]);
}

import { useMemo } from 'react';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { findInterface } from '../../device/timing/connectorLabel';
import { findSdi12gBackupPartner } from '../../device/timing/sdiPartner';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { ScreenRecord } from '../../foundation/types/screenRecord';

/**
 * The screens that share a setting of outputs: the screen itself, or the members of a group, as far as they have any.
 */
export const listScreensWithOutputs = (screen: ScreenRecord): ScreenRecord[] =>
  (screen.isSuperScreen ? (screen.normalScreenList ?? []) : [screen]).filter(({ mosaic }) => mosaic.outputs.length > 0);

/** Gives the connectors that a screen, or a group of screens, sends its picture from. */
export const listOutputInterfaces = (screen: ScreenRecord): DeviceInterface[] =>
  listScreensWithOutputs(screen)
    .flatMap(({ mosaic }) => mosaic.outputs)
    .flatMap(({ sn, interfaceId }) => {
      const record = findInterface(sn, interfaceId);
      return record ? { ...record, sn } : [];
    });

const capacityOf = ({ auxiliaryInfo }: DeviceInterface) => auxiliaryInfo.connectorInfo.capacity;

/**
 * Sorts connectors by their capacity. The one that can do the least comes first, for it bounds what all of them can
 * send.
 */
export function sortScreenInterfacesByCapacity(interfaces: readonly DeviceInterface[]): DeviceInterface[] {
  const sorted = interfaces.toSorted((a, b) => capacityOf(a) - capacityOf(b));
  if (sorted[0]) logger.info('超级屏-EDID-当前屏幕output内最小容量的接口：', JSON.stringify(sorted[0]));
  return sorted;
}

export interface ScreenOutputs {
  /** The connectors of the screen. In a group of screens, the one of the smallest capacity comes first. */
  interfaces: readonly DeviceInterface[];
  /** The SDI connectors that send the same picture. */
  partners: readonly DeviceInterface[];
}

/** Gives the connectors of a screen, or of a group of screens, as they are now. */
export function readScreenOutputs(screen: ScreenRecord): ScreenOutputs {
  const interfaces = listOutputInterfaces(screen);
  return {
    interfaces: screen.isSuperScreen ? sortScreenInterfacesByCapacity(interfaces) : interfaces,
    partners: interfaces.flatMap((record) => findSdi12gBackupPartner(record) ?? []),
  };
}

/** Follows the connectors of a screen, or of a group of screens. */
export function useScreenOutputs(screen: ScreenRecord): ScreenOutputs {
  const [interfaceLists] = useDeviceStoresByKey(screen.snList, DeviceStoreKey.interfaceList);
  const [descriptions] = useDeviceStoresByKey(screen.snList, DeviceStoreKey.xml);
  return useMemo(() => readScreenOutputs(screen), [screen, interfaceLists, descriptions]);
}

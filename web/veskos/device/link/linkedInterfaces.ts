import { useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useSteady } from '../../../kit/form/useSteady';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { ConnectorCapacity } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType, SourceLinkMode } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { isLinked } from '../connectors/inputGroups';
import { deviceManager } from '../core/DeviceManager';
import { type DeviceStoreEntry, useDeviceStoresByKey } from '../hooks/useDeviceStoresByKey';

type Interfaces = readonly InterfaceRecord[];
type Lists = readonly DeviceStoreEntry<Interfaces | undefined>[];

export function getInterfaceResolution({ actualThumbTiming: thumb, actualTiming }: Partial<InterfaceRecord>) {
  if (thumb?.width && thumb.height && thumb.frame) return { width: thumb.width, height: thumb.height };
  return actualTiming && { width: actualTiming.horizontal?.addTime ?? 0, height: actualTiming.vertical?.addTime ?? 0 };
}

/** Finds the device into which the source of a linked interface is plugged. */
const findOriginSn = ({ linkInfo }: InterfaceRecord) =>
  linkInfo.sourceInfo?.identify
    ? deviceManager.getDeviceStoreByKeyOfMAC(linkInfo.sourceInfo.identify, DeviceStoreKey.baseInfo)?.sn
    : undefined;

/** Gives the interfaces of the devices into which the sources of these are plugged. Some may be found only later. */
function useOriginInterfaces(linked: Interfaces): Lists {
  const snList = useDeviceListStore(useShallow(() => [...new Set(linked.flatMap((one) => findOriginSn(one) ?? []))]));
  const [origins] = useDeviceStoresByKey(snList, DeviceStoreKey.interfaceList);
  return origins;
}

/** Gives a linked interface the data that its source has at its own device. Without these it stays as it is. */
export function mergeWithOrigin(own: InterfaceRecord, lists: Lists): InterfaceRecord {
  const sn = findOriginSn(own);
  const { isLink = SourceLinkMode.local, shared = OnOff.off, sourceInfo } = own.linkInfo;
  const { identify = '', sourceId = 0, sourceType = 0 } = sourceInfo ?? {};
  const isInput = sourceType === LayerSourceType.input;
  const origin =
    sn && sourceId && isInput
      ? lists.find((list) => list.sn === sn)?.data?.find(({ interfaceId }) => interfaceId === sourceId)
      : undefined;
  if (!origin) return own;
  const { connectorInfo } = own.auxiliaryInfo;
  const capacity = origin.auxiliaryInfo.connectorInfo.capacity ?? connectorInfo.capacity ?? ConnectorCapacity.SL;
  return {
    ...own,
    linkInfo: { isLink, shared, sourceInfo: { identify, sourceId, sourceType, sn } },
    general: { ...own.general, name: origin.general.name || own.general.name },
    state: origin.state ?? own.state,
    auxiliaryInfo: { ...own.auxiliaryInfo, connectorInfo: { ...connectorInfo, capacity } },
    actualTiming: origin.actualTiming,
    actualThumbTiming: origin.actualThumbTiming,
    interfaceIdObj: origin.interfaceIdObj,
    threeD: origin.threeD,
  };
}

/** Gives the inputs that other devices share with this one, as they are at their own devices. */
export function useLinkedInterfaces(sn: string | undefined): Interfaces {
  const [lists] = useDeviceStoresByKey(sn ? [sn] : [], DeviceStoreKey.interfaceList);
  const linked = useSteady((lists[0]?.data ?? []).filter(isLinked));
  const origins = useOriginInterfaces(linked);
  return useSteady(useMemo(() => linked.map((own) => mergeWithOrigin(own, origins)), [linked, origins]));
}

/** Gives the inputs that are shared with any of these devices, as they are at their own devices. */
export function useSharedLinkInterfaces(snList: readonly string[]): Interfaces {
  const [lists] = useDeviceStoresByKey(snList, DeviceStoreKey.interfaceList);
  const linked = useSteady(lists.flatMap(({ data = [] }) => data.filter(isLinked)));
  const origins = useOriginInterfaces(linked);
  return useSteady(
    useMemo(
      () =>
        origins.flatMap(({ data = [] }) => data.filter((one) => !isLinked(one) && one.linkInfo.shared === OnOff.on)),
      [origins],
    ),
  );
}

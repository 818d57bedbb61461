// Connectors of one physical group share their bandwidth, and one of them leads the group: its timing is that of all.
import { ConnectorCapacity } from '../../foundation/enums/deviceData';
import type { DeviceRecord, SubcardConnector } from '../../foundation/types/device';
import type { InterfaceRecord, PhysicalGroup } from '../../foundation/types/interface';
import type { Description } from '../utils/xml/readers';

type Grouped = Pick<InterfaceRecord, 'auxiliaryInfo'>;
type Groups = readonly PhysicalGroup[] | undefined;
type Device = Pick<DeviceRecord, 'mode' | 'subcards'>;

const groupOf = ({ auxiliaryInfo }: Grouped) => auxiliaryInfo.group.physicalGroupId;

const findGroup = (record: Grouped, groups: Groups) =>
  groupOf(record) ? groups?.find(({ physicalGroupId }) => physicalGroupId === groupOf(record)) : undefined;

const listConnectors = ({ subcards }: Pick<DeviceRecord, 'subcards'>): SubcardConnector[] =>
  subcards.flatMap(({ connectors = [] }) => connectors);

/**
 * Whether a group acts through its leader. This is so where the card of a connector says that it has several connectors
 * for one capacity, and the connector has a capacity at all.
 */
function isCapacityGroup({ auxiliaryInfo, modelId }: InterfaceRecord, description: Description, device: Device) {
  const { capacity } = auxiliaryInfo.connectorInfo;
  const hasCard = device.subcards.some((card) => card.modelId === modelId);
  const isShared = description
    ?.subcard(modelId)
    ?.groups()
    .some(({ position }) => position.length > 1);
  return hasCard && capacity !== ConnectorCapacity.invalid && Boolean(isShared);
}

/** Finds the connector through which a group is set. Without a group this is the connector itself. */
export function getGroupMainConnector(
  record: InterfaceRecord,
  description: Description,
  groups: Groups,
  device: Device,
): InterfaceRecord | SubcardConnector {
  const group = isCapacityGroup(record, description, device) ? findGroup(record, groups) : undefined;
  const main = group && listConnectors(device).find(({ interfaceId }) => interfaceId === group.mainInterfaceId);
  return main ?? record;
}

/** Does the same as `getGroupMainConnector` for several devices, since ids are unique per device only. */
export function getGroupMainInterface<Item extends Grouped & { sn: string; interfaceId: number }>(
  key: { interfaceId: number; sn: string },
  groups: Groups,
  interfaces: readonly Item[],
): Item | undefined {
  const own = interfaces.filter(({ sn }) => sn === key.sn);
  const found = own.find(({ interfaceId }) => interfaceId === key.interfaceId);
  const mainId = found && findGroup(found, groups)?.mainInterfaceId;
  return [...own, ...interfaces].find(({ interfaceId }) => interfaceId === mainId) ?? found;
}

export const isInCapacityGroup = (
  record: InterfaceRecord | undefined,
  interfaces: readonly InterfaceRecord[],
  description: Description,
  device: Device | undefined,
): boolean =>
  record !== undefined &&
  device !== undefined &&
  groupOf(record) !== 0 &&
  isCapacityGroup(record, description, device) &&
  interfaces.some((one) => one.interfaceId !== record.interfaceId && groupOf(one) === groupOf(record));

const isAt = ({ slot, connector }: PhysicalGroup['connectors'][number], place: InterfaceRecord['interfaceIdObj']) =>
  slot === place.slotId && connector === place.connectorId;

/** Finds all fibre connectors that work together with this one. */
export function getOptGroupInterfaces(
  { interfaceIdObj }: Pick<InterfaceRecord, 'interfaceIdObj'>,
  device: Pick<DeviceRecord, 'subcards'>,
  groups: Groups,
): { allOptInterfaceInfo: SubcardConnector[]; mainInterfaceId: number | '' } {
  const group = groups?.findLast(({ connectors }) => connectors.some((place) => isAt(place, interfaceIdObj)));
  if (!group) return { allOptInterfaceInfo: [], mainInterfaceId: '' };
  return {
    allOptInterfaceInfo: listConnectors(device).filter((one) =>
      group.connectors.some((place) => isAt(place, one.interfaceIdObj)),
    ),
    mainInterfaceId: group.mainInterfaceId,
  };
}

/** Finds every connector of the device that shares a group with one of these. */
export function getPhysicalGroupConnectors(
  interfaces: readonly Grouped[],
  device: Pick<DeviceRecord, 'subcards'> | undefined,
): SubcardConnector[] {
  const ids = new Set(interfaces.map(groupOf).filter(Boolean));
  return device ? listConnectors(device).filter((connector) => ids.has(groupOf(connector))) : [];
}

/** Gives a group whose connectors also tell their type, signal and id. */
export function getPhysicalGroupDetail(record: Grouped, groups: Groups, interfaces: readonly InterfaceRecord[]) {
  const group = findGroup(record, groups);
  return (
    group && {
      ...group,
      connectors: group.connectors.flatMap((place) => {
        const found = interfaces.find(({ interfaceIdObj }) => isAt(place, interfaceIdObj));
        return found ? { ...place, Type: found.type, state: found.state, interfaceId: found.interfaceId } : [];
      }),
    }
  );
}

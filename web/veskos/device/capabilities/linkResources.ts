// Linked devices share their inputs with each other. These functions tell what each input costs, and how much the
// cables between the devices carry.
import type { LinkMode } from '../../foundation/enums/device';
import type { ConnectorCapacity } from '../../foundation/enums/deviceData';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { DeviceInputList } from '../connectors/deviceInputs';
import type { Description } from '../utils/xml/readers';

export interface LinkModeResource {
  Value?: LinkMode;
  /** The most that the shared inputs of one device may cost. `TotalResource` is the limit for the whole link group. */
  SingleResource: number;
  TotalResource: number;
}

export interface LinkCapacityResource {
  Value?: ConnectorCapacity;
  Resource: number;
}

const findLinkResource = (description: Description) => description?.feature()?.child('Features.Link.LinkResource');

export function readLinkModeResource(description: Description, mode: LinkMode): LinkModeResource {
  const entry = findLinkResource(description)?.find('LinkModes.LinkMode', mode);
  return {
    ...(entry && { Value: mode }),
    SingleResource: entry?.number('SingleResource') ?? 0,
    TotalResource: entry?.number('TotalResource') ?? 0,
  };
}

export function readLinkCapacityResource(
  description: Description,
  capacity: ConnectorCapacity,
): LinkCapacityResource | undefined {
  // The misspelt names are those that the descriptions use.
  const entry = findLinkResource(description)?.find('Capacilitys.Capacility', capacity);
  return entry && { Value: capacity, Resource: entry.number('Resource') ?? 0 };
}

export const getLinkModeResource = (sn: string | undefined, mode: LinkMode) =>
  readLinkModeResource(sn ? readDeviceXml(sn) : undefined, mode);

export const getLinkCapacityResource = (sn: string | undefined, capacity: ConnectorCapacity) =>
  sn ? readLinkCapacityResource(readDeviceXml(sn), capacity) : { Resource: 0 };

/** Adds up what the listed inputs of one device cost. */
export function sumLinkCapacityResource(sn: string, inputLists: readonly DeviceInputList[]): number {
  const inputs = inputLists.find((list) => list.sn === sn)?.data ?? [];
  return inputs
    .map((input) => getLinkCapacityResource(sn, input.auxiliaryInfo.connectorInfo.capacity)?.Resource ?? 0)
    .reduce((sum, resource) => sum + resource, 0);
}

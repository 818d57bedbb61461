// Linked devices share their inputs with each other. These functions tell what the inputs cost, and how much the cables
// between the devices carry.
import type { LinkMode } from '../../foundation/enums/device';
import type { ConnectorCapacity } from '../../foundation/enums/deviceData';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';

const findLinkResource = (sn: string) => readDeviceXml(sn)?.feature()?.child('Features.Link.LinkResource');

/** Gives the most that the shared inputs of one device may cost, and those of its whole link group together. */
export function getLinkModeResource(sn: string, mode: LinkMode) {
  const entry = findLinkResource(sn)?.find('LinkModes.LinkMode', mode);
  return {
    SingleResource: entry?.number('SingleResource') ?? 0,
    TotalResource: entry?.number('TotalResource') ?? 0,
  };
}

/** Gives what an input of such a capacity costs. */
export function getLinkCapacityResource(sn: string, capacity: ConnectorCapacity) {
  // The misspelt names are those that the descriptions use.
  const entry = findLinkResource(sn)?.find('Capacilitys.Capacility', capacity);
  return entry && { Value: capacity, Resource: entry.number('Resource') ?? 0 };
}

/** Adds up what these inputs of one device cost. */
export function sumLinkCapacityResource(sn: string, inputs: readonly Pick<InterfaceRecord, 'auxiliaryInfo'>[]): number {
  return inputs
    .map(({ auxiliaryInfo }) => getLinkCapacityResource(sn, auxiliaryInfo.connectorInfo.capacity)?.Resource ?? 0)
    .reduce((sum, cost) => sum + cost, 0);
}

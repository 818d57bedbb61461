// A video stream over IP travels through two ports of a card at once, so that the picture stays when one cable fails.
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { isLinked } from './inputGroups';

type Port = Pick<InterfaceRecord, 'interfaceId' | 'interfaceIdObj' | 'type' | 'auxiliaryInfo' | 'netInfo'> &
  Partial<Pick<InterfaceRecord, 'linkInfo'>>;

const { backup, copy } = ConnectorBackupRole;
const placeOf = ({ interfaceIdObj }: Port) => interfaceIdObj.connectorId;
const infoOf = ({ auxiliaryInfo }: Port) => auxiliaryInfo.connectorInfo;

const isSecondary = (port: Port) => infoOf(port).workMode === backup || infoOf(port).workMode === copy;

/**
 * Lists the ports of the same kind on the same card, in their order. Inputs that other devices share with this one may
 * name slots of those.
 */
const listNeighbours = <Item extends Port>(port: Port, interfaces: readonly Item[]) =>
  interfaces
    .filter(
      (one) => one.type === port.type && one.interfaceIdObj.slotId === port.interfaceIdObj.slotId && !isLinked(one),
    )
    .toSorted((a, b) => placeOf(a) - placeOf(b));

/** Finds the port that carries the same stream as a main one. It names the main one, or comes right after it. */
export function findBackupInterface<Item extends Port>(main: Port, interfaces: readonly Item[]): Item | undefined {
  const neighbours = listNeighbours(main, interfaces);
  const named = neighbours.find(
    (port) => infoOf(port).workMode === copy && infoOf(port).copyInfo?.id === main.interfaceId,
  );
  const next = neighbours.find((port) => placeOf(port) > placeOf(main));
  return named ?? (next && infoOf(next).workMode === backup ? next : undefined);
}

/** Finds both ports of a stream, whichever of them was chosen. */
export function findStreamPorts<Item extends Port>(chosen: Item, interfaces: readonly Item[]) {
  const main = isSecondary(chosen)
    ? listNeighbours(chosen, interfaces).find(
        (port) => findBackupInterface(port, interfaces)?.interfaceId === chosen.interfaceId,
      )
    : undefined;
  const mainInterface = main ?? chosen;
  return { mainInterface, backupInterface: findBackupInterface(mainInterface, interfaces) };
}

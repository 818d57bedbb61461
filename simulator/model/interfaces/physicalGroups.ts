import { ConnectorBackupRole } from '../../../web/veskos/foundation/enums/deviceData';
import type { InterfaceRecord, PhysicalGroup } from '../../../web/veskos/foundation/types/interface';
import { isInput } from './lookups';

/** The groups of connectors that share one bandwidth. A backup copy never leads its group. */
export function listPhysicalGroups(interfaces: InterfaceRecord[]): PhysicalGroup[] {
  const groups = new Map<number, InterfaceRecord[]>();
  for (const record of interfaces) {
    const { physicalGroupId } = record.auxiliaryInfo.group;
    groups.set(physicalGroupId, [...(groups.get(physicalGroupId) ?? []), record]);
  }
  return [...groups].map(([physicalGroupId, members]) => {
    const isCopy = ({ auxiliaryInfo }: InterfaceRecord) =>
      auxiliaryInfo.connectorInfo.workMode === ConnectorBackupRole.copy;
    const main = members.find((record) => !isCopy(record)) ?? members[0];
    return {
      physicalGroupId,
      mainInterfaceId: main?.interfaceId ?? physicalGroupId,
      connectors: members.map(({ interfaceIdObj: { slotId, connectorId } }) => ({
        slot: slotId,
        connector: connectorId,
      })),
    };
  });
}

/** The entries for whole groups: a timing is set for all inputs of a group, whichever of them is named. */
export const toWholeGroups = <Entry extends { interfaceId: number }>(
  interfaces: readonly InterfaceRecord[],
  entries: readonly Entry[],
): Entry[] =>
  entries.flatMap((entry) => {
    const named = interfaces.find(({ interfaceId }) => interfaceId === entry.interfaceId);
    const members = interfaces.filter(
      (one) =>
        isInput(one) &&
        one !== named &&
        one.auxiliaryInfo.group.physicalGroupId === named?.auxiliaryInfo.group.physicalGroupId,
    );
    return [entry, ...members.map(({ interfaceId }) => ({ ...entry, interfaceId }))];
  });

import { ConnectorBackupRole } from '../../../web/veskos/foundation/enums/deviceData';
import type { InterfaceRecord, PhysicalGroup } from '../../../web/veskos/foundation/types/interface';

/** The connectors that share one bandwidth. A copy never leads its group. */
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

import { ConnectorBackupRole, ConnectorCapacity } from '../../../web/veskos/foundation/enums/deviceData';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';

type ConnectorInfo = InterfaceRecord['auxiliaryInfo']['connectorInfo'];

interface Wiring {
  name: string;
  connector?: Partial<ConnectorInfo>;
  /** The connector that it shares its bandwidth with. */
  groupOf?: number;
}

const copyOf = (id: number): Wiring => ({
  name: `Copy of ${id}`,
  connector: { workMode: ConnectorBackupRole.copy, copyInfo: { id } },
  groupOf: id,
});

/** Each kind of output that the show does not have, by interface id. */
const OUTPUTS: Record<number, Wiring> = {
  101: { name: 'Top left' },
  102: { name: 'Top right' },
  103: { name: 'Bottom left' },
  104: { name: 'Bottom right' },
  105: { name: 'Upper projector' },
  106: { name: 'Lower projector' },
  109: { name: 'Single link', connector: { capacity: ConnectorCapacity.SL } },
  110: { name: 'Dual link', connector: { capacity: ConnectorCapacity.DL } },
  111: { name: 'Group' },
  112: copyOf(111),
  117: { name: 'Colour 1' },
  118: { name: 'Colour 2' },
  120: { name: 'Split', connector: { workMode: ConnectorBackupRole.Split } },
  161: { name: 'Stream' },
  162: copyOf(161),
};

export function wireMachineRoom(interfaces: InterfaceRecord[]): void {
  for (const record of interfaces) {
    const wiring = OUTPUTS[record.interfaceId];
    if (!wiring) continue;
    record.general.name = wiring.name;
    Object.assign(record.auxiliaryInfo.connectorInfo, wiring.connector);
    if (wiring.groupOf !== undefined) record.auxiliaryInfo.group.physicalGroupId = wiring.groupOf;
  }
}

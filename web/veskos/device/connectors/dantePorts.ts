import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { isDanteInterface } from './interfaceState';
import { getInterfaceWorkMode } from './interfaceWorkMode';

/** The two network ports of a device's Dante module. */
export interface DantePorts {
  main: InterfaceRecord;
  backDanteInfo: InterfaceRecord | undefined;
}

/** Finds the Dante ports. Gives nothing for a device without Dante. The second port may be missing. */
export function findDantePorts(sn: string, interfaces = readDeviceInterfaceList(sn)): DantePorts | undefined {
  const ports = interfaces.filter(isDanteInterface);
  const main = ports.find((port) => getInterfaceWorkMode(sn, port) === ConnectorBackupRole.main) ?? ports[0];
  return main && { main, backDanteInfo: ports.find((port) => port !== main) };
}

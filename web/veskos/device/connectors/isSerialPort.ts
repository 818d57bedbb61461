import { InterfaceType } from '../../foundation/enums/interface';
import type { InterfaceRecord } from '../../foundation/types/interface';

/** Whether a connector sends commands to other equipment, such as projectors and curtains. */
export const isSerialPort = ({ auxiliaryInfo }: Pick<InterfaceRecord, 'auxiliaryInfo'>) =>
  [InterfaceType.RS232, InterfaceType.RS485].includes(auxiliaryInfo.connectorInfo.type);

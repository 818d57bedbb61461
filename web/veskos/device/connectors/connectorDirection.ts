import { InterfaceCategory } from '../../foundation/enums/interface';
import type { InterfaceRecord } from '../../foundation/types/interface';

type Connector = Pick<InterfaceRecord, 'auxiliaryInfo'>;

/** Whether a picture comes in through a connector. */
export const isInputConnector = ({ auxiliaryInfo }: Connector) =>
  auxiliaryInfo.connectorInfo.interfaceType === InterfaceCategory.Input;

/** Whether a connector sends the picture of a screen. */
export const isOutputConnector = ({ auxiliaryInfo }: Connector) =>
  auxiliaryInfo.connectorInfo.interfaceType === InterfaceCategory.Output;

import { findInterface } from '../../device/timing/connectorLabel';
import { InterfaceType } from '../../foundation/enums/interface';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { ScreenRecord } from '../../foundation/types/screenRecord';

/** The value of `IsAloneView` in the description of a card whose connectors are set one by one. */
const ALONE = 1;

/** The first connector of a screen that is known, which stands for all of them in questions of colour. */
export const getFirstConnector = ({ mosaic }: Pick<ScreenRecord, 'mosaic'>): InterfaceRecord | undefined =>
  mosaic.outputs.flatMap(({ sn, interfaceId }) => findInterface(sn, interfaceId) ?? [])[0];

/** Whether a screen has colours as a whole. A stream over 100G fibre does, even where each connector has its own. */
export function hasScreenColours(screen: ScreenRecord): boolean {
  const first = getFirstConnector(screen);
  if (!first) return true;
  const { subCardModelId, type } = first.auxiliaryInfo.connectorInfo;
  const card = readDeviceXml(first.sn)?.subcard(subCardModelId);
  return card?.number('OutputFunctionRelation.ColorSpace.IsAloneView') !== ALONE || type === InterfaceType.Fiber_100G;
}

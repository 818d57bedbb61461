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

/** Whether the card of a screen's outputs has HDCP and colours for each connector, and not for the screen. */
export function getOutputFunctionRelation(screen: Pick<ScreenRecord, 'mosaic'>) {
  const first = getFirstConnector(screen);
  const relation =
    first &&
    readDeviceXml(first.sn)?.subcard(first.auxiliaryInfo.connectorInfo.subCardModelId)?.child('OutputFunctionRelation');
  return {
    hdcpAloneSetting: relation?.number('HDCP.IsAloneView') === ALONE,
    colorSpaceAloneSetting: relation?.number('ColorSpace.IsAloneView') === ALONE,
  };
}

/** Whether a screen has colours as a whole. A stream over 100G fibre does, even where each connector has its own. */
export const hasScreenColours = (screen: ScreenRecord): boolean =>
  !getOutputFunctionRelation(screen).colorSpaceAloneSetting ||
  getFirstConnector(screen)?.auxiliaryInfo.connectorInfo.type === InterfaceType.Fiber_100G;

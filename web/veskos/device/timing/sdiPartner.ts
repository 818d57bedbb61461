import { BoardModelId } from '../../foundation/enums/device';
import { InterfaceType, LinkState } from '../../foundation/enums/interface';
import { readDeviceBaseInfo, readDeviceInterfaceList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { DeviceInterface } from '../settings/interfaceSetting';

/** Finds the 12G-SDI connector that sends the same picture as another connector of its card, if the card has one. */
export function findSdi12gBackupPartner(record: DeviceInterface): DeviceInterface | undefined {
  const { sn, interfaceIdObj, auxiliaryInfo } = record;
  const { subCardModelId, capacity } = auxiliaryInfo.connectorInfo;
  const partner = readDeviceXml(sn)
    ?.subcard(subCardModelId)
    ?.find('Connectors.DeviceMode', readDeviceBaseInfo(sn)?.mode?.workMode)
    ?.find('Capacitys.Capacity', capacity)
    ?.list('Connector')
    .find(
      (connector) =>
        connector.number('Type') === InterfaceType.SDI_12G &&
        connector.number('BackupPos') === interfaceIdObj.connectorId,
    );
  const position = partner?.number('Position');
  const found =
    position !== undefined &&
    readDeviceInterfaceList(sn).find(
      ({ modelId, interfaceIdObj: place }) =>
        modelId === BoardModelId._31045 && place.slotId === interfaceIdObj.slotId && place.connectorId === position,
    );
  return found ? { ...found, sn } : undefined;
}

const SILENT_STATES: readonly LinkState[] = [LinkState.superLoadLink, LinkState.superLoadNoLink];

/** Whether a connector sends nothing, because the timing is too much for it. */
export const isSilent = ({ linkState }: DeviceInterface) => SILENT_STATES.includes(linkState);

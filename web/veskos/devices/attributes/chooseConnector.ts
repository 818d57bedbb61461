import { resolveInterfaceSettingAction } from '../../device/connectors/interfaceSettingAction';
import { DeviceTreeClickEvent } from '../../foundation/enums/interface';
import { readDeviceInterfaceList, readDeviceSubcardList } from '../../foundation/stores/readDeviceSections';
import { lastDeviceClickAtom } from './deviceClick';

interface ConnectorClick {
  type: DeviceTreeClickEvent;
  payload: { interfaceId: number };
}

/** Opens the settings of a connector. Those of some kinds differ from the rest. */
export function chooseConnector(sn: string, { type, payload: { interfaceId } }: ConnectorClick): void {
  const interfaceList = readDeviceInterfaceList(sn);
  const interfaceInfo = interfaceList.find((one) => one.interfaceId === interfaceId);
  const deviceData = { subcards: [...readDeviceSubcardList(sn)] };
  const isUsual = type === DeviceTreeClickEvent.clickInterface && interfaceInfo !== undefined;
  const action = isUsual ? resolveInterfaceSettingAction({ interfaceInfo, deviceData, interfaceList }) : {};
  const slotId = action.type === undefined ? undefined : interfaceInfo?.slotId;
  lastDeviceClickAtom.set({
    type: action.type ?? type,
    payload: { sn, interfaceId, ...(slotId !== undefined && { slotId }) },
  });
}

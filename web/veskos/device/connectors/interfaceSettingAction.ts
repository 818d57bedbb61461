import { DeviceTreeClickEvent, InterfaceCategory, InterfaceType } from '../../foundation/enums/interface';
import type { DeviceRecord } from '../../foundation/types/device';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { isDanteInterface } from './interfaceState';
import { isSerialPort } from './isSerialPort';

const kindOf = ({ auxiliaryInfo }: Pick<InterfaceRecord, 'auxiliaryInfo'>) => {
  const { interfaceType, type } = auxiliaryInfo.connectorInfo;
  return { category: interfaceType, type };
};

interface Question {
  interfaceList: readonly InterfaceRecord[];
  interfaceInfo: InterfaceRecord;
  deviceData: Pick<DeviceRecord, 'subcards'>;
}

/** Lists the outputs of the SDI matrix: the 12G-SDI outputs on an AUX card, each of which can show another source. */
export const listSdiMatrix = (interfaces: readonly InterfaceRecord[]) =>
  interfaces.filter(
    (one) => kindOf(one).category === InterfaceCategory.AUX && kindOf(one).type === InterfaceType.SDI_12G,
  );

/** Finds which settings a connector has, where these are of another kind than usual. Gives nothing for all others. */
export function resolveInterfaceSettingAction({ interfaceList, interfaceInfo, deviceData }: Question) {
  const { category, type } = kindOf(interfaceInfo);
  const connectors = deviceData.subcards.flatMap((card) => card.connectors ?? []);
  if (isDanteInterface(interfaceInfo)) {
    const backDanteInfo = connectors.find(
      (one) => one.interfaceId !== interfaceInfo.interfaceId && isDanteInterface(one),
    );
    return { type: DeviceTreeClickEvent.clickDanteSetting, payload: { ...interfaceInfo, backDanteInfo } };
  }
  if (category === InterfaceCategory.MVR && type === InterfaceType.HDMI_2_0) {
    const isMvr = (one: Pick<InterfaceRecord, 'auxiliaryInfo'>) => kindOf(one).category === InterfaceCategory.MVR;
    const card = deviceData.subcards.find((one) => one.connectors?.some(isMvr));
    return {
      type: DeviceTreeClickEvent.clickMvrSetting,
      payload: card && { ...card, connectors: card.connectors?.filter(isMvr) },
    };
  }
  if (category === InterfaceCategory.AUX && type === InterfaceType.SDI_12G) {
    const newInterfaceInfo = listSdiMatrix(interfaceList);
    if (newInterfaceInfo.length === 0) return { noSDIMatrixSetting: true };
    return { type: DeviceTreeClickEvent.clickSDIMatrixSetting, payload: interfaceInfo, newInterfaceInfo };
  }
  if (isSerialPort(interfaceInfo)) return { type: DeviceTreeClickEvent.clickComSetting, payload: interfaceInfo };
  return {};
}

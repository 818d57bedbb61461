import type { RequestOptions } from '../../api/client/send';
import { isSuccess, type ServiceReply } from '../../api/client/serviceReply';
import { getInterfaceListDetail } from '../../api/endpoints/interfaceFiles';
import { InterfaceType } from '../../foundation/enums/interface';
import { DpSwingMode, HdmiDriverMode, HdmiOutputMode } from '../../foundation/enums/ports';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { InterfaceDriverDetail, InterfaceRecord } from '../../foundation/types/interface';
import { getInterfaceFamily } from './interfaceFamily';

type Output = OnDevice<Pick<InterfaceRecord, 'type' | 'modelId'>>;

/** Tells which driver the card of an output lets an operator set, if any. */
export function findDriverFamily({ sn, type, modelId }: Output): 'hdmi' | 'dp' | undefined {
  const connector = readDeviceXml(sn)?.subcard(modelId)?.connectorType(type);
  const family = type === InterfaceType.HDMI_AUX_1_3 ? undefined : getInterfaceFamily(type);
  // The descriptions spell this flag with a small letter.
  if (family === 'HDMI') return connector?.number('HDMIOutputMode.support') === OnOff.on ? 'hdmi' : undefined;
  return family === 'DP' && connector?.supports('DriverSetting') ? 'dp' : undefined;
}

/** The drivers as they leave the factory. Some devices tell of them only once something has been set. */
export const FACTORY_HDMI = {
  outputMode: HdmiOutputMode.AUTO,
  mode: HdmiDriverMode.NORMAL,
  deEmphasisLevel: 0,
  swingLevel: 0,
  resistanceLevel: 0,
};
export const FACTORY_DP = { mode: DpSwingMode.AUTO, preEmphasisLevel: '0' };

/** Gives the drivers that an output has by the answer of its device. */
export function toDriverDetail(output: Output, told: InterfaceDriverDetail): InterfaceDriverDetail {
  const family = findDriverFamily(output);
  return {
    hdmiOutputDriver: told.hdmiOutputDriver ?? (family === 'hdmi' ? FACTORY_HDMI : undefined),
    dpOutputDriver: told.dpOutputDriver ?? (family === 'dp' ? FACTORY_DP : undefined),
  };
}

/** Asks for the drivers of one output. Gives them by its id, and nothing of one that the device lacks. */
export async function readDriverDetail(
  sn: string,
  interfaceId: number,
  controls?: Pick<RequestOptions, 'isRoutine' | 'timeoutMs'>,
): Promise<ServiceReply<Record<number, InterfaceDriverDetail>>> {
  const reply = await getInterfaceListDetail({ interfaceId }, { sn, ...controls });
  if (!isSuccess(reply)) return reply;
  const output = reply.data.find((one) => one.interfaceId === interfaceId);
  return { ...reply, data: output ? { [interfaceId]: toDriverDetail({ ...output, sn }, output) } : {} };
}

import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import { GlobalInstances } from '../../../foundation/instances/globalInstances';
import { reportLogger } from '../../../foundation/logging/logger';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { PageReport } from '../../../foundation/types/pageReport';

type NameReport = PageReport<{ deviceName?: string; general?: { name?: string } }>;

export const deviceBaseInfoNameHandlers = {
  [DeviceReportTag.renameDeviceTag]({ tag, protocolHeader, protocolData }: NameReport): void {
    const sn = protocolHeader?.sn;
    reportLogger.info('设备基础信息名称上报TAG', {
      tag: tag ?? DeviceReportTag.renameDeviceTag,
      sn,
      protocolData: JSON.stringify(protocolData),
    });
    const deviceName = protocolData?.deviceName ?? protocolData?.general?.name;
    if (deviceName !== undefined) updateDeviceBaseInfoName({ sn, deviceName });
  },
};

export function updateDeviceBaseInfoName({ sn, deviceName }: { sn?: string; deviceName: string }): void {
  if (!sn) return;
  const manager = GlobalInstances.getInstance().findDeviceManager();
  const baseInfo = manager?.getDeviceStoreByKey(sn, DeviceStoreKey.baseInfo);
  if (!baseInfo) return;
  // The record holds the name twice.
  const general = { ...baseInfo.general, name: deviceName };
  manager?.updateDeviceStoreByKey(sn, DeviceStoreKey.baseInfo, { ...baseInfo, deviceName, general });
}

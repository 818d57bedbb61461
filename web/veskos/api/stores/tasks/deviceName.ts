/*
 * Brings a name reported by a device into its stored base information. The handler is kept under
 * its report tag and leaves the writing to the function below, which can also be called directly.
 */
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import { reportLogger } from '../../../foundation/logging/logger';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { currentDeviceManager } from '../../../foundation/stores/readDeviceSections';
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
    // The flat name wins over the nested one. An empty string counts as a name and is written.
    const deviceName = protocolData?.deviceName ?? protocolData?.general?.name;
    if (deviceName !== undefined) updateDeviceBaseInfoName({ sn, deviceName });
  },
};

/**
 * Does nothing without a serial number or a device manager. A device without base information
 * stays without it.
 */
export function updateDeviceBaseInfoName({ sn, deviceName }: { sn?: string; deviceName: string }): void {
  if (!sn) return;
  // The name is changed in both places that the record has for it.
  currentDeviceManager()?.changeDeviceSection(
    sn,
    DeviceStoreKey.baseInfo,
    (old) => old && { ...old, deviceName, general: { ...old.general, name: deviceName } },
  );
}

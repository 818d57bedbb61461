import { DeviceTreeClickEvent, InterfaceCategory, InterfaceType } from '../../foundation/enums/interface';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { isSerialPort } from './isSerialPort';

const isOfKind = (record: InterfaceRecord, category: InterfaceCategory, type: InterfaceType) =>
  record.auxiliaryInfo.connectorInfo.interfaceType === category && record.auxiliaryInfo.connectorInfo.type === type;

/** Whether an output is of the SDI matrix: a 12G-SDI output on an AUX card, which can show another source. */
export const isOfSdiMatrix = (record: InterfaceRecord) =>
  isOfKind(record, InterfaceCategory.AUX, InterfaceType.SDI_12G);

/** Finds which settings a connector has, where these are of another kind than usual. Gives nothing for all others. */
export function findSpecialSettings(record: InterfaceRecord): DeviceTreeClickEvent | undefined {
  if (isOfKind(record, InterfaceCategory.MVR, InterfaceType.HDMI_2_0)) return DeviceTreeClickEvent.clickMvrSetting;
  if (isOfSdiMatrix(record)) return DeviceTreeClickEvent.clickSDIMatrixSetting;
  return isSerialPort(record) ? DeviceTreeClickEvent.clickComSetting : undefined;
}

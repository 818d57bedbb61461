import { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import type { DeviceRecord } from '../../web/veskos/foundation/types/device';
import { Refusal, type SendReport } from './endpoint';
import { type DeviceState, type ServiceState, toDeviceRecord } from './state';
import { type Change, transact } from './transact';

/** What happens to a device without the console asking: it leaves the network, comes back, gets busy or free. */
export type DeviceCondition = Partial<Pick<DeviceRecord, 'online' | 'status' | 'subStatus'>>;

/** A report that answers no request carries 0. The console throws some reports with -1 away. */
const UNASKED = { seq: 0, source: '' };

export function changeCondition(
  state: ServiceState,
  sn: string,
  { online, status, subStatus = [] }: DeviceCondition,
): Change {
  return transact(state, UNASKED, (draft, report) => {
    const device = Object.hasOwn(draft.devices, sn) ? draft.devices[sn] : undefined;
    if (!device) throw new Refusal(`no device ${sn}`);
    if (online !== undefined) device.baseInfo.online = online;
    if (status !== undefined) {
      Object.assign(device.baseInfo, { status, subStatus });
      reportStatus(device, report);
    }
    report(device, DeviceReportTag.tag050106, toDeviceRecord(device));
  });
}

function reportStatus(device: DeviceState, report: SendReport): void {
  const { sn, status, subStatus } = device.baseInfo;
  report(device, DeviceReportTag.BLOCK_STATUS_TAG, { sn, status, subStatus });
  report(device, DeviceReportTag.tag050107, { deviceStatus: status, deviceSubStatus: subStatus, progress: 0, status });
}

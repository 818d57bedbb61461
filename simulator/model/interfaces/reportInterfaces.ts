import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { DeviceState } from '../state';
import type { Step } from '../transact';

/** Reports all interfaces, after a change that has no report of its own. */
export function reportInterfaces({ report }: Step, device: DeviceState): void {
  report(device, DeviceReportTag.interfaceTag, device.interfaceList);
}

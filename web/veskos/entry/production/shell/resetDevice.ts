import { sendOnce } from '../../../api/changes/confirmChange';
import { type Failure, failedReply, unansweredReply } from '../../../api/client/serviceReply';
import { postNodeFactoryReset } from '../../../api/endpoints/maintenance';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { listenToServiceReports } from '../../../device/reports/reportBus';
import { DEFAULT_NODE_ID } from '../../../foundation/config/pageKeys';
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import { FactoryResetStatus, RestoreRetainMode } from '../../../foundation/enums/tasks';
import type { DeviceRecord } from '../../../foundation/types/device';
import type { PageReport } from '../../../foundation/types/pageReport';

const LONGEST_RESET_MS = 120_000;

/**
 * Resets all that a device has kept. Its answer only says that it has begun, so this waits until it reports the end, or
 * has left its project, as it does with its reset. A report may get lost.
 */
export async function resetDevice({ sn, nodeId = DEFAULT_NODE_ID }: DeviceRecord): Promise<Failure | undefined> {
  let end = (_outcome?: Failure) => {};
  const ended = new Promise<Failure | undefined>((resolve) => {
    end = resolve;
  });
  const limit = setTimeout(() => end(unansweredReply()), LONGEST_RESET_MS);
  const stopListening = listenToServiceReports({
    [DeviceReportTag.factoryResetProgressTag]: ({
      protocolHeader,
      protocolData,
    }: PageReport<{ status?: FactoryResetStatus }>) => {
      if (protocolHeader?.sn !== sn) return;
      if (protocolData?.status === FactoryResetStatus.success) end();
      if (protocolData?.status === FactoryResetStatus.failed) end(failedReply());
    },
  });
  const stopWatching = useDeviceListStore.subscribe(({ allDeviceList }) => {
    if (allDeviceList.find((device) => device.sn === sn)?.projectInfo.identify === '') end();
  });
  const refusal = await sendOnce(postNodeFactoryReset({ nodeId, mode: RestoreRetainMode.CLEAR_ALL }, { sn }));
  // A device that is already erasing may leave without an answer.
  const failure = refusal && !refusal.isInDoubt ? refusal : await ended;
  clearTimeout(limit);
  stopListening();
  stopWatching();
  return failure;
}

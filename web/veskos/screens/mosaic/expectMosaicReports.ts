import { isOwnReport, listenToReports } from '../../device/reports/reportBus';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { rereadScreens } from '../model/loadScreens';

const REPORT_WAIT_MS = 1000;

/**
 * Waits for the devices' reports of a change of outputs. It has to be called before the request leaves, since a report
 * may overtake the reply.
 */
export function expectMosaicReports(snList: readonly string[], seq: number) {
  const missing = new Set(snList);
  let onComplete = () => {};
  const stop = listenToReports({
    [DeviceReportTag.screenMosaicTag]({ protocolHeader: header }) {
      if (isOwnReport(header) && header.seq === seq) missing.delete(header.sn);
      if (missing.size === 0) onComplete();
    },
  });

  /** Ends when the stores have the outcome. A device whose report does not come is read. */
  async function untilStored(): Promise<void> {
    if (missing.size === 0) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    await new Promise<void>((resolve) => {
      onComplete = resolve;
      timer = setTimeout(resolve, REPORT_WAIT_MS);
    });
    clearTimeout(timer);
    await Promise.all([...missing].map(rereadScreens));
  }

  return { untilStored, stop };
}

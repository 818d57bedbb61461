import { isOwnReport, type SignedReport } from '../../device/reports/reportBus';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { rereadScreens } from '../model/loadScreens';

/** How long the hand must have rested. */
const REST_MS = 500;

const rereads = new Map<string, ReturnType<typeof setTimeout>>();

/**
 * For a setting with a slider, which would jump back on the echo of an earlier request. The later request may be
 * refused or be about another screen, so the device is read again once the hand rests.
 */
export const unlessOvertaken =
  <Report extends SignedReport<unknown>>(handle: (report: Report) => void) =>
  (report: Report): void => {
    const { tag, protocolHeader: header } = report;
    if (isOwnReport(header) && tagSequence.isStale(tag, header.seq)) rereadLater(header.sn);
    else handle(report);
  };

export function cancelRereads(): void {
  for (const timer of rereads.values()) clearTimeout(timer);
  rereads.clear();
}

function rereadLater(sn: string): void {
  clearTimeout(rereads.get(sn));
  const reread = () => {
    rereads.delete(sn);
    void rereadScreens(sn);
  };
  rereads.set(sn, setTimeout(reread, REST_MS));
}

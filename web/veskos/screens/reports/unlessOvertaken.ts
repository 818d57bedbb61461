import { isOwnReport, type SignedReport } from '../../device/reports/reportBus';
import { tagSequence } from '../../foundation/ids/tagSequence';

/**
 * Skips the echo of a request that a later one has overtaken, because a slider would jump back by it. The later request
 * may be refused or be about another screen: the reading that follows all reports brings that out.
 */
export const unlessOvertaken =
  <Report extends SignedReport<unknown>>(handle: (report: Report) => void) =>
  (report: Report): void => {
    const { tag, protocolHeader: header } = report;
    if (!isOwnReport(header) || !tagSequence.isStale(tag, header.seq)) handle(report);
  };

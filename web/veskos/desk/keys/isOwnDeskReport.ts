import { ConsoleType } from '../../foundation/enums/deskConfig';
import type { PageReport } from '../../foundation/types/pageReport';

/**
 * Whether a report is about this desk. A small console has its own, under its serial number. Every other desk is that
 * of the service, whose reports may name none.
 */
export function isOwnDeskReport(
  consoleType: ConsoleType | undefined,
  report: PageReport | undefined,
  sn: string | undefined,
  boundMiniSns: readonly string[] = [],
): boolean {
  if (!report) return false;
  const reporter = report.protocolHeader?.sn;
  if (consoleType === ConsoleType.orlanmini) return Boolean(reporter) && reporter === sn;
  return !reporter || !boundMiniSns.includes(reporter);
}

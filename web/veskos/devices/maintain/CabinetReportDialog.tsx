import { InfoDialog } from '../../foundation/ui/InfoDialog';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { CabinetReport } from './boxMaintainPresenter';

/** The dialog that says how an operation on cabinets has ended. */
export function CabinetReportDialog({ report, onClose }: { report: CabinetReport; onClose(): void }) {
  const formatMessage = useFormatMessage();
  const { successNum, failNum, reasons } = report;
  return (
    <InfoDialog titleId="cabinet-upgrade-info-title" onClose={onClose}>
      <p className="cabinet-report">{formatMessage({ id: 'cabinet-upgrade-info' }, { successNum, failNum })}</p>
      {reasons.map((reason) => (
        <p key={reason}>{reason}</p>
      ))}
    </InfoDialog>
  );
}

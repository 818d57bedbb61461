import { useEffect } from 'react';
import { toast } from '../../../../kit/toast/toast';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { WholeLogExportStatus } from '../../../foundation/enums/tasks';
import { formatMessage } from '../../../foundation/messages/lookup';

/** Says once how the log export of this console has ended, on whatever page the operator is by then. */
export function useLogExportResult(): void {
  const status = useDeviceDataStore((data) => data.deviceLogExportTotalProgressData?.status);
  useEffect(() => {
    if (status === undefined) return;
    if (status === WholeLogExportStatus.finished) toast.success(formatMessage({ id: 'log-export-success' }));
    else toast.error(formatMessage({ id: 'log-export-fail' }));
    useDeviceDataStore.setState({ deviceLogExportTotalProgressData: undefined });
  }, [status]);
}

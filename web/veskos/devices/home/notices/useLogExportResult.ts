import { useEffect } from 'react';
import { toast } from '../../../../kit/toast/toast';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { WholeLogExportStatus } from '../../../foundation/enums/tasks';
import { formatMessage } from '../../../foundation/messages/lookup';

/** Says once how the log export of this console has ended, on whatever page the operator is by then. */
export function useLogExportResult(): void {
  const result = useDeviceDataStore((data) => data.deviceLogExportTotalProgressData);
  useEffect(() => {
    if (!result) return;
    if (result.status === WholeLogExportStatus.finished) toast.success(formatMessage({ id: 'log-export-success' }));
    else toast.error([formatMessage({ id: 'log-export-fail' }), result.reason].filter(Boolean).join(' '));
    useDeviceDataStore.setState({ deviceLogExportTotalProgressData: undefined });
  }, [result]);
}

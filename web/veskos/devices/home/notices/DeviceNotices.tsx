import { useEffect, useState } from 'react';
import { toast } from '../../../../kit/toast/toast';
import { listenToServiceReports } from '../../../device/reports/reportBus';
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import { LayerModeSwitchResult } from '../../../foundation/enums/tasks';
import { colon } from '../../../foundation/messages/colon';
import { formatMessage } from '../../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import type { LayerModeProgress } from '../../../foundation/types/deviceMaintenance';
import type { PageReport } from '../../../foundation/types/pageReport';
import { DiagnosticsDialog } from './DiagnosticsDialog';
import { useClearGray } from './useClearGray';
import { type ConfigShareEvent, useConfigShareNotify } from './useConfigShareNotify';
import { useLogExportResult } from './useLogExportResult';
import { useSelfTestAlert } from './useSelfTestAlert';

/** Tells the operator of what devices report by themselves, on whatever page that is. */
export function DeviceNotices() {
  const [checkedSn, showDetails] = useState<string>();
  const notifyConfigShare = useConfigShareNotify();
  useClearGray();
  useSelfTestAlert(showDetails);
  useLogExportResult();
  useEffect(
    () =>
      listenToServiceReports({
        [DeviceReportTag.sharedConfigTag]: ({ protocolData }: PageReport<ConfigShareEvent>) =>
          protocolData && notifyConfigShare(protocolData),
        [DeviceReportTag.layerModeSwitchTag]: tellLayerModeResult,
      }),
    [notifyConfigShare],
  );
  return checkedSn && <DiagnosticsDialog sn={checkedSn} onClose={() => showDetails(undefined)} />;
}

/**
 * Tells whether a device has taken a new layer specification. It answers the request at once, and has the specification
 * or not only after a restart.
 */
function tellLayerModeResult({ protocolHeader, protocolData }: PageReport<LayerModeProgress>): void {
  const name = readDeviceBaseInfo(protocolHeader?.sn ?? '')?.deviceName;
  if (!name || !protocolData?.result) return;
  const hasFailed = protocolData.result === LayerModeSwitchResult.switchFailed;
  const text = `${name}${colon()}${formatMessage({ id: hasFailed ? 'layer-mode-error' : 'layer-mode-success' })}`;
  if (hasFailed) toast.error(text);
  else toast.success(text);
}

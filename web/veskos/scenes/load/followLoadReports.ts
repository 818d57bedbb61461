import { listenToReports, type SignedReport } from '../../device/reports/reportBus';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { listLoads } from './PresetLoad';

/** Hands the reports of this page's loads to them. Gives the function that ends it. */
export const followLoadReports = () =>
  listenToReports({
    [Tag.presetApplyTag]: feedLoad,
    [Tag.scenePlayTag]: feedLoad,
    [Tag.screenTakeTag]: feedLoad,
    [Tag.deviceBaseInfoTag]: feedLoad,
    [Tag.layerListTag]: feedLoad,
    [Tag.BLOCK_STATUS_TAG]: onStatus,
  });

/** Hands a report to the load that it is about. */
function feedLoad({ protocolHeader: header, tag }: SignedReport<unknown>): void {
  const load = listLoads().find((one) => one.owns(header));
  load?.observeReport(header.sn, { hasLayers: tag === Tag.layerListTag });
  if (tag === Tag.screenTakeTag) load?.noteTake(header.sn);
}

function onStatus({ protocolHeader, protocolData }: SignedReport<{ status?: DeviceBusinessState }>): void {
  const { status = DeviceBusinessState.businessFree } = protocolData;
  for (const load of listLoads()) load.observeLocalDeviceStatus(protocolHeader, status);
}

import { atEnd } from '../../api/stores/owners';
import { listenToReports, type SignedReport } from '../../device/reports/reportBus';
import { holdRereadsWhile } from '../../device/reread/drawnAhead';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { stopAll } from '../../foundation/utils/stopAll';
import { sceneLoadScheduler } from './SceneLoadScheduler';

type Report = SignedReport<unknown>;

/** Hands the reports of this page's running load to it. Gives the function that ends it. */
export const followLoadReports = () =>
  stopAll(
    listenToReports({
      [Tag.presetApplyTag]: feedIntent,
      [Tag.scenePlayTag]: feedIntent,
      [Tag.screenTakeTag]: feedIntent,
      [Tag.deviceBaseInfoTag]: feedIntent,
      [Tag.layerListTag]: feedIntent,
      [Tag.BLOCK_STATUS_TAG]: onStatus,
    }),
    holdRereadsWhile((sn) => sceneLoadScheduler.latestIntent?.devices.has(sn) ?? false),
    // Without a connection no report will come. The next one reads everything again.
    atEnd('connection', () => sceneLoadScheduler.abortLocalIntent()),
    atEnd('project', () => sceneLoadScheduler.abortLocalIntent()),
    () => sceneLoadScheduler.abortLocalIntent(),
  );

/** Hands a report to the running load, if it is about that. */
function feedIntent({ protocolHeader: header, tag }: Report): void {
  const intent = sceneLoadScheduler.latestIntent;
  if (!intent?.owns(header)) return;
  intent.observeReport(header.sn, { hasLayers: tag === Tag.layerListTag });
  if (tag === Tag.screenTakeTag) intent.noteTake(header.sn);
}

function onStatus({ protocolHeader, protocolData }: SignedReport<{ status?: DeviceBusinessState }>): void {
  const { status = DeviceBusinessState.businessFree } = protocolData;
  sceneLoadScheduler.latestIntent?.observeLocalDeviceStatus(protocolHeader, status);
}

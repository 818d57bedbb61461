import * as v from 'valibot';
import { between, id } from '../../api/contract/fields';
import { useDeviceDataStore } from '../../api/stores/deviceData';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import {
  onDeviceUpgradeProgressPush,
  onFactoryResetProgressPush,
  onLogExportProgressPush,
} from '../../api/stores/taskProgress';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { TransferStatus } from '../../foundation/enums/tasks';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { ProjectImportProgress } from '../../foundation/types/deviceMaintenance';
import type { PageReport } from '../../foundation/types/pageReport';
import { deviceManager } from '../core/DeviceManager';
import { putItems } from './listChanges';
import { type BodySchema, readBody, wholeRecord, withBody } from './readReport';
import type { ServiceReportHandlers } from './reportBus';

const percent = between(0, 100);

const checked =
  <Body>(schema: BodySchema<Body>, handle: (report: PageReport<Body>) => void) =>
  (report: PageReport): void => {
    const protocolData = readBody(schema, report);
    if (protocolData !== undefined) handle({ ...report, protocolData });
  };

/**
 * Stores how far the import of a project has come. An import is followed if it began while its device was on display,
 * and then to its end, also after the operator has left the device.
 */
function onProjectImportProgress(progress: ProjectImportProgress, sn: string): void {
  const { deviceDataModel, deviceProjectImportProgressInfo: entries } = useDeviceDataStore.getState();
  if (sn !== deviceDataModel?.sn && !entries.some((entry) => entry.sn === sn)) return;
  // The import has brought another topology, so the port that was being wired is not what it was.
  if (sn === deviceDataModel?.sn && progress.state !== TransferStatus.ongoing) {
    useLedScreenStore.getState().setSelectNetworkRow(undefined);
  }
  useDeviceDataStore.setState({ deviceProjectImportProgressInfo: putItems(entries, 'sn', [{ ...progress, sn }]) });
}

/** Handlers for the progress of long work, such as an upgrade. It may also run on devices outside the open project. */
export const progressReportHandlers: ServiceReportHandlers = {
  [Tag.upgradeProgressTag]: checked(
    v.object({ list: v.array(v.object({ slotId: v.optional(id), result: id, rate: v.optional(percent, 0) })) }),
    onDeviceUpgradeProgressPush,
  ),
  [Tag.factoryResetProgressTag]: checked(v.object({ status: id }), onFactoryResetProgressPush),
  [Tag.logExportProgressTag]: checked(
    v.object({ nodeId: v.optional(id, 0), progress: percent, status: id }),
    onLogExportProgressPush,
  ),
  [Tag.layerModeSwitchTag]: withBody(v.object({ rate: percent, result: v.optional(id) }), (progress, sn) =>
    deviceManager.changeDeviceSection(sn, Key.layerModeProgress, () => progress),
  ),
  [Tag.projectImportProgressTag]: withBody(wholeRecord<ProjectImportProgress>({ percent }), onProjectImportProgress),
};

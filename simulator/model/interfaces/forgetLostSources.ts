import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import { refreshLayerSources } from '../layers/layerReports';
import { findSource } from '../layers/layerSources';
import type { DeviceState } from '../state';
import { runSourceBackup } from '../system/runSourceBackup';
import type { Step } from '../transact';
import { reportLiveBkgs } from './liveBackgrounds';

/** For whoever has taken inputs or crops away: backups, layers, groups and live backgrounds let go of them. */
export function forgetLostSources(step: Step, device: DeviceState): void {
  const exists = (sourceId: number, sourceType = LayerSourceType.input) => findSource(device, { sourceId, sourceType });
  runSourceBackup(step, device);
  refreshLayerSources(step, device);

  const groups = device.inputSourceGroupList.filter((group) =>
    thinOut(group, ({ sourceId, sourceType }) => exists(sourceId, sourceType)),
  );
  if (groups.length > 0) step.report(device, DeviceReportTag.sourceGroupEditTag, groups);

  const backgrounds = device.liveBkgSourceList.filter((item) =>
    thinOut(item, ({ primary }) => findSource(device, primary)),
  );
  reportLiveBkgs(step, device, DeviceReportTag.liveBkgEditTag, backgrounds);
}

/** Tells whether a source has left. */
function thinOut<Source>(holder: { sourceList: Source[] }, stays: (source: Source) => unknown): boolean {
  const hasLost = !holder.sourceList.every(stays);
  if (hasLost) holder.sourceList = holder.sourceList.filter(stays);
  return hasLost;
}

/*
 * Cleans up after sources have vanished from a device. The caller must have removed them from the
 * device first, because a source counts as lost when the lookup no longer finds it. Backups run
 * first, then the layers are refreshed, and finally groups and live backgrounds are thinned out
 * and reported if they changed.
 */
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import { refreshLayerSources } from '../layers/layerReports';
import { findSource } from '../layers/layerSources';
import type { DeviceState } from '../state';
import { runSourceBackup } from '../system/runSourceBackup';
import type { Step } from '../transact';
import { reportLiveBkgs } from './liveBackgrounds';

/** Takes deleted inputs and crops out of backups, layers, groups and live backgrounds. */
export function forgetLostSources(step: Step, device: DeviceState): void {
  const exists = (sourceId: number, sourceType = LayerSourceType.input) => findSource(device, { sourceId, sourceType });
  runSourceBackup(step, device);
  refreshLayerSources(step, device);

  // The filter changes the groups while it selects them: what remains are the groups that lost
  // something. A group that becomes empty stays in the device.
  const groups = device.inputSourceGroupList.filter((group) =>
    thinOut(group, ({ sourceId, sourceType }) => exists(sourceId, sourceType)),
  );
  if (groups.length > 0) step.report(device, DeviceReportTag.sourceGroupEditTag, groups);

  const backgrounds = device.liveBkgSourceList.filter((item) =>
    thinOut(item, ({ primary }) => findSource(device, primary)),
  );
  reportLiveBkgs(step, device, DeviceReportTag.liveBkgEditTag, backgrounds);
}

/** Takes the lost sources out of a list, and tells whether there were any. */
function thinOut<Source>(holder: { sourceList: Source[] }, stays: (source: Source) => unknown): boolean {
  // With sources 3, 7 and 9, of which 7 is gone, the list becomes 3 and 9 and the result is true.
  const hasLost = !holder.sourceList.every(stays);
  if (hasLost) holder.sourceList = holder.sourceList.filter(stays);
  return hasLost;
}

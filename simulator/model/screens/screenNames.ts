import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { refreshLayerSources } from '../layers/layerReports';
import { requireFreeName } from '../requireFreeName';
import type { DeviceState, ServiceState } from '../state';
import type { Step } from '../transact';
import { getOwnShares } from './lookups';
import { markOutputs } from './outputMarks';
import { listNormalScreens, reportScreens } from './screenRecords';

/** Refuses a name that another screen of the project has. */
export function requireFreeScreenName(
  state: ServiceState,
  { baseInfo }: DeviceState,
  name: string,
  ownGuid?: string,
): void {
  requireFreeName(name, namesBeside(ownGuid, listNormalScreens(state, baseInfo.projectInfo.identify)));
}

export const namesBeside = (ownGuid: string | undefined, screens: { guid: string; name: string }[]) =>
  screens.filter(({ guid }) => guid !== ownGuid).map(({ name }) => name);

/** Renames a screen on all its devices, and in the outputs and layers that show its name. */
export function renameScreen(step: Step, guid: string, name: string): void {
  for (const { device, screen } of getOwnShares(step.state, guid)) {
    requireFreeScreenName(step.state, device, name, guid);
    screen.name = name;
    screen.general.name = name;
    reportScreens(step, device, DeviceReportTag.updateNormalScreenNameDataTag, [screen], ({ general }) => ({
      name,
      general,
    }));
    markOutputs(step, device);
    refreshLayerSources(step, device);
  }
}

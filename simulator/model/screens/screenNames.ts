import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { refreshLayerSources } from '../layers/layerReports';
import { requireFreeName } from '../requireFreeName';
import type { DeviceState, ServiceState } from '../state';
import type { Step } from '../transact';
import { getOwnShares } from './lookups';
import { markOutputs } from './outputMarks';
import { listNormalScreens, reportScreens } from './screenRecords';

/** Names count per project. */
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

/** On all its devices. Its outputs and the layers that show it take the name too. */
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

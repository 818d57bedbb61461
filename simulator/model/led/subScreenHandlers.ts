/*
 * Answers the requests that create, change and delete sub-screens, which are named windows on an
 * LED screen. The records sit in one list on the device, and a created or changed record must pass
 * the same check for a free name and a window with area. Whatever changed, the request ends by
 * settling the topology and then reporting the whole list, so a listener gets the state after
 * settling.
 */
import type { TOPOLOGY_ENDPOINTS } from '../../../web/veskos/api/contract/led/topology';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { SubScreenRecord } from '../../../web/veskos/foundation/types/topology';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import { requireFreeName } from '../requireFreeName';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { getById, getLedScreen, nextRecordId } from './lookups';
import { settleTopology } from './settleTopology';

/**
 * The space before "screen/view" keeps out endpoints with a longer path, such as "POST
 * vexhub/screen/...".
 */
type ViewEndpoint = Extract<keyof typeof TOPOLOGY_ENDPOINTS, `${string} screen/view${string}`>;

export const subScreenHandlers: Handlers<Pick<typeof TOPOLOGY_ENDPOINTS, ViewEndpoint>> = {
  'POST screen/view/create': (step) => {
    const { device, body } = step;
    const screenGuid = getLedScreen(device, body.screenGuid).guid;
    // An empty name counts as no name here, because `||` replaces it too.
    const general = { name: body.name || unusedName(device) };
    const subScreen = { id: nextRecordId(step), screenGuid, general, window: body.window, cabinetInfo: [] };
    device.subScreenList.push(requireSound(device, subScreen));
    finish(step, device);
  },

  'POST screen/view/general': (step) => {
    const { device, body } = step;
    const subScreen = getById(device.subScreenList, body.id, 'sub-screen');
    subScreen.general.name = body.general.name;
    subScreen.window = body.window ?? subScreen.window;
    requireSound(device, subScreen);
    finish(step, device);
  },

  'DELETE screen/view': (step) => {
    const { subScreenList } = step.device;
    // `indexOf` compares by identity, so `getById` has to give the very record in the list. A copy
    // would yield -1, and `splice` would then remove the last sub-screen.
    subScreenList.splice(subScreenList.indexOf(getById(subScreenList, step.body.id, 'sub-screen')), 1);
    finish(step, step.device);
  },
};

function requireSound({ subScreenList }: DeviceState, subScreen: SubScreenRecord): SubScreenRecord {
  const { id, general, window } = subScreen;
  // The record's own id is left out, so a sub-screen that is already in the list can keep its name
  // when its window changes.
  const takenNames = subScreenList.filter((other) => other.id !== id).map((other) => other.general.name);
  requireFreeName(general.name, takenNames);
  return window.width * window.height === 0 ? refuse('the window is empty') : subScreen;
}

function unusedName({ subScreenList }: DeviceState): string {
  // The loop needs no limit, since a finite list leaves a number free. With "Sub-screen 1" and
  // "Sub-screen 3" taken, it returns "Sub-screen 2".
  for (let number = 1; ; number++) {
    const name = `Sub-screen ${number}`;
    if (!subScreenList.some(({ general }) => general.name === name)) return name;
  }
}

function finish({ report }: Step, device: DeviceState): void {
  settleTopology(device);
  report(device, DeviceReportTag.subScreenWindowTag, device.subScreenList);
}

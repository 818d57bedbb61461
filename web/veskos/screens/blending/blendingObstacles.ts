// Why the blending and the bezels of a screen cannot be changed now. Each of them also stands in the way of the other.
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useScreenStore } from '../stores/screenStore';
import { isScreenTestPatternOn } from '../testPattern/testPatternTypes';

const findScreen = (guid: string) => findScreenByGuid(guid, useScreenStore.getState().allScreen);

/** What bars every change to the edges of outputs. */
function findCommonObstacle(screen: ScreenRecord | undefined): MessageId | undefined {
  if (!screen || screen.mosaic.outputs.length < 2) return 'screen-edges-one-output';
  if (useScreenStore.getState().screenLock) return 'page.screen.screenLocked';
  return isScreenTestPatternOn(screen) ? 'device-testPattern-screen-msg' : undefined;
}

/** For the switch and the mode of the blending. */
export function findBlendingSwitchObstacle(guid: string): MessageId | undefined {
  const screen = findScreen(guid);
  const { isSettingEdgeCompensation } = useScreenStore.getState();
  return (
    findCommonObstacle(screen) ??
    (isSettingEdgeCompensation || screen?.edge.enable === OnOff.on ? 'screen-lcd-edge-conflict' : undefined)
  );
}

/** For everything that the blending consists of. */
export const findBlendingObstacle = (guid: string): MessageId | undefined =>
  findBlendingSwitchObstacle(guid) ?? (findScreen(guid)?.edgeFusion.enable ? undefined : 'edge-blend-off');

export function findBezelObstacle(guid: string): MessageId | undefined {
  const screen = findScreen(guid);
  const { isSettingEdgeFusion, selectedId, selectInterfaces } = useScreenStore.getState();
  const isOneSelected = selectedId === guid && selectInterfaces.length === 1;
  return (
    findCommonObstacle(screen) ??
    (isOneSelected ? 'screen-edges-one-selected' : undefined) ??
    (isSettingEdgeFusion || screen?.edgeFusion.enable === OnOff.on ? 'screen-overlap-conflict' : undefined)
  );
}

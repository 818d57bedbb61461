// Why the blending and the bezels of a screen cannot be changed now. Each of them also stands in the way of the other.
import { isOnAny } from '../../device/screenRules/commonState';
import { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { readScreen, useScreenStore } from '../stores/screenStore';
import { isScreenTestPatternOn } from '../testPattern/testPatternTypes';
import { readBlending } from './readBlending';

/** What bars every change to the edges of outputs. */
function findCommonObstacle(screen: ScreenRecord | undefined): MessageId | undefined {
  if (!screen || screen.mosaic.outputs.length === 0) return 'screen-empty-not-add-output';
  if (useScreenStore.getState().screenLock) return 'page.screen.screenLocked';
  return isScreenTestPatternOn(screen) ? 'device-testPattern-screen-msg' : undefined;
}

/**
 * Finds what stands in the way of a change to the blending. Blending that is on can always be switched off, even where
 * bezels are on too.
 */
function findOwnObstacle(screen: ScreenRecord | undefined): MessageId | undefined {
  const hasBezelsOnly = screen && isOnAny(screen, ({ edge }) => edge.enable) && !readBlending(screen).enable;
  const isBarred = useScreenStore.getState().isSettingEdgeCompensation || hasBezelsOnly;
  return findCommonObstacle(screen) ?? (isBarred ? 'screen-lcd-edge-conflict' : undefined);
}

/**
 * Why the blending cannot be switched or get another mode, which the devices judge by the layout that they have. A
 * single output can be blended as well, with the picture of another screen.
 */
export const findBlendingSwitchObstacle = (guid: string): MessageId | undefined =>
  findOwnObstacle(readScreen(guid)) ??
  (useScreenStore.getState().mosaicDrafts[guid] ? 'output-editor-sending' : undefined);

/** Why the settings of the blending cannot be changed. */
export function findBlendingObstacle(guid: string): MessageId | undefined {
  const screen = readScreen(guid);
  return findOwnObstacle(screen) ?? (screen && readBlending(screen).enable ? undefined : 'edge-blend-off');
}

/** Why one device of a screen cannot change its bezels. Bezels that are on can always be switched off. */
export function findBezelObstacle({ guid, edge }: Pick<DeviceScreenInfo, 'guid' | 'edge'>): MessageId | undefined {
  const screen = readScreen(guid);
  const isBlendedOnly = edge.enable === OnOff.off && screen && readBlending(screen).enable === OnOff.on;
  const isBarred = useScreenStore.getState().isSettingEdgeFusion || isBlendedOnly;
  return findCommonObstacle(screen) ?? (isBarred ? 'screen-overlap-conflict' : undefined);
}

/** Why the size of the bezels cannot be changed. It lies between outputs, and is the same everywhere. */
export function findBezelSizeObstacle(guid: string): MessageId | undefined {
  const { selectedId, selectInterfaces } = useScreenStore.getState();
  if ((readScreen(guid)?.mosaic.outputs.length ?? 0) < 2) return 'screen-edges-one-output';
  return selectedId === guid && selectInterfaces.length === 1 ? 'screen-edges-one-selected' : undefined;
}

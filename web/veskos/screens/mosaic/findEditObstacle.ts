import { toast } from '../../../kit/toast/toast';
import { describeDeviceObstacle } from '../../device/settings/deviceRules';
import { ScreenType } from '../../foundation/enums/screen';
import { formatMessage } from '../../foundation/messages/lookup';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { readScreen, useScreenStore } from '../stores/screenStore';
import { isScreenTestPatternOn } from '../testPattern/testPatternTypes';

const TYPES_WITH_FREE_OUTPUTS = [ScreenType.null, ScreenType.normal, ScreenType.AUX];

/** Whether the operator chooses and places the outputs of a screen. */
export const hasFreeOutputs = ({ isSuperScreen, type }: ScreenRecord) =>
  !isSuperScreen && TYPES_WITH_FREE_OUTPUTS.includes(type);

/** Whether a screen has lost its last output. It then takes a connector of any type, and of any device. */
export const isEmptied = (screen: ScreenRecord) => hasFreeOutputs(screen) && screen.mosaic.outputs.length === 0;

/** Why the outputs of the screen cannot be changed now. */
export function findEditObstacle(screen: ScreenRecord): string | undefined {
  if (screen.isSuperScreen) return formatMessage({ id: 'output-editor-group' });
  if (!hasFreeOutputs(screen)) return formatMessage({ id: 'output-editor-fixed' });
  if (useScreenStore.getState().screenLock) return formatMessage({ id: 'page.screen.screenLocked' });
  if (isScreenTestPatternOn(screen)) return formatMessage({ id: 'device-testPattern-screen-msg' });
  return describeDeviceObstacle('layout', ...screen.snList);
}

/** The screen whose outputs are to be changed. If that cannot be done now, the operator is told why. */
export function findEditableScreen(guid: string): ScreenRecord | undefined {
  const screen = readScreen(guid);
  const obstacle = screen && findEditObstacle(screen);
  if (!obstacle) return screen;
  toast.warning(obstacle);
  return undefined;
}

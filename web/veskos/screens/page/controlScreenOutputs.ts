import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import type { Outputs } from '../mosaic/changeOutputs';
import { useScreenStore } from '../stores/screenStore';

/** The outputs as the screen configuration page draws them. None for a screen that it does not show. */
export function getControlScreenOutputs(guid: string): Outputs {
  const { controlScreenList, allScreen } = useScreenStore.getState();
  const isShown = controlScreenList.some(({ id }) => id === guid);
  return (isShown && findScreenByGuid(guid, allScreen)?.mosaic.outputs) || [];
}

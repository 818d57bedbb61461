import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { leaveEdit } from '../../foundation/ui/leaveEdit';
import { useScreenStore } from '../stores/screenStore';
import { readOrderedScreens } from './screenOrder';

/** Chooses the screen to be laid out. Without a device, the chosen one stays if the screen has it. */
export function selectListedScreen(guid: string, sn?: string): void {
  const { allScreen, selectedDevice } = useScreenStore.getState();
  const snList = findScreenByGuid(guid, allScreen)?.snList;
  if (!snList) return;
  const device = snList.find((one) => one === (sn ?? selectedDevice[0])) ?? snList[0];
  useScreenStore.setState({ selectedId: guid, selectedType: 'tabSelect', selectedDevice: device ? [device] : [] });
}

/** As `selectListedScreen`, for the operator, who may have to say first that unsaved changes can be lost. */
export const chooseListedScreen = (...choice: Parameters<typeof selectListedScreen>) =>
  leaveEdit(() => selectListedScreen(...choice));

/** Goes up or down among the rows that the operator sees. */
export function selectNeighbourScreen(guid: string, step: number, listed: readonly string[]): void {
  const screens = readOrderedScreens().filter(({ id }) => listed.includes(id));
  const neighbour = screens[screens.findIndex(({ id }) => id === guid) + step];
  if (neighbour) chooseListedScreen(neighbour.id);
}

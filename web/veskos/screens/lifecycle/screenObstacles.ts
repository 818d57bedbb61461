// Why a screen cannot be changed right now, in words for the operator.
import { formatMessage } from '../../foundation/messages/lookup';
import type { ScreenListItem } from '../../foundation/types/screenRecord';
import { getBusyDeviceTips } from '../model/screenBlockage';
import { isPlaceholderScreen } from './emptyScreens';

export function findEditObstacle({ id, state, deviceList }: ScreenListItem): string | undefined {
  if (state) return formatMessage({ id: 'screen-list-changing' });
  return isPlaceholderScreen(id) ? undefined : getBusyDeviceTips(deviceList.map(({ sn }) => sn))[0];
}

export function findDeleteObstacle(screen: ScreenListItem): string | undefined {
  const isAllowed = screen.allowDelete || isPlaceholderScreen(screen.id);
  return findEditObstacle(screen) ?? (isAllowed ? undefined : formatMessage({ id: 'screen-delete-not-allowed' }));
}

// Why a screen cannot be changed right now, in words for the operator.
import { describeDeviceObstacle } from '../../device/settings/deviceRules';
import { formatMessage } from '../../foundation/messages/lookup';
import type { ScreenListItem } from '../../foundation/types/screenRecord';
import { readScreen } from '../stores/screenStore';
import { isScreenTestPatternOn } from '../testPattern/testPatternTypes';
import { isPlaceholderScreen } from './isPlaceholderScreen';

/**
 * Why the devices of a screen cannot be changed. One that leaves takes its outputs along, which a pattern over all
 * outputs does not allow.
 */
export function findEditObstacle(row: ScreenListItem): string | undefined {
  const screen = row.isSuperScreen ? undefined : readScreen(row.id);
  const isPatternOn = screen && isScreenTestPatternOn(screen);
  return findBusyObstacle(row) ?? (isPatternOn ? formatMessage({ id: 'device-testPattern-screen-msg' }) : undefined);
}

function findBusyObstacle({ id, state, deviceList }: ScreenListItem): string | undefined {
  if (state) return formatMessage({ id: 'screen-list-changing' });
  return isPlaceholderScreen(id) ? undefined : describeDeviceObstacle('layout', ...deviceList.map(({ sn }) => sn));
}

export function findDeleteObstacle(screen: ScreenListItem): string | undefined {
  const isAllowed = screen.allowDelete || isPlaceholderScreen(screen.id);
  return findBusyObstacle(screen) ?? (isAllowed ? undefined : formatMessage({ id: 'screen-delete-not-allowed' }));
}

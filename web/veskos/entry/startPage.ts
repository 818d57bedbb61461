import { startAccessibilitySupport } from '../desk/hardware/accessibilitySupport';
import { startVirtualKeyboard } from '../desk/hardware/onScreenKeyboard';
import { startDesk } from '../desk/startDesk';
import { joinDeskWindow } from '../desk/windows/joinDeskWindow';
import { followVpuLoans } from '../device/reports/followVpuLoans';
import { startDevices } from '../device/startDevices';
import { startStills } from '../inputs/live/takeStills';
import { startVideoEchoes } from '../inputs/live/VideoEchoManager';
import { startScreenSenseLock } from '../workspace/toolbar/screenSenseLock';
import { dropReplacedWalls } from '../workspace/wall/dropReplacedWalls';
import { answerSmallDevice } from './answerSmallDevice';
import { followShow } from './followShow';
import { startCommandThread } from './startCommandThread';

/** Everything that works without a view. It runs before the first one is drawn, and for as long as the page. */
export function startPage(): void {
  joinDeskWindow();
  const wsWorker = followShow();
  startScreenSenseLock();
  followVpuLoans();
  startVideoEchoes();
  startStills();
  startDesk(wsWorker, startCommandThread);
  dropReplacedWalls();
  startDevices(wsWorker);
  answerSmallDevice();
  startAccessibilitySupport();
  startVirtualKeyboard();
}

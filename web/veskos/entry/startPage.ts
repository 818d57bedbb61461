import { startRequestThread } from '../api/client/transferAside';
import { startAccessibilitySupport } from '../desk/hardware/accessibilitySupport';
import { startVirtualKeyboard } from '../desk/hardware/onScreenKeyboard';
import { startDesk } from '../desk/startDesk';
import { joinDeskWindow } from '../desk/windows/joinDeskWindow';
import { WsWorker } from '../device/protocol/WsWorker';
import { followVpuLoans } from '../device/reports/followVpuLoans';
import { startDeviceReports } from '../device/reports/startDeviceReports';
import { startRereading } from '../device/reread/startRereading';
import { startDevices } from '../device/startDevices';
import { ConfigManage } from '../foundation/config/runtimeConfig';
import { startStills } from '../inputs/live/takeStills';
import { startVideoEchoes } from '../inputs/live/VideoEchoManager';
import { startInputSources } from '../inputs/sources/inputSourceStore';
import { startLayers } from '../layers/startLayers';
import { startPresets } from '../scenes/startPresets';
import { startSwitching } from '../scenes/switching/startSwitching';
import { startScreens } from '../screens/startScreens';
import { startScreenSenseLock } from '../workspace/toolbar/screenSenseLock';
import { answerSmallDevice } from './answerSmallDevice';
import { startCommandThread } from './startCommandThread';

/** Everything that works without a view. It runs before the first one is drawn, and for as long as the page. */
export function startPage(): void {
  joinDeskWindow();
  startRequestThread();
  const wsWorker = new WsWorker(ConfigManage.getCfg()?.wsURL ?? '');
  startDeviceReports();
  startRereading();
  startLayers();
  startScreens();
  startSwitching();
  startPresets();
  startScreenSenseLock();
  startInputSources();
  followVpuLoans();
  startVideoEchoes();
  startStills();
  startDesk(wsWorker, startCommandThread);
  startDevices(wsWorker);
  answerSmallDevice();
  startAccessibilitySupport();
  startVirtualKeyboard();
}

import { startDesk } from '../desk/startDesk';
import { WsWorker } from '../device/protocol/WsWorker';
import { startDeviceReports } from '../device/reports/startDeviceReports';
import { startDevices } from '../device/startDevices';
import { ConfigManage } from '../foundation/config/runtimeConfig';
import { startLayers } from '../layers/startLayers';
import { startScreens } from '../screens/startScreens';
import { startCommandThread } from './startCommandThread';

/** Everything that works without a view. It runs before the first one is drawn, and for as long as the page. */
export function startPage(): void {
  const wsWorker = new WsWorker(ConfigManage.getCfg()?.wsURL ?? '');
  startDeviceReports();
  startLayers();
  startScreens();
  startDesk(wsWorker, startCommandThread);
  startDevices(wsWorker);
}

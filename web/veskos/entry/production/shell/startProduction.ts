import { startRequestThread } from '../../../api/client/transferAside';
import { closeProject } from '../../../device/project/projectActions';
import { WsWorker } from '../../../device/protocol/WsWorker';
import { startDeviceReports } from '../../../device/reports/startDeviceReports';
import { startRereading } from '../../../device/reread/startRereading';
import { startDevices } from '../../../device/startDevices';
import { ConfigManage } from '../../../foundation/config/runtimeConfig';
import { startInputSources } from '../../../inputs/sources/inputSourceStore';
import { startLayers } from '../../../layers/startLayers';
import { startPresets } from '../../../scenes/startPresets';
import { startSwitching } from '../../../scenes/switching/startSwitching';
import { startScreens } from '../../../screens/startScreens';
import { followDeviceLog } from '../device/followDeviceLog';
import { stopTestAtClosing } from '../runner/testRunner';
import { loadTestStatistics } from '../runner/testStatistics';
import { followTestedDevice } from './testedDevice';

/**
 * Follows the devices as the console does, so that tests can use its actions. It starts no command worker and joins no
 * desk: a key under test switches nothing.
 */
export function startProduction(): void {
  startRequestThread();
  const wsWorker = new WsWorker(ConfigManage.getCfg()?.wsURL ?? '');
  startDeviceReports();
  startRereading();
  startLayers();
  startScreens();
  startSwitching();
  startPresets();
  startInputSources();
  // Nothing is under test until the operator has chosen it.
  closeProject();
  startDevices(wsWorker);
  followTestedDevice();
  followDeviceLog();
  void loadTestStatistics();
  window.addEventListener('pagehide', stopTestAtClosing);
}

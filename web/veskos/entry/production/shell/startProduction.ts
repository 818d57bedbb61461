import { closeProject } from '../../../device/project/projectActions';
import { startDevices } from '../../../device/startDevices';
import { followShow } from '../../followShow';
import { putConsoleBack } from '../console/leftOnConsole';
import { followDeviceLog } from '../device/followDeviceLog';
import { stopTestAtClosing } from '../runner/testRunner';
import { loadTestStatistics } from '../runner/testStatistics';
import { followTestedDevice } from './testedDevice';

/**
 * Follows the devices as the console does, so that tests can use its actions. It starts no command worker and joins no
 * desk: a key under test switches nothing.
 */
export function startProduction(): void {
  const wsWorker = followShow();
  // Nothing is under test until the operator has chosen it.
  closeProject();
  startDevices(wsWorker);
  followTestedDevice();
  followDeviceLog();
  void loadTestStatistics();
  void putConsoleBack();
  window.addEventListener('pagehide', stopTestAtClosing);
}

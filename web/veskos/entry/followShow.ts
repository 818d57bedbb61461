import { startRequestThread } from '../api/client/transferAside';
import { WsWorker } from '../device/protocol/WsWorker';
import { startDeviceReports } from '../device/reports/startDeviceReports';
import { startRereading } from '../device/reread/startRereading';
import { ConfigManage } from '../foundation/config/runtimeConfig';
import { startInputSources } from '../inputs/sources/inputSourceStore';
import { startLayers } from '../layers/startLayers';
import { startPresets } from '../scenes/startPresets';
import { startSwitching } from '../scenes/switching/startSwitching';
import { startScreens } from '../screens/startScreens';

/**
 * Keeps the layers, screens, presets and sources of the page as the devices report them. The devices themselves come
 * with `startDevices`, over the connection that this gives, once all that listens to them has begun.
 */
export function followShow(): WsWorker {
  startRequestThread();
  const wsWorker = new WsWorker(ConfigManage.getCfg()?.wsURL ?? '');
  startDeviceReports();
  startRereading();
  startLayers();
  startScreens();
  startSwitching();
  startPresets();
  startInputSources();
  return wsWorker;
}

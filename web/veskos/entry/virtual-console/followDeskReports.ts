import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { followDeskConfig, readDeskAgain } from '../../desk/configuration/followDeskConfig';
import { followHabits } from '../../desk/configuration/selectedHabit';
import { useBizModelStore } from '../../desk/stores/bizModelStore';
import { CustomConfigStore } from '../../desk/stores/customConfigStore';
import { getCachedDeviceToken } from '../../device/core/accessToken';
import { retryUntilDone } from '../../device/core/Retry';
import { WsWorker } from '../../device/protocol/WsWorker';
import { DEVICE_REPORT_CHANNEL, deviceReportBus, listenToServiceReports } from '../../device/reports/reportBus';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { registerDeviceDirectory } from '../../foundation/instances/currentDevice';
import { stopAll } from '../../foundation/utils/stopAll';

/**
 * Has the window hear what the service reports of desks, and reach the small consoles. All else that it knows comes
 * from the main page. Gives the function that ends it.
 */
export function followDeskReports(): () => void {
  const wsWorker = new WsWorker(ConfigManage.getCfg()?.wsURL ?? '');
  const lookAgain = () => CustomConfigStore.setState({ isReciveConfigShare: true });
  let stopReading = () => {};
  return stopAll(
    () => wsWorker.stop(),
    () => stopReading(),
    registerDeviceDirectory({
      listDevices: () =>
        useBizModelStore.getState().orlanminiDeviceList.map(({ sn, ip, port, protocol, deviceName, modelId }) => ({
          sn,
          ip,
          port,
          protocol,
          deviceName,
          modelId,
          token: getCachedDeviceToken(sn),
        })),
    }),
    wsWorker.on('DATA_REPORT_CHANGE', (report) => deviceReportBus.emit(DEVICE_REPORT_CHANNEL, report)),
    // What was reported while there was no connection is lost.
    wsWorker.on('CONNECTION_CHANGE', (isOpen) => {
      serviceConnectionAtom.set({ state: isOpen ? 'connected' : 'lost' });
      stopReading();
      if (!isOpen) return;
      lookAgain();
      stopReading = retryUntilDone(readDeskAgain);
    }),
    listenToServiceReports({ [DeviceReportTag.sharedConfigTag]: lookAgain }),
    followDeskConfig(),
    followHabits(),
  );
}

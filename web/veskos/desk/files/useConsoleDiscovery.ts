import { useEffect } from 'react';
import * as v from 'valibot';
import { isSuccess } from '../../api/client/serviceReply';
import { fetchConsoleList } from '../../api/endpoints/stationRequests';
import { useConsoleDeviceListStore } from '../../device/core/modelStores';
import { withBody } from '../../device/reports/readReport';
import { listenToServiceReports } from '../../device/reports/reportBus';
import { ConsoleDeviceModel } from '../../foundation/enums/deskConfig';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { getDeskModel } from '../configuration/activeConfig';
import { getDeskAddressee } from '../configuration/deskAddressee';

/**
 * Looks for the consoles that can take configurations of the model, for as long as it is used. They come one by one.
 */
export function useConsoleDiscovery() {
  const { devices, findState } = useConsoleDeviceListStore();
  useEffect(() => {
    const { setDevices, setFindState } = useConsoleDeviceListStore.getState();
    let isOver = false;
    const stop = listenToServiceReports({
      [DeviceReportTag.consoleDiscoveryTag]: withBody(
        v.object({ deviceIp: v.string(), consoleModel: v.enum(ConsoleDeviceModel) }),
        (found) => setDevices({ ...useConsoleDeviceListStore.getState().devices, [found.deviceIp]: found }),
      ),
    });
    // The list begins empty, so that no console is offered that is no longer there.
    setDevices({});
    setFindState(undefined);
    void fetchConsoleList({ modelIds: String(getDeskModel()) }, getDeskAddressee()).then((reply) => {
      // The state is shared, and may belong to a later search by now.
      if (!isOver) setFindState(isSuccess(reply) ? 'finding' : 'fail');
    });
    return () => {
      isOver = true;
      stop();
    };
  }, []);

  const models = [getDeskModel(), ConsoleDeviceModel.pc];
  return { findState, consoles: Object.values(devices).filter(({ consoleModel }) => models.includes(consoleModel)) };
}

/*
 * Keeps the companion's management window in step with the main page and with the devices. Lists
 * arrive from the main page as messages and go into `plugInModel`; watchers on that store pass
 * them on to `pluginManager`, which then asks the devices how their plug-ins are. Between such
 * questions, reports over the web socket keep that knowledge fresh. The listeners are set up
 * before the window says that it is ready, because the main page answers this by sending
 * everything it has.
 */
import * as v from 'valibot';
import { newestOnly } from '../../../common/newestOnly';
import { forgetDeviceToken, getCachedDeviceToken, getDeviceToken } from '../../device/core/accessToken';
import { WsWorker } from '../../device/protocol/WsWorker';
import { wholeRecord, withBody } from '../../device/reports/readReport';
import { DEVICE_REPORT_CHANNEL, deviceReportBus, listenToServiceReports } from '../../device/reports/reportBus';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { registerDeviceDirectory } from '../../foundation/instances/currentDevice';
import { watchFields } from '../../foundation/stores/storeFields';
import type { PluginDetails } from '../../foundation/types/deviceMaintenance';
import { stopAll } from '../../foundation/utils/stopAll';
import { PlugInModelTag, plugInModel } from '../stores/plugInModel';
import { afterEachCut, listenAsPlugIn, windowMessenger } from '../windows/windowMessengers';
import { filterCompanionDevices, orderCompanionDevices, prefetchDeviceXml } from './companionDevices';
import { type CompanionTab, listDevices, pluginManagerStore, refreshPluginStates, showTab } from './pluginManager';
import { receivePluginReport } from './upgrades';

/**
 * Has the companion's management window know the devices of which the main page tells it, and follow their plug-ins.
 * Gives the function that ends it.
 */
export function followCompanion(): () => void {
  const wsWorker = new WsWorker(ConfigManage.getCfg()?.wsURL ?? '');
  const { plugInSetter } = plugInModel.getState();
  // The message is only stored here. The watchers below react to the changed fields, so a message
  // handler lists no devices by itself.
  const take = (tag: PlugInModelTag) => (data: unknown) => plugInSetter({ tag, data });
  return stopAll(
    () => wsWorker.stop(),
    offerCompanionDevices(),
    watchFields(plugInModel, ['deviceListModel'], () => void listSwitchers()),
    watchFields(plugInModel, ['orlanminiDeviceList'], () => {
      // Small desks are listed as they come, without filter or order. Nothing is awaited before
      // that, so no older list can overtake a newer one.
      listDevices('orlanmini', plugInModel.getState().orlanminiDeviceList);
      void refreshTab('orlanmini');
    }),
    watchFields(plugInModel, ['projectInfoModel'], followMenu()),
    wsWorker.on('DATA_REPORT_CHANGE', (report) => deviceReportBus.emit(DEVICE_REPORT_CHANNEL, report)),
    wsWorker.on('CONNECTION_CHANGE', (isOpen) => {
      pluginManagerStore.setState({ isServiceAway: !isOpen });
      // What was reported while there was no connection is lost.
      if (isOpen) void Promise.all([refreshTab('switcher'), refreshTab('orlanmini')]);
    }),
    listenToServiceReports({
      [DeviceReportTag.companionPluginTag]: withBody(
        wholeRecord<PluginDetails>({ plugins: v.array(v.looseObject({ type: v.number(), status: v.number() })) }),
        (details, sn) => receivePluginReport(sn, details),
      ),
    }),
    listenAsPlugIn({
      [PlugInModelTag.projectTag]: take(PlugInModelTag.projectTag),
      [PlugInModelTag.deviceTag]: take(PlugInModelTag.deviceTag),
      [PlugInModelTag.miniDeviceListTag]: take(PlugInModelTag.miniDeviceListTag),
    }),
    tellReady(),
    afterEachCut(tellReady),
  );
}

function tellReady(): () => void {
  void windowMessenger.sendMessageToVesko({ tag: 'ready' });
  return () => {};
}

/**
 * Reads the list at the moment of the call, so the devices have to be listed first.
 */
const refreshTab = (tab: CompanionTab) =>
  refreshPluginStates((pluginManagerStore.getState().lists[tab] ?? []).map(({ sn }) => sn));

const listings = newestOnly();

async function listSwitchers(): Promise<void> {
  // Has to come before the first await. If a list of three devices arrives while one of two is
  // still being filtered, the older run ends at the check below and cannot put back the two.
  const isNewest = listings.begin();
  const { deviceListModel } = plugInModel.getState();
  await prefetchDeviceXml(deviceListModel);
  const devices = orderCompanionDevices(await filterCompanionDevices(deviceListModel));
  if (!isNewest()) return;
  listDevices('switcher', devices);
  await refreshTab('switcher');
}

/** Shows the tab that the main page's menu asks for, whenever that has changed. */
function followMenu(): () => void {
  let shown: string | undefined;
  return () => {
    // The project's name can change while its menu stays the same. Showing the tab again would end
    // the editing, drop the checks and go back to the first device.
    const { menu } = plugInModel.getState().projectInfoModel;
    if (menu !== shown) showTab(menu === 'device' ? 'switcher' : 'orlanmini');
    shown = menu;
  };
}

function offerCompanionDevices(): () => void {
  const list = () => {
    const { deviceListModel, orlanminiDeviceList } = plugInModel.getState();
    return [...deviceListModel, ...orlanminiDeviceList];
  };
  return registerDeviceDirectory({
    listDevices: () =>
      list().map(({ sn, ip, port, protocol, deviceName, modelId }) => ({
        sn,
        ip,
        port,
        protocol,
        deviceName,
        modelId,
        token: getCachedDeviceToken(sn),
      })),
    async getDeviceToken(sn) {
      const device = list().find((one) => one.sn === sn);
      return device ? getDeviceToken(device) : '';
    },
    dropRefusedToken(token) {
      // Only the token is given, so its device is found through the cache. A token that has been
      // replaced since matches none, and the newer one is kept.
      const device = list().find(({ sn }) => getCachedDeviceToken(sn) === token);
      if (device) forgetDeviceToken(device.sn);
    },
  });
}

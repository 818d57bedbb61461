/*
 * Starts the device side of the page in two stages. First it registers the device manager, the
 * worker and the XML helpers where other code looks them up. Then it starts the followers and
 * listeners one after another, and `stopAll` combines what they return into the single stop
 * function for the caller.
 */
import { GlobalInstances } from '../foundation/instances/globalInstances';
import { pageProviders } from '../foundation/instances/ioc';
import { DEVICE_MANAGER_PROVIDER_KEY } from '../foundation/stores/readDeviceSections';
import { stopAll } from '../foundation/utils/stopAll';
import { deviceManager } from './core/DeviceManager';
import { offerDevicesToRequests } from './core/deviceDirectory';
import { followUniformControl } from './core/uniformControl';
import { followUniformStatus } from './core/uniformStatusStore';
import { followLinkMembers } from './link/syncLinkGroups';
import { keepEnteredDeviceOccupied } from './project/deviceActions';
import { followDeviceLists } from './project/followDeviceLists';
import { followService } from './project/followService';
import { followSmallDevices } from './project/smallDevices';
import { followVirtualDevices } from './project/virtualDevices';
import type { WsWorker } from './protocol/WsWorker';
import { listenToBaseInfoReports } from './reports/baseInfoReports';
import { DEVICE_REPORT_CHANNEL, deviceReportBus, noteRepeatedSwitch } from './reports/reportBus';
import * as XmlUtils from './utils/xml/XmlUtils';

/**
 * Finds the devices, opens the last project and keeps the page's data of them up to date. Returns a function that stops
 * all of this.
 */
export function startDevices(wsWorker: WsWorker): () => void {
  // Registration comes first, so that anything the followers look up here is already in place when
  // they start.
  const instances = GlobalInstances.getInstance();
  instances.setDeviceManager(deviceManager);
  pageProviders.registerValue(DEVICE_MANAGER_PROVIDER_KEY, deviceManager);
  instances.setWsWorker(wsWorker);
  instances.setXmlUtils(XmlUtils);

  // The arguments run from top to bottom, so the listener for reports is attached before
  // `followService` gets the worker. A report for which `noteRepeatedSwitch` returns a truthy
  // value ends there and does not reach `deviceReportBus`.
  return stopAll(
    offerDevicesToRequests(),
    followDeviceLists(),
    followUniformStatus(),
    followUniformControl(),
    followLinkMembers(),
    keepEnteredDeviceOccupied(),
    listenToBaseInfoReports(),
    wsWorker.on(
      'DATA_REPORT_CHANGE',
      (report) => noteRepeatedSwitch(report) || deviceReportBus.emit(DEVICE_REPORT_CHANNEL, report),
    ),
    followService(wsWorker),
    followVirtualDevices(),
    followSmallDevices(),
  );
}

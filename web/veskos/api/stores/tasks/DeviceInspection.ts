import { NO_INSPECTION, useDeviceMaintainStore } from '../deviceMaintain';

let instance: DeviceInspection | undefined;

export class DeviceInspection {
  static getInstance = () => (instance ??= new DeviceInspection());

  /** For devices that have come or gone: what was known of their inspection no longer holds. */
  removeInspection(snList: readonly string[]): void {
    if (snList.includes(useDeviceMaintainStore.getState().inspectSn)) useDeviceMaintainStore.setState(NO_INSPECTION);
  }
}

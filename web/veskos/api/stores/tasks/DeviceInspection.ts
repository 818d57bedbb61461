import { NO_INSPECTION, useDeviceMaintainStore } from '../deviceMaintain';

let instance: DeviceInspection | undefined;

export class DeviceInspection {
  static getInstance = () => (instance ??= new DeviceInspection());

  /** Forgets the inspection of devices that have come or gone. What was known of it no longer holds. */
  removeInspection(snList: readonly string[]): void {
    if (snList.includes(useDeviceMaintainStore.getState().inspectSn)) useDeviceMaintainStore.setState(NO_INSPECTION);
  }
}

import { NO_INSPECTION, useDeviceMaintainStore } from '../deviceMaintain';

let instance: DeviceInspection | undefined;

export class DeviceInspection {
  static getInstance = () => (instance ??= new DeviceInspection());

  /** Forgets the inspection of devices that have come or gone. What was known of it no longer holds. */
  removeInspection(snList: readonly string[]): void {
    const { inspectSn, inspections } = useDeviceMaintainStore.getState();
    if (snList.includes(inspectSn)) useDeviceMaintainStore.setState(NO_INSPECTION);
    if (!snList.some((sn) => inspections[sn])) return;
    const left = Object.entries(inspections).filter(([sn]) => !snList.includes(sn));
    useDeviceMaintainStore.setState({ inspections: Object.fromEntries(left) });
  }
}

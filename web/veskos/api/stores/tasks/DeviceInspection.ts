import { NO_INSPECTION, useDeviceMaintainStore } from '../deviceMaintain';

let instance: DeviceInspection | undefined;

export class DeviceInspection {
  static getInstance = () => (instance ??= new DeviceInspection());

  /** Forgets what was found at devices that have come or gone, since it no longer holds. */
  removeInspection(snList: readonly string[]): void {
    const { inspectSn, inspections } = useDeviceMaintainStore.getState();
    if (snList.includes(inspectSn)) useDeviceMaintainStore.setState(NO_INSPECTION);
    if (!snList.some((sn) => inspections[sn])) return;
    const left = Object.entries(inspections).filter(([sn]) => !snList.includes(sn));
    useDeviceMaintainStore.setState({ inspections: Object.fromEntries(left) });
  }
}

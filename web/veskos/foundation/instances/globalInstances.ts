import type { WsWorker } from '../../device/protocol/WsWorker';
import type { DeviceManagerBase } from '../stores/deviceStores';
import { SharedSlot } from './sharedSlot';

const slot: SharedSlot<GlobalInstances> = new SharedSlot(
  () => new GlobalInstances(),
  '[GlobalInstances] 使用壳层注入实例替换 chunk 本地单例',
);

/** The objects that exist once per page, for code that may not import their owners. This file imports only types. */
export class GlobalInstances {
  static getInstance = () => slot.get();
  static setSharedInstance = (instance?: GlobalInstances | null) => slot.adopt(instance);

  private deviceManager?: DeviceManagerBase;
  private wsWorker?: WsWorker;

  findDeviceManager(): DeviceManagerBase | undefined {
    return this.deviceManager;
  }

  setDeviceManager(deviceManager: DeviceManagerBase | undefined): void {
    this.deviceManager = deviceManager;
  }

  getWsWorker(): WsWorker {
    if (!this.wsWorker) throw new Error('WsWorker is not initialized.');
    return this.wsWorker;
  }

  setWsWorker(wsWorker: WsWorker | undefined): void {
    this.wsWorker = wsWorker;
  }
}

import type { WsWorker } from '../../device/protocol/WsWorker';
import type * as XmlUtils from '../../device/utils/xml/XmlUtils';
import type { DeviceManagerBase } from '../stores/deviceStores';
import type { DeviceRecord } from '../types/device';
import type { LocaleContextValue } from './localeContext';
import { SharedSlot } from './sharedSlot';

/** The objects that other folders register at start. This file may import only their types. */
export interface PageInstances {
  deviceManager: DeviceManagerBase;
  wsWorker: WsWorker;
  xmlUtils: typeof XmlUtils;
  customDataDecryptor: object;
  loadingContext: object;
  localeContext: LocaleContextValue;
  allDiscoveredDevice: DeviceRecord[];
}

type Name = keyof PageInstances;

const slot: SharedSlot<GlobalInstances> = new SharedSlot(
  () => new GlobalInstances(),
  '[GlobalInstances] 使用壳层注入实例替换 chunk 本地单例',
);

/** The objects that exist once per page, for code that may not import their owners. */
export class GlobalInstances {
  static getInstance = () => slot.get();
  static setSharedInstance = (instance?: GlobalInstances | null) => slot.adopt(instance);

  private readonly held: Partial<PageInstances> = {};

  readonly getDeviceManager = this.requiredGetter('deviceManager', 'DeviceManager');
  readonly getWsWorker = this.requiredGetter('wsWorker', 'WsWorker');
  readonly getXmlUtils = this.requiredGetter('xmlUtils', 'XmlUtils');
  readonly getCustomDataDecryptor = this.requiredGetter('customDataDecryptor', 'CustomDataDecryptor');
  readonly findDeviceManager = () => this.held.deviceManager;
  readonly getLoadingContext = () => this.held.loadingContext;
  readonly getLocaleContext = () => this.held.localeContext;
  readonly getAllDiscoveredDevice = () => this.held.allDiscoveredDevice ?? [];

  readonly setDeviceManager = this.setter('deviceManager');
  readonly setWsWorker = this.setter('wsWorker');
  readonly setXmlUtils = this.setter('xmlUtils');
  readonly setCustomDataDecryptor = this.setter('customDataDecryptor');
  readonly setLoadingContext = this.setter('loadingContext');
  readonly setLocaleContext = this.setter('localeContext');
  readonly setAllDiscoveredDevice = this.setter('allDiscoveredDevice');

  private requiredGetter<Key extends Name>(name: Key, title: string): () => PageInstances[Key] {
    return () => {
      const instance: PageInstances[Key] | undefined = this.held[name];
      if (!instance) throw new Error(`${title} is not initialized.`);
      return instance;
    };
  }

  private setter<Key extends Name>(name: Key) {
    return (instance: PageInstances[Key] | undefined): void => {
      this.held[name] = instance;
    };
  }
}

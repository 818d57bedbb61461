import { keepIfEqual } from '../../../common/isEqual';
import { DEVICE_BLOCKING_STATES, DeviceDataScope, DeviceOnlineState } from '../../foundation/enums/device';
import { DEVICE_STORE_DEFAULTS, type DeviceSections, type DeviceState } from '../../foundation/stores/deviceSections';
import { DeviceManagerBase, DeviceStoreKey } from '../../foundation/stores/deviceStores';
import type { DeviceRecord } from '../../foundation/types/device';
import type { InterfaceDriverDetail } from '../../foundation/types/interface';
import { isDeviceAcceptedForLoading } from '../project/projectMembers';
import { DeviceDataInitializer } from './DeviceDataInitializer';
import { DeviceDataLoadScheduler, type LoadMode } from './loadQueue';
import { LOADED_SECTIONS } from './sectionLoaders';

/** The other scopes are data of the project, not of one device. */
const STORE_KEY_BY_SCOPE: Partial<Record<DeviceDataScope, DeviceStoreKey>> = {
  [DeviceDataScope.baseInfo]: DeviceStoreKey.baseInfo,
  [DeviceDataScope.subcards]: DeviceStoreKey.baseInfo,
  [DeviceDataScope.interfaces]: DeviceStoreKey.interfaceList,
  [DeviceDataScope.screens]: DeviceStoreKey.screenList,
  [DeviceDataScope.mosaic]: DeviceStoreKey.screenList,
  [DeviceDataScope.layers]: DeviceStoreKey.layerList,
  [DeviceDataScope.backups]: DeviceStoreKey.sourceBackup,
  [DeviceDataScope.oneCtrlMultiStatus]: DeviceStoreKey.oneCtrlMultiStatus,
};

/** What is known of a device outside the open project. No request gives the live backgrounds: they are only reported. */
const KEPT_OUTSIDE_PROJECT = [DeviceStoreKey.baseInfo, DeviceStoreKey.subcardList, DeviceStoreKey.liveBkgSourceList];

export const givesData = (device: DeviceRecord | undefined) =>
  device !== undefined &&
  device.online !== DeviceOnlineState.offline &&
  !DEVICE_BLOCKING_STATES.includes(device.status);

/** The page's device stores, and the loading that fills them. */
export class DeviceManager extends DeviceManagerBase {
  private projectGeneration = 0;
  private readonly dirty = new Map<string, Set<DeviceStoreKey>>();
  private readingCount = 0;
  /** By device and section, the number of the newest reading that was stored. */
  private readonly storedReadings = new Map<string, number>();
  private readonly scheduler = new DeviceDataLoadScheduler((sn, mode) => new DeviceDataInitializer(this, sn, mode));

  getProjectGeneration(): number {
    return this.projectGeneration;
  }

  /** From here on, no load that was started for the project before stores anything. */
  changeProject(identify: string | undefined): void {
    this.projectGeneration++;
    this.currentProjectIdentify = identify;
  }

  /** For a device that is no longer in the open project. */
  forgetDeviceData(sn: string): void {
    this.scheduler.cancel(sn);
    this.dirty.delete(sn);
    const kept = KEPT_OUTSIDE_PROJECT.map((key) => [key, this.getDeviceStoreByKey(sn, key)]);
    this.devices.get(sn)?.setState({ ...DEVICE_STORE_DEFAULTS, ...Object.fromEntries(kept) }, true);
  }

  canLoad(sn: string): boolean {
    return isDeviceAcceptedForLoading(sn) && givesData(this.getDeviceStoreByKey(sn, DeviceStoreKey.baseInfo));
  }

  /** Loads what is missing or dirty. True when the device's data can be used. */
  async requestDeviceDataLoad(sn: string, mode: LoadMode = 'foreground'): Promise<boolean> {
    return this.canLoad(sn) && this.scheduler.request(sn, mode);
  }

  /** A load that is under way may have read an older state, so it does not count. */
  reloadSections(sn: string, keys: readonly DeviceStoreKey[], mode: LoadMode = 'foreground'): Promise<boolean> {
    this.markDeviceDataDirty(sn, keys);
    return this.requestDeviceDataLoad(sn, mode);
  }

  /** Reports may have been missed, or the device has changed as a whole. */
  refreshDeviceBusinessData(sn: string, mode: LoadMode = 'background'): Promise<boolean> {
    this.scheduler.cancel(sn);
    return this.reloadSections(sn, LOADED_SECTIONS, mode);
  }

  refreshDeviceDataByScopes(sn: string, scopes: readonly DeviceDataScope[]): Promise<boolean> {
    return this.reloadSections(
      sn,
      scopes.flatMap((scope) => STORE_KEY_BY_SCOPE[scope] ?? []),
    );
  }

  /** Also ends the attempts to come. */
  stopLoading(sn: string): void {
    this.scheduler.cancel(sn);
  }

  /** For a load that should not follow at once, such as after a refused token. */
  loadLater(sn: string): void {
    this.scheduler.retryLater(sn);
  }

  markDeviceDataDirty(sn: string, keys: readonly DeviceStoreKey[]): void {
    this.dirty.set(sn, new Set([...(this.dirty.get(sn) ?? []), ...keys]));
  }

  isDeviceDataDirty(sn: string, key: DeviceStoreKey): boolean {
    return this.dirty.get(sn)?.has(key) ?? false;
  }

  markDeviceDataClean(sn: string, key: DeviceStoreKey): void {
    this.dirty.get(sn)?.delete(key);
  }

  /** Call it before the request leaves. What is stored keeps the changes that were reported meanwhile. */
  beginReading(sn: string, keys: readonly DeviceStoreKey[]) {
    const number = ++this.readingCount;
    const readings = keys.map((key) => ({ key, ...this.getJournal(sn, key).open() }));
    return {
      store: (sections: DeviceState): void => {
        for (const { key, catchUp } of readings) {
          const name = this.getSubscriptionIdentifier(sn, key);
          // Replies overtake each other too.
          if (sections[key] === undefined || number < (this.storedReadings.get(name) ?? 0)) continue;
          this.storedReadings.set(name, number);
          const value = catchUp(sections[key]) as DeviceSections[DeviceStoreKey];
          const old = this.getDeviceStoreByKey(sn, key);
          this.updateDeviceStoreByKey(sn, key, key === DeviceStoreKey.xml ? value : keepIfEqual(old, value));
        }
      },
      close(): void {
        for (const { close } of readings) close();
      },
    };
  }

  getCachedInterfaceDriverDetail(sn: string, interfaceId: number): InterfaceDriverDetail | undefined {
    return this.getDeviceStoreByKey(sn, DeviceStoreKey.interfaceDriverDetails)?.get(interfaceId);
  }

  updateInterfaceDriverDetail(sn: string, interfaceId: number, detail: InterfaceDriverDetail): void {
    this.changeDeviceSection(sn, DeviceStoreKey.interfaceDriverDetails, (old) => new Map(old).set(interfaceId, detail));
  }
}

export const deviceManager = new DeviceManager();

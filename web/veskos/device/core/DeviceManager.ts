import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { DEVICE_BLOCKING_STATES, DeviceOnlineState } from '../../foundation/enums/device';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { logger } from '../../foundation/logging/logger';
import type { Change } from '../../foundation/stores/change';
import {
  DEVICE_STORE_DEFAULTS,
  type DeviceSections,
  type DeviceState,
  type SectionValue,
} from '../../foundation/stores/deviceSections';
import { DeviceManagerBase, DeviceStoreKey } from '../../foundation/stores/deviceStores';
import type { DeviceRecord } from '../../foundation/types/device';
import type { InterfaceDriverDetail } from '../../foundation/types/interface';
import type { LayerRecord } from '../../foundation/types/layer';
import { readSeenTime } from '../../foundation/utils/readInputTime';
import { listDevicesInUse } from '../project/devicesInUse';
import { isDeviceAcceptedForLoading } from '../project/projectMembers';
import { NewestValues } from '../reports/NewestValues';
import { deviceReportBus, findReportUnderWay } from '../reports/reportBus';
import { findUnanswered } from '../reread/drawnAhead';
import { beginSeeing, isUnseen, noteMissedReports } from '../reread/missedReports';
import { isReadLater, readLater } from '../reread/readLater';
import { DeviceDataInitializer } from './DeviceDataInitializer';
import { DeviceDataLoadScheduler, type LoadMode } from './loadQueue';
import { findLoader, LOADED_SECTIONS, SECTIONS_ON_DEMAND } from './sectionLoaders';

/**
 * The sections that the page keeps for a device outside the open project. The live backgrounds are among them because
 * devices report them before it is known who belongs to the project.
 */
const KEPT_OUTSIDE_PROJECT = [DeviceStoreKey.baseInfo, DeviceStoreKey.subcardList, DeviceStoreKey.liveBkgSourceList];

/** Whether a device can be asked for its data: it is online, and no long work such as an upgrade blocks it. */
export const givesData = (device: DeviceRecord | undefined) =>
  device !== undefined &&
  device.online !== DeviceOnlineState.offline &&
  !DEVICE_BLOCKING_STATES.includes(device.status);

/**
 * The page's data of all devices, in one store for each, and the loading that fills these stores. A section that is
 * missing or may be out of date is marked dirty, and the next load of its device reads it.
 */
export class DeviceManager extends DeviceManagerBase {
  /**
   * The sections that are yet to be read, with the lowest number that the reading which has begun for them can have. It is
   * infinite before that has begun.
   */
  private readonly dirty = new Map<string, Map<DeviceStoreKey, number>>();
  /**
   * How new the values of each section are, by serial number and then by section. This outlives the project, because
   * replies and reports of its time may still come.
   */
  private readonly newestValues = new Map<string, Map<DeviceStoreKey, NewestValues<never>>>();
  private readonly scheduler = new DeviceDataLoadScheduler(
    (sn, mode, isHalfway) => new DeviceDataInitializer(this, sn, mode, isHalfway),
    () => this.listNeededFirst(),
  );

  /** Stops loading a device that has left the open project, and removes the data that is kept for members only. */
  forgetDeviceData(sn: string): void {
    this.scheduler.cancel(sn);
    this.dirty.delete(sn);
    const kept = KEPT_OUTSIDE_PROJECT.map((key) => [key, this.getDeviceStoreByKey(sn, key)]);
    this.devices.get(sn)?.setState({ ...DEVICE_STORE_DEFAULTS, ...Object.fromEntries(kept) }, true);
  }

  /**
   * Changes a section after a report or an edit. Of a report, only what is newer than the operator's own changes is taken
   * in. Where the page cannot tell, it reads the section.
   */
  override changeDeviceSection<Key extends DeviceStoreKey>(
    sn: string,
    key: Key,
    change: Change<SectionValue<Key>>,
  ): void {
    if (this.devices.has(sn)) this.getNewestValues(sn, key).change(change, findReportUnderWay());
  }

  /** Changes a section by what the device has just answered. That is no edit, so later reports may replace it. */
  storeAnswer<Key extends DeviceStoreKey>(sn: string, key: Key, change: Change<SectionValue<Key>>): void {
    if (this.devices.has(sn)) this.getNewestValues(sn, key).changeAsAnswered(change);
  }

  /** Changes a section by what the page works out from other sections. No report tells of that, and nobody has edited it. */
  deriveSection<Key extends DeviceStoreKey>(sn: string, key: Key, change: Change<SectionValue<Key>>): void {
    if (this.devices.has(sn)) this.getNewestValues(sn, key).derive(change);
  }

  /** Gives a value of a section for a press that turns it over, by what its operator had seen up to a moment. */
  readTurned<Key extends DeviceStoreKey, Part>(
    sn: string,
    key: Key,
    name: string,
    pick: (value: SectionValue<Key>) => Part,
    seenUntilMs = readSeenTime(),
  ): Part {
    return this.getNewestValues(sn, key).readTurned(name, pick, seenUntilMs);
  }

  private getNewestValues<Key extends DeviceStoreKey>(sn: string, key: Key): NewestValues<SectionValue<Key>> {
    const ofDevice = this.newestValues.get(sn) ?? new Map<DeviceStoreKey, NewestValues<never>>();
    const newest =
      ofDevice.get(key) ??
      new NewestValues<SectionValue<Key>>({
        read: () => this.readOrDefault(sn, key),
        write: (value) => void this.updateDeviceStoreByKey(sn, key, value as DeviceSections[Key] | undefined),
        ask: findLoader(key) && ((isOpen, pauseMs) => this.readAgain(sn, key, isOpen, pauseMs)),
        findUnanswered: () => findUnanswered(sn),
      });
    this.newestValues.set(sn, ofDevice.set(key, newest as NewestValues<never>));
    return newest as NewestValues<never> & NewestValues<SectionValue<Key>>;
  }

  /** Reads a section from the device again, like `readLater`. Sections that no request gives are left as they are. */
  readAgain(sn: string, key: DeviceStoreKey, isOpen?: () => boolean, pauseMs?: number): void {
    const section = findLoader(key)?.sections[0];
    if (!section) return;
    const read = () => this.reloadSections(sn, [section], 'background');
    readLater(this.getSubscriptionIdentifier(sn, section), sn, read, isOpen, pauseMs);
  }

  /**
   * Gives the devices that are loaded before the others: those in use. As long as there are none, it is the first of the
   * list that can be read, so that the operator soon has one to begin with.
   */
  private listNeededFirst(): ReadonlySet<string> {
    const inUse = listDevicesInUse();
    if (inUse.size > 0) return inUse;
    const { readiness } = useProjectDeviceStore.getState();
    const hasFailed = (sn: string) => ['failed', 'needsLogin'].includes(readiness[sn]?.stage ?? '');
    const first = useDeviceListStore.getState().deviceList.find(({ sn }) => this.canLoad(sn) && !hasFailed(sn));
    return new Set(first && [first.sn]);
  }

  canLoad(sn: string): boolean {
    return isDeviceAcceptedForLoading(sn) && givesData(this.getDeviceStoreByKey(sn, DeviceStoreKey.baseInfo));
  }

  /** Loads the dirty sections of a device. Resolves to true when the device's data can be used afterwards. */
  async requestDeviceDataLoad(sn: string, mode: LoadMode = 'foreground'): Promise<boolean> {
    return this.canLoad(sn) && this.scheduler.request(sn, mode);
  }

  /**
   * Reads these sections of a device again. A load that is already under way may have read them too early, so another
   * load follows it.
   */
  reloadSections(sn: string, keys: readonly DeviceStoreKey[], mode: LoadMode = 'foreground'): Promise<boolean> {
    this.markDeviceDataDirty(
      sn,
      keys.map((key) => findLoader(key)?.sections[0] ?? key),
    );
    return this.requestDeviceDataLoad(sn, mode);
  }

  /**
   * Notes that reports about a device may have been missed, or that all of it has changed. Whatever the page has read of it
   * is in doubt until it is read again. Gives those sections.
   */
  noteAllMissed(sn: string): readonly DeviceStoreKey[] {
    const inUse = SECTIONS_ON_DEMAND.filter((key) => this.getDeviceStoreByKey(sn, key) !== undefined);
    const sections = [...LOADED_SECTIONS, ...inUse];
    noteMissedReports(sn, sections);
    return sections;
  }

  /** Reads all of a device again that may have changed without a report. */
  refreshDeviceBusinessData(sn: string, mode: LoadMode = 'background'): Promise<boolean> {
    const sections = this.noteAllMissed(sn);
    if (this.canLoad(sn)) this.scheduler.makeWay(sn);
    else this.scheduler.cancel(sn);
    return this.reloadSections(sn, sections, mode);
  }

  /** Stops the load of a device and cancels the planned attempts to repeat it. */
  stopLoading(sn: string): void {
    this.scheduler.cancel(sn);
  }

  /**
   * Loads a device after a pause, which grows when this is called again before a load succeeds. After a refused token,
   * for example, loading at once could repeat the refusal without end.
   */
  loadLater(sn: string): void {
    this.scheduler.retryLater(sn);
  }

  markDeviceDataDirty(sn: string, keys: readonly DeviceStoreKey[]): void {
    const ofDevice = this.dirty.get(sn) ?? new Map<DeviceStoreKey, number>();
    for (const key of keys) ofDevice.set(key, Infinity);
    this.dirty.set(sn, ofDevice);
  }

  isDeviceDataDirty(sn: string, key: DeviceStoreKey): boolean {
    return this.dirty.get(sn)?.get(key) === Infinity;
  }

  /** Whether the page may lack the newest of a section, until a reading has brought it. */
  isReadingDue(sn: string, key: DeviceStoreKey): boolean {
    const { sections: [section] = [key], isUnreported = false } = findLoader(key) ?? {};
    const isWaiting = isReadLater(this.getSubscriptionIdentifier(sn, section));
    return isUnreported || isWaiting || isUnseen(sn, section) || Boolean(this.dirty.get(sn)?.has(section));
  }

  markDeviceDataClean(sn: string, key: DeviceStoreKey): void {
    this.dirty.get(sn)?.delete(key);
  }

  /**
   * Begins the reading of a dirty section, like `beginReading`. Whoever marks the section dirty from now on needs newer
   * data. Without a reply it has to be marked again.
   */
  beginLoading(sn: string, keys: readonly [DeviceStoreKey, ...DeviceStoreKey[]]): (sections: DeviceState) => void {
    this.dirty.get(sn)?.set(keys[0], tagSequence.newest() + 1);
    return this.beginReading(sn, keys);
  }

  /**
   * Prepares the storing of a reply. Call this before the request leaves, and the function that it gives with the reply.
   * What has changed meanwhile stays, as it may be newer. The sections are then unseen no more. `part` names what is read
   * of them where that is not all.
   */
  beginReading(sn: string, keys: readonly DeviceStoreKey[], part?: number): (sections: DeviceState) => void {
    const number = tagSequence.next();
    const readings = keys.map((key) => ({
      key,
      noteSeen: beginSeeing(sn, key),
      takeIn: this.getNewestValues(sn, key).beginReading(number, part) as (told: unknown) => boolean,
    }));
    return (sections) => {
      for (const { key, takeIn, noteSeen } of readings) {
        const dirty = this.dirty.get(sn);
        if ((dirty?.get(key) ?? Infinity) <= number) dirty?.delete(key);
        const told = sections[key];
        if (told === undefined) continue;
        const old = this.getDeviceStoreByKey(sn, key);
        if (!takeIn(told)) {
          if (key === DeviceStoreKey.layerList) logger.info('当前list-detail请求已过期，忽略响应', { sn, number });
          if (key === DeviceStoreKey.baseInfo) this.addOwnFields(sn, told as DeviceRecord);
          continue;
        }
        if (key === DeviceStoreKey.layerList && old !== this.getDeviceStoreByKey(sn, key))
          deviceReportBus.emit('layers-corrected', { sn, shownLayers: (old ?? []) as readonly LayerRecord[] });
        noteSeen();
      }
    };
  }

  /**
   * Adds what only the device itself tells to its record. The list of devices lacks these fields, and may have been read
   * while the device was asked for them.
   */
  private addOwnFields(sn: string, { usb, neutral }: DeviceRecord): void {
    const old = this.getDeviceStoreByKey(sn, DeviceStoreKey.baseInfo);
    if (!old) return;
    this.storeAnswer(sn, DeviceStoreKey.baseInfo, () => ({
      ...old,
      usb: usb ?? old.usb,
      neutral: neutral ?? old.neutral,
    }));
  }

  getCachedInterfaceDriverDetail(sn: string, interfaceId: number): InterfaceDriverDetail | undefined {
    return this.getDeviceStoreByKey(sn, DeviceStoreKey.interfaceDriverDetails)?.[interfaceId];
  }

  updateInterfaceDriverDetail(sn: string, interfaceId: number, detail: InterfaceDriverDetail): void {
    this.changeDeviceSection(sn, DeviceStoreKey.interfaceDriverDetails, (old) => ({ ...old, [interfaceId]: detail }));
  }
}

export const deviceManager = new DeviceManager();

import { create } from 'zustand';
import type { LeverTolerance } from '../../veskos/foundation/types/deskConfig';
import type { DeviceRecord } from '../../veskos/foundation/types/device';

/** A small desk as the device service lists it. */
export type SmallDesk = DeviceRecord;

/** Another device, such as a switcher that a small desk can work. */
export type BaseDevice = Pick<DeviceRecord, 'sn' | 'modelId' | 'deviceName' | 'ip'>;

/** For whom a small desk works. An empty text means nobody. */
export interface DeskBinding {
  /** The name by which small desks know the computer. */
  uuid: string;
  /** The serial number of the switcher. */
  deviceSn: string;
}

interface MiniPageState {
  /** All devices on the network but the small desks. */
  deviceBaseList: readonly BaseDevice[];
  /** The devices that have left, with the names that they had. */
  offlineDevices: Readonly<Record<string, Pick<BaseDevice, 'deviceName' | 'ip'>>>;
  orlanminiDeviceList: readonly SmallDesk[];
  /** The serial number of the small desk that the page shows. */
  selectedMiniDeviceKey: string;
  selectedMiniDeviceDetail: SmallDesk | undefined;
  /** For whom each small desk works, by its serial number. Absent until it has been read. */
  bindings: Readonly<Record<string, DeskBinding | 'unreadable' | undefined>>;
  /** How sensitive the levers are, by the serial number of their small desk. */
  miniTbarTolerance: Readonly<Record<string, readonly LeverTolerance[]>>;
  /** The state of the connection to the device service. */
  service: 'connecting' | 'connected' | 'lost';
  /** The state of the console's page. Without it this page does not know which computer it is on, and binds nothing. */
  console: 'asked' | 'there' | 'silent';

  setOrlanminiDeviceList(list: readonly SmallDesk[]): void;
  setBinding(sn: string, binding: DeskBinding | 'unreadable'): void;
  /** Replaces the list of one small desk. */
  setMiniTbarTolerance(sn: string, list: readonly LeverTolerance[]): void;
}

export const useMiniPageStore = create<MiniPageState>((set) => ({
  deviceBaseList: [],
  offlineDevices: {},
  orlanminiDeviceList: [],
  selectedMiniDeviceKey: '',
  selectedMiniDeviceDetail: undefined,
  bindings: {},
  miniTbarTolerance: {},
  service: 'connecting',
  console: 'asked',
  setOrlanminiDeviceList: (orlanminiDeviceList) => set({ orlanminiDeviceList }),
  setBinding: (sn, binding) => set(({ bindings }) => ({ bindings: { ...bindings, [sn]: binding } })),
  setMiniTbarTolerance: (sn, list) =>
    set(({ miniTbarTolerance }) => ({ miniTbarTolerance: { ...miniTbarTolerance, [sn]: list } })),
}));

/** Gives the record of a desk as it is now. */
export const findNewest = (desk: SmallDesk) =>
  useMiniPageStore.getState().orlanminiDeviceList.find(({ sn }) => sn === desk.sn) ?? desk;

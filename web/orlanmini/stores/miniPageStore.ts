import { create } from 'zustand';
import type { LeverTolerance } from '../../veskos/foundation/types/deskConfig';
import type { DeviceRecord } from '../../veskos/foundation/types/device';

/** A small desk as the device service lists it. */
export type SmallDesk = DeviceRecord;

interface MiniPageState {
  /** All other devices, such as the switchers that a small desk can work. */
  deviceBaseList: readonly DeviceRecord[];
  orlanminiDeviceList: readonly SmallDesk[];
  /** The serial number of the small desk that the page shows. */
  selectedMiniDeviceKey: string;
  selectedMiniDeviceDetail: SmallDesk | undefined;
  /** How sensitive the levers are, by the serial number of their small desk. */
  miniTbarTolerance: Readonly<Record<string, readonly LeverTolerance[]>>;
  /** Nothing is known before the first connection. */
  connection: 'connecting' | 'connected' | 'lost';

  setOrlanminiDeviceList(list: readonly SmallDesk[]): void;
  /** Replaces the list of one small desk. */
  setMiniTbarTolerance(sn: string, list: readonly LeverTolerance[]): void;
}

export const useMiniPageStore = create<MiniPageState>((set) => ({
  deviceBaseList: [],
  orlanminiDeviceList: [],
  selectedMiniDeviceKey: '',
  selectedMiniDeviceDetail: undefined,
  miniTbarTolerance: {},
  connection: 'connecting',
  setOrlanminiDeviceList: (orlanminiDeviceList) => set({ orlanminiDeviceList }),
  setMiniTbarTolerance: (sn, list) =>
    set(({ miniTbarTolerance }) => ({ miniTbarTolerance: { ...miniTbarTolerance, [sn]: list } })),
}));

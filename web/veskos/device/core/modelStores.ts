import { create } from 'zustand';
import { createAtom } from '../../foundation/stores/atom';
import type { DiscoveredConsole } from '../../foundation/types/deskConfig';

interface ConsoleDeviceListState {
  /** The consoles by their network address. */
  devices: Readonly<Record<string, DiscoveredConsole>>;
  /** How far the search for them is. Absent before the first one. */
  findState?: 'finding' | 'fail';
  setFindState(findState: ConsoleDeviceListState['findState']): void;
  setDevices(devices: ConsoleDeviceListState['devices']): void;
  getDeviceListModel(): ConsoleDeviceListState;
}

/** The other consoles, with which a desk configuration can be shared. @owner stores */
export const useConsoleDeviceListStore = create<ConsoleDeviceListState>((set, get) => ({
  devices: {},
  setDevices: (devices) => set({ devices }),
  setFindState: (findState) => set({ findState }),
  getDeviceListModel: get,
}));

/** Whether the key frames of presets run, as a device has reported last. @owner stores */
export const keyFrameStatusAtom = createAtom<boolean | undefined>('key-frame-status', undefined);

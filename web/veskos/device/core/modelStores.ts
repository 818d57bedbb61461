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

type Lists<Name extends string> = Record<Name, readonly unknown[]>;

export interface AllModal {
  screens: Lists<'allScreen' | 'screenList'>;
  layers: Lists<'layerList' | 'mvrLayerList'>;
  inputs: Lists<'inputSource' | 'cropSource' | 'mosicSource'>;
  preset: Lists<'presetList'> & { setting: { keyFrameStatus?: unknown } };
  medias: Lists<'mediaList'>;
  cues: Lists<'cueList'>;
}

/** The business lists that the preset and media views read. @owner stores */
export const allModalStore = createAtom<AllModal>('all-modal', {
  screens: { allScreen: [], screenList: [] },
  layers: { layerList: [], mvrLayerList: [] },
  inputs: { inputSource: [], cropSource: [], mosicSource: [] },
  preset: { setting: {}, presetList: [] },
  medias: { mediaList: [] },
  cues: { cueList: [] },
});

import { create } from 'zustand';
import type { LedScreenShare } from '../../foundation/types/topology';

export interface LedScreenState {
  /** One entry for each device of each LED screen of the open project. `fetchLedScreenList` brings it up to date. */
  ledScreenList: readonly LedScreenShare[];
  /** The side panel that is open on the LED screen page: the properties of the screen, or its correction. */
  ledScreenActiveSidebarType: 'screen' | 'correction' | undefined;
  /** Whether the LED screen page shows the gamut. */
  isGamut: boolean;
  selectNetworkRow: { sn: string; netportID: number } | undefined;
  /** The chosen canvases and cabinets of the diagram, by serial number. Without any, settings are about all of them. */
  currentCanvas: ReadonlyMap<string, readonly number[]>;
  currentCabinetIdsMap: ReadonlyMap<string, readonly number[]>;
  /** The keys of the chosen empty places. */
  currentEmptyCabinetIds: readonly string[];
  /**
   * The sub-screen that the brightness control is about, by the guid of its screen. Without one it is the whole screen.
   */
  selectedSubScreens: ReadonlyMap<string, number>;
  setLedScreenActiveSidebarType(type: LedScreenState['ledScreenActiveSidebarType']): void;
  setIsGamut(isGamut: boolean): void;
  setSelectNetworkRow(row: LedScreenState['selectNetworkRow']): void;
}

export const useLedScreenStore = create<LedScreenState>((set) => ({
  ledScreenList: [],
  ledScreenActiveSidebarType: undefined,
  isGamut: false,
  selectNetworkRow: undefined,
  currentCanvas: new Map(),
  currentCabinetIdsMap: new Map(),
  currentEmptyCabinetIds: [],
  selectedSubScreens: new Map(),
  setLedScreenActiveSidebarType: (ledScreenActiveSidebarType) => set({ ledScreenActiveSidebarType }),
  setIsGamut: (isGamut) => set({ isGamut }),
  setSelectNetworkRow: (selectNetworkRow) => set({ selectNetworkRow }),
}));

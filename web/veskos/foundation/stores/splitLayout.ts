import { createStore } from 'zustand/vanilla';

/** What stands beside the console on the main screen of a hardware console. */
export interface SplitLayoutSource {
  /** The multiviewer. */
  mvr: boolean;
  companionSetting: boolean;
}

interface SplitLayout {
  source: SplitLayoutSource;
  setSplitLayoutSource(source: SplitLayoutSource): void;
}

export const splitLayoutStore = createStore<SplitLayout>((set) => ({
  source: { mvr: false, companionSetting: false },
  setSplitLayoutSource: (source) => set({ source }),
}));

/** The console then has half of the screen. */
export const isHalfScreenSource = ({ mvr, companionSetting }: SplitLayoutSource) => mvr || companionSetting;

import { createStore } from 'zustand/vanilla';

/** The views that stand beside the console on the main screen of a hardware console. */
export interface SplitLayoutSource {
  /** Whether the multiviewer is shown. */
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

/** Whether the console has only half of the screen. */
export const isHalfScreenSource = ({ mvr, companionSetting }: SplitLayoutSource) => mvr || companionSetting;

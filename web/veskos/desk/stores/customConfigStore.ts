import { createStore } from 'zustand/vanilla';

interface CustomConfigState {
  /** Another console has sent a configuration of the desk to this one. */
  isReciveConfigShare: boolean;
  setIsReciveConfigShare(isReciveConfigShare: boolean): void;
}

/** The configurations of the desk, as the page works on them. */
export const CustomConfigStore = createStore<CustomConfigState>((set) => ({
  isReciveConfigShare: false,
  setIsReciveConfigShare: (isReciveConfigShare) => set({ isReciveConfigShare }),
}));

import { create } from 'zustand';
import { OnOff } from '../../foundation/enums/screen';

interface ScreenResourceState {
  /** Whether the operating page shows how much of the cards' resources each screen takes. */
  screenResouceState: OnOff;
  setScreenResouceState(state: OnOff): void;
}

export const useScreenResourceStateStore = create<ScreenResourceState>((set) => ({
  screenResouceState: OnOff.on,
  setScreenResouceState: (screenResouceState) => set({ screenResouceState }),
}));

import { createStore } from 'zustand/vanilla';

interface SettingPageState {
  /** Whether the dialog that tests a sending card is open. */
  showSenderTestModal: boolean;
  setShowSenderTestModal(isShown: boolean): void;
}

/** The state of the settings page, as far as other views must know it. @owner view */
export const useSettingPageStore = createStore<SettingPageState>((set) => ({
  showSenderTestModal: false,
  setShowSenderTestModal: (showSenderTestModal) => set({ showSenderTestModal }),
}));

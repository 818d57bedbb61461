import { createStore } from 'zustand/vanilla';

interface SettingPageState {
  /** Whether the dialog that tests a sending card is open. */
  showSenderTestModal: boolean;
  /** The key of the settings page that is shown. */
  settingPageKey: string;
  setShowSenderTestModal(isShown: boolean): void;
  setSettingPageKey(key: string): void;
}

/** The state of the settings page, as far as other views must know it. @owner view */
export const useSettingPageStore = createStore<SettingPageState>((set) => ({
  showSenderTestModal: false,
  settingPageKey: '',
  setShowSenderTestModal: (showSenderTestModal) => set({ showSenderTestModal }),
  setSettingPageKey: (settingPageKey) => set({ settingPageKey }),
}));

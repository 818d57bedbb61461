import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import type { Dictionary } from '../locale/dictionary';

/** What the page runs on: a desktop computer, or the hardware console. */
export type KitPlatform = 'pc' | 'console';

/** What only the page knows. It is kept outside the views, so that dialogs that are opened from code have it too. */
export interface KitSettings {
  platform: KitPlatform;
  /** Whether everything that can be pressed is large enough for a finger. A page without a mouse does so by itself. */
  isTouch: boolean;
  /** The page's dictionary of the current language. It is asked last: the kit speaks languages that a page lacks. */
  messages: Dictionary;
  /** Keeps small choices, such as which sections are folded, for longer than the page lives. */
  storedChoices?: { get(name: string): Promise<unknown>; set(name: string, value: unknown): Promise<void> };
}

const settingsStore = createStore<KitSettings>(() => ({ platform: 'pc', isTouch: false, messages: {} }));

/** Sets up the kit. A page calls this at its start, and again with `messages` when its language changes. */
export const configureKit = (settings: Partial<KitSettings>): void => settingsStore.setState(settings);

export const getKitSetting = <Name extends keyof KitSettings>(name: Name): KitSettings[Name] =>
  settingsStore.getState()[name];

export const useKitSetting = <Name extends keyof KitSettings>(name: Name): KitSettings[Name] =>
  useStore(settingsStore, (settings) => settings[name]);

import { expect } from 'vitest';
import { useLedScreenStore } from '../../web/veskos/api/stores/ledScreenStore';
import { useScreenStore } from '../../web/veskos/screens/stores/screenStore';
import { type LiveOptions, startLiveConsole } from './liveConsole';

export const findScreen = (guid: string) => useScreenStore.getState().allScreen.find((screen) => screen.guid === guid);

export const findRow = (guid: string) => useScreenStore.getState().screenList.find(({ id }) => id === guid);

/** Starts the live console, and waits until it has all its screens. */
export async function startLiveScreens(options: LiveOptions = {}) {
  const page = await startLiveConsole(options);
  if (options.waits !== false) await expect.poll(() => useLedScreenStore.getState().ledScreenList).toHaveLength(1);
  return page;
}

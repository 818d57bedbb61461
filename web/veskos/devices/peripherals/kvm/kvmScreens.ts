import type { KvmPresetRecord, KvmScreenRecord } from '../../../foundation/types/peripherals';

const NEW_SCREEN = { screenWidth: 1920, screenHeight: 1080 };

/** The number of tiles on a page of a preset's screens. */
export const TILES_PER_PAGE = 5;

export const countPages = (screens: readonly KvmScreenRecord[]) =>
  Math.max(1, Math.ceil(screens.length / TILES_PER_PAGE));

export type KvmSettings = Omit<KvmPresetRecord, 'id' | 'active'>;

/** Adds screens of the common size, or takes away the last ones. A main screen that is gone gives way to the first. */
export function setScreenCount(settings: KvmSettings, count: number, presetID: number): KvmSettings {
  const { mediaScreens, mainScreenIndex } = settings;
  const added = Array.from({ length: Math.max(0, count - mediaScreens.length) }, (_, place) => ({
    presetID,
    screenIndex: mediaScreens.length + place + 1,
    ...NEW_SCREEN,
  }));
  return {
    ...settings,
    mediaScreens: [...mediaScreens.slice(0, count), ...added],
    mainScreenIndex: mainScreenIndex > count ? 1 : mainScreenIndex,
  };
}

export const resizeScreen = (
  settings: KvmSettings,
  screenIndex: number,
  size: Partial<Pick<KvmScreenRecord, 'screenWidth' | 'screenHeight'>>,
): KvmSettings => ({
  ...settings,
  mediaScreens: settings.mediaScreens.map((screen) =>
    screen.screenIndex === screenIndex ? { ...screen, ...size } : screen,
  ),
});

import { ScreenType } from '../../foundation/enums/screen';

interface ScreenWithOutputs {
  type: ScreenType;
  mosaic?: { outputs?: readonly unknown[] };
}

export const findScreenByGuid = <Screen extends { guid: string }>(
  guid: string | undefined,
  screens: readonly Screen[],
) => screens.find((screen) => screen.guid === guid);

/**
 * Picks the screens that can show something. An LED screen needs no outputs for that, and a screen whose outputs are
 * not known is taken to have some.
 */
export const getScreensWithOutputs = <Screen extends ScreenWithOutputs>(screens: readonly Screen[]) =>
  screens.filter(({ type, mosaic }) => type === ScreenType.LED || mosaic?.outputs?.length !== 0);

/** Whether a screen can show nothing. */
export const isEmptyScreen = (screen: ScreenWithOutputs) => getScreensWithOutputs([screen]).length === 0;

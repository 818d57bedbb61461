import { OnOff, ScreenType } from '../../foundation/enums/screen';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import type { LayerOnScreen } from '../layerRules/layerLookup';

interface ScreenWithOutputs {
  type: ScreenType;
  mosaic?: { outputs?: readonly unknown[] };
}

type SummaryField = 'mosaic' | 'screenIdObj' | 'screenId' | 'canvasInfoList' | 'physicalSize' | 'screenWorkMode';

export const findScreenByGuid = <Screen extends { guid: string }>(
  guid: string | undefined,
  screens: readonly Screen[],
) => screens.find((screen) => screen.guid === guid);

/** Gives what the placement of a layer needs to know of a screen. */
export function getScreenSummary<Screen extends { guid: string } & Partial<Pick<DeviceScreenInfo, SummaryField>>>(
  guid: string | undefined,
  screens: readonly Screen[],
):
  | (Pick<Screen, Exclude<SummaryField, 'screenWorkMode'> | 'guid'> & { screenMode: Screen['screenWorkMode'] })
  | undefined {
  const screen = findScreenByGuid(guid, screens);
  if (!screen) return undefined;
  const { mosaic, screenIdObj, screenId, canvasInfoList, screenWorkMode: screenMode, physicalSize } = screen;
  return { mosaic, screenIdObj, screenId, canvasInfoList, screenMode, physicalSize, guid: screen.guid };
}

/**
 * Picks the screens that can show something. An LED screen needs no outputs for that, and a screen whose outputs are
 * not known is taken to have some.
 */
export const getScreensWithOutputs = <Screen extends ScreenWithOutputs>(screens: readonly Screen[]) =>
  screens.filter(({ type, mosaic }) => type === ScreenType.LED || mosaic?.outputs?.length !== 0);

/** Whether a screen can show nothing. */
export const isEmptyScreen = (screen: ScreenWithOutputs) => getScreensWithOutputs([screen]).length === 0;

/** Gives the layers whose screen has outputs and is not frozen. */
export function getLayersOnLiveScreens<Layer extends LayerOnScreen>(
  layers: readonly Layer[],
  screens: readonly (ScreenWithOutputs & { guid: string; freeze?: OnOff })[],
): Layer[] {
  const live = getScreensWithOutputs(screens).filter(({ freeze }) => freeze !== OnOff.on);
  const guids = new Set(live.map(({ guid }) => guid));
  return layers.filter(({ layerIdObj }) => guids.has(layerIdObj.screenGuid));
}

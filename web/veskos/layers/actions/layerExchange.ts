// An exchange is the moment in which a cut, the end of a take or a preset gives the ids of a region to other layers. What is
// edited then waits for the new layers, and goes on with those that are still there.
import type { LayerOnScreen } from '../../device/layerRules/layerLookup';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { watchFields } from '../../foundation/stores/storeFields';
import { useEditorStore } from '../layerEditorStore';

const isHeldAs = ({ layerIdObj }: LayerOnScreen, ...types: readonly ScreenLoadingType[]): boolean =>
  useEditorStore
    .getState()
    .screenBlockList.some(({ guid, loadingType }) => guid === layerIdObj.screenGuid && types.includes(loadingType));

/** Whether the layer's screen is cut or taken. */
export const isGoingOnAir = (layer: LayerOnScreen) => isHeldAs(layer, ScreenLoadingType.cut, ScreenLoadingType.take);

/** Whether the preview can be seen on air, by a switch or a T-bar that is mid-way. */
export const isPreviewSeen = (layer: LayerOnScreen) => isGoingOnAir(layer) || isHeldAs(layer, ScreenLoadingType.tbar);

export const isExchanging = ({ layerIdObj: { screenGuid, sceneType } }: LayerOnScreen): boolean =>
  useEditorStore
    .getState()
    .screenBlockList.some(({ guid, exchanging }) => guid === screenGuid && exchanging.includes(sceneType));

/** Waits until the page knows the layers of these regions. Gives nothing when it does. */
export function untilExchanged(places: readonly LayerOnScreen[]): Promise<void> | undefined {
  if (!places.some(isExchanging)) return undefined;
  return new Promise((resolve) => {
    const stop = watchFields(useEditorStore, ['screenBlockList'], () => {
      if (places.some(isExchanging)) return;
      stop();
      resolve();
    });
  });
}

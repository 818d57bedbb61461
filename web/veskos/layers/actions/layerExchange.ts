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
export const untilExchanged = (places: readonly LayerOnScreen[]) => untilNot(() => places.some(isExchanging));

/** Waits until a preset that is being saved has the look of the layer's screen. Gives nothing when none is saved. */
export const untilSaved = (layer: LayerOnScreen) => untilNot(() => isHeldAs(layer, ScreenLoadingType.save));

function untilNot(isHeld: () => boolean): Promise<void> | undefined {
  if (!isHeld()) return undefined;
  return new Promise((resolve) => {
    const stop = watchFields(useEditorStore, ['screenBlockList'], () => {
      if (isHeld()) return;
      stop();
      resolve();
    });
  });
}

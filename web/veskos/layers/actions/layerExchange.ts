// An exchange is the moment in which a cut, the end of a take or a preset gives the ids of a region to other layers. What is
// edited then waits for the new layers, and goes on with those that are still there.
import type { LayerOnScreen } from '../../device/layerRules/layerLookup';
import { watchFields } from '../../foundation/stores/storeFields';
import { useEditorStore } from '../layerEditorStore';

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

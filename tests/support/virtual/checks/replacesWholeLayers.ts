import { LayerTypeBit } from '../../../../web/veskos/foundation/enums/deviceData';
import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import { findCause } from '../causes';
import type { MakeCheck, Step } from '../Stage';
import { listChangedLayers } from './layerLives';

/** Says that a switch or preset has overtaken the key. What was left to do for it could by now hit what is on air. */
const OVERTAKEN = /^The screen has just changed/;

/** A key that makes the selected layer anew, with a source of another device, leaves neither none nor two of it. */
export const replacesWholeLayers: MakeCheck = ({ report, listWords }) => {
  /** How many layers there are more because of each such key. */
  const surplus = new Map<Step | undefined, number>();

  return {
    onStep(step) {
      // The end of the project ends the press, of which the page may not have heard yet that it has made a layer.
      if (step.name === 'reopenProject') surplus.clear();
      const isReplacing =
        step.by === 'desk' && step.name === 'source' && useEditorStore.getState().selectedLayerIdData.length > 0;
      if (isReplacing) surplus.set(step, 0);
    },
    onChange(change) {
      let count = surplus.get(findCause());
      // No page can help it that a request reaches the devices twice.
      if (count === undefined || !change.request || change.isCopy) return;
      for (const { was, is } of listChangedLayers(change)) {
        const layer = is ?? was;
        // A logo lies over the layers of its region, and replaces none that is selected. A cut layer goes with its fill.
        if (layer?.layerIdObj.type !== LayerTypeBit.logo && !layer?.fillId) count += (is ? 1 : 0) - (was ? 1 : 0);
      }
      surplus.set(findCause(), count);
    },
    atRest() {
      for (const [step, count] of surplus) {
        const isOvertaken = count > 0 && listWords(step).some((text) => OVERTAKEN.test(text));
        if (count !== 0 && !isOvertaken)
          report(`a source key leaves ${count > 0 ? 'two layers' : 'no layer'} in place of one`);
      }
    },
  };
};

import { LayerTypeBit } from '../../../../web/veskos/foundation/enums/deviceData';
import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import { findCause } from '../causes';
import type { MakeCheck, Step } from '../Stage';
import { listChangedLayers } from './layerLives';

/** Says that a switch or preset has overtaken the key. What was left to do for it could by now hit what is on air. */
const OVERTAKEN = /^The screen has just changed/;
/** Says that the answer was lost. When others change the layers as well, the page cannot find the new one by itself. */
const DOUBT = /may have been done/;

interface Press {
  /** How many layers there are more because of it. */
  surplus: number;
  /** The layers that it may replace, without those that another press has deleted before the new one was there. */
  old: readonly string[];
  /** The deletions that a fault has kept from the devices. With that of the old layer and of the new one, both stay. */
  failed: Set<string>;
  /** Whether another console has done something since. */
  isBesideOthers?: boolean;
}

/** A key that makes the selected layer anew, with a source of another device, leaves neither none nor two of it. */
export const replacesWholeLayers: MakeCheck = ({ report, listWords }) => {
  const presses = new Map<Step | undefined, Press>();

  return {
    onStep(step) {
      // The end of the project ends the press, of which the page may not have heard yet that it has made a layer.
      if (step.name === 'reopenProject') presses.clear();
      const old = useEditorStore.getState().selectedLayerIdData.map(({ sn, id }) => `${sn} ${id}`);
      if (step.by === 'desk' && step.name === 'source' && old.length > 0)
        presses.set(step, { surplus: 0, old, failed: new Set() });
    },
    onOther() {
      for (const press of presses.values()) press.isBesideOthers = true;
    },
    onChange(change) {
      const press = presses.get(findCause());
      if (!press && change.request === 'DELETE layers') {
        const gone = listChangedLayers(change).flatMap(({ name, is }) => (is ? [] : name));
        for (const one of presses.values()) {
          const left = one.old.filter((name) => !gone.includes(name));
          // With the new layer there already, another press has done what was left to do.
          if (one.surplus > 0) one.surplus -= one.old.length - left.length;
          else one.old = left;
        }
      }
      // No page can help it that a request reaches the devices twice.
      if (!press || !change.request || change.isCopy) return;
      for (const { was, is } of listChangedLayers(change)) {
        const layer = is ?? was;
        // A logo lies over the layers of its region, and replaces none that is selected. A cut layer goes with its fill.
        if (layer?.layerIdObj.type !== LayerTypeBit.logo && !layer?.fillId)
          press.surplus += (is ? 1 : 0) - (was ? 1 : 0);
      }
    },
    onReply(name, isAccepted, isByFault, body) {
      if (name === 'DELETE layers' && !isAccepted && isByFault) presses.get(findCause())?.failed.add(body);
    },
    atRest() {
      for (const [step, { surplus, old, failed, isBesideOthers }] of presses) {
        const isTold = listWords(step).some((text) => OVERTAKEN.test(text) || (isBesideOthers && DOUBT.test(text)));
        const isExcused = old.length === 0 || failed.size > 1 || isTold;
        if (surplus < 0 || (surplus > 0 && !isExcused))
          report(`a source key leaves ${surplus > 0 ? 'two layers' : 'no layer'} in place of one`);
      }
    },
  };
};

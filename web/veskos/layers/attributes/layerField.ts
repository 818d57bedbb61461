import { isEqual } from '../../../common/isEqual';
import { type Edit, optimisticChange } from '../../api/changes/optimisticChange';
import type { ServiceReply } from '../../api/client/serviceReply';
import { findLayer } from '../../device/layerRules/layerLookup';
import type { LayerRecord } from '../../foundation/types/layer';
import { findEditableLayers } from '../actions/editRequests';
import { type LayerRef, refTo } from '../actions/layerRefs';
import { changeLayerModel } from '../changeLayers';
import type { EditorLayer } from '../editorTypes';
import { type LayerEdit, NOT_DONE } from '../history/layerHistory';
import { useEditorStore } from '../layerEditorStore';
import type { LayerBarFinder } from '../lookups/editBars';
import { addInternalLayerUpdateKey } from '../ownEdits';

interface FieldRules<Value> {
  send(sn: string, edits: Edit<Value>[]): Promise<ServiceReply>;
  /**
   * Asks whether the device can make the change, before anything is drawn. If it cannot, this function also tells the
   * operator.
   */
  assess?(sn: string, edits: Edit<Value>[]): Promise<boolean>;
  findBar?: LayerBarFinder;
}

/**
 * Makes the function for changes of one field, such as the lock of layers. For layers of one device it gives the edit
 * that draws the new values at once, sends them, and can be taken back.
 */
export function layerField<Field extends keyof LayerRecord>(field: Field, rules: FieldRules<LayerRecord[Field]>) {
  type Value = LayerRecord[Field];
  const read = (layer: LayerRecord): Value => layer[field];
  const change = optimisticChange<Value>({
    read({ sn, id }) {
      const layer = findLayer(useEditorStore.getState().layerList, { sn, layerId: id });
      return layer && read(layer);
    },
    draw(edits) {
      for (const { sn, id, value } of edits) addInternalLayerUpdateKey(field, sn, id, value);
      changeLayerModel(edits.map(({ sn, id, value }) => ({ sn, layerId: id, [field]: value })));
    },
    send: rules.send,
  });

  /** The values are worked out in the edit's turn, so that they build on the edits before it. */
  const setValues =
    (refs: readonly LayerRef[], toValue: (layer: EditorLayer) => Value): LayerEdit =>
    async () => {
      if (refs.length === 0) return { isDone: true };
      const layers = findEditableLayers(refs, rules.findBar);
      if (!layers) return NOT_DONE;
      const edits = layers.map((layer) => ({ sn: layer.sn, id: layer.layerId, value: toValue(layer) }));
      const isAllowed =
        !rules.assess || ((await rules.assess(layers[0].sn, edits)) && findEditableLayers(refs, rules.findBar));
      if (!isAllowed || !(await change(edits)).isAccepted) return NOT_DONE;
      const hasChanged = layers.some((layer, at) => !isEqual(read(layer), edits[at]?.value));
      const old = new Map(layers.map((layer) => [refTo(layer), read(layer)]));
      return {
        isDone: true,
        reversal: hasChanged ? setValues(refs, (layer) => old.get(refTo(layer)) ?? read(layer)) : undefined,
      };
    };

  return (layers: readonly EditorLayer[], toValue: (layer: EditorLayer) => Value) =>
    setValues(layers.map(refTo), toValue);
}

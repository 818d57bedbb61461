import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import type { MakeCheck } from '../Stage';
import { listChangedLayers } from './layerLives';

/** A key that makes the selected layer anew, with a source of another device, leaves neither none nor two of it. */
export const replacesWholeLayers: MakeCheck = ({ report }) => {
  /** How many layers there are more than before the key. */
  let surplus: number | undefined;

  return {
    onStep({ by, name }) {
      if (by === 'fault' || (by === 'own' && name === 'select')) return;
      const isReplacing =
        by === 'desk' && name === 'source' && useEditorStore.getState().selectedLayerIdData.length > 0;
      // The work of an earlier source key may still go on.
      surplus = isReplacing ? (surplus ?? 0) : undefined;
    },
    onChange(change) {
      if (surplus === undefined || change.isFromOther || !change.request) return;
      for (const { was, is } of listChangedLayers(change)) surplus += (is ? 1 : 0) - (was ? 1 : 0);
    },
    atRest() {
      if (surplus && surplus > 0) report('a source key leaves two layers in place of one', { surplus });
      if (surplus && surplus < 0) report('a source key leaves no layer in place of one', { surplus });
    },
  };
};

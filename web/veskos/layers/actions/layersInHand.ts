// The layers that the operator moves. They are in hand until all edits are over that were made before they were let go. So
// an undo or a tool that a slow device carries out late does not pull them away.
import { ownedBy } from '../../api/stores/owners';
import type { LayerKey } from '../../device/layerRules/layerLookup';
import { type LayerRef, refTo } from './layerRefs';

const hands = ownedBy('project', new Set<readonly LayerRef[]>());

/** Notes that layers are in hand. Gives the function that ends this. */
export function takeInHand(layers: readonly LayerKey[]): () => void {
  const refs = layers.map(refTo);
  hands.add(refs);
  return () => {
    hands.delete(refs);
  };
}

export const isInHand = (layer: LayerKey) => [...hands].some((refs) => refs.includes(refTo(layer)));

// A device gives the id of a deleted layer to the next new one, and a take gives every id to another layer. So an edit
// that waits, in the queue or in the history, holds a reference: that names one layer for its whole life.
import { findLayer, type LayerKey } from '../../device/layerRules/layerLookup';
import { useEditorStore } from '../layerEditorStore';

export interface LayerRef {
  readonly sn: string;
  /** The id that the layer has now. It changes when the layer is made again. */
  layerId: number;
}

const living = new Map<string, LayerRef>();

const nameOf = ({ sn, layerId }: LayerKey) => `${layerId} ${sn}`;

export function refTo({ sn, layerId }: LayerKey): LayerRef {
  const ref = living.get(nameOf({ sn, layerId })) ?? { sn, layerId };
  living.set(nameOf(ref), ref);
  return ref;
}

export const isLiving = (ref: LayerRef) => living.get(nameOf(ref)) === ref;

export const findReferredLayer = (ref: LayerRef) =>
  isLiving(ref) ? findLayer(useEditorStore.getState().layerList, ref) : undefined;

export function reviveRef(ref: LayerRef, layerId: number): void {
  ref.layerId = layerId;
  living.set(nameOf(ref), ref);
}

export function endRefs(isEnded: (ref: LayerRef) => boolean): void {
  for (const [name, ref] of living) if (isEnded(ref)) living.delete(name);
}

// The rectangles that are drawn before their devices have them.

import type { Rectangle } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import type { LayerWindowEntry } from '../../device/geometry/layerWindow';
import { addCutCompanionWindows } from '../../device/layerRules/cutCompanions';
import { readAgain } from '../../device/reports/readReport';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { changeLayerModel } from '../changeLayers';
import { useEditorStore } from '../layerEditorStore';
import { addInternalLayerUpdateKey } from '../ownEdits';
import { findReferredLayer, type LayerRef } from './layerRefs';

export type LayerWindows = ReadonlyMap<LayerRef, Rectangle>;

interface Ahead {
  /** The last rectangle that the device is known to have. */
  accepted: Rectangle;
  drawn: Rectangle;
  holderCount: number;
}

const aheads = new Map<LayerRef, Ahead>();

/** With an entry for each cut layer that follows. */
export const toWindowEntries = (windows: LayerWindows): LayerWindowEntry[] =>
  addCutCompanionWindows(
    [...windows].map(([{ sn, layerId }, window]) => ({ layerId, sn, window })),
    useEditorStore.getState().layerList,
  );

/** Call it before drawing. When the last holder of a layer lets go, the layer is drawn as its device has it. */
export function holdWindows(refs: readonly LayerRef[]): () => void {
  const held = refs.flatMap((ref) => {
    const window = findReferredLayer(ref)?.window;
    if (!window) return [];
    const ahead = aheads.get(ref) ?? { accepted: window, drawn: window, holderCount: 0 };
    aheads.set(ref, ahead);
    ahead.holderCount++;
    return { ref, ahead };
  });
  return () => {
    for (const { ref, ahead } of held.splice(0)) if (--ahead.holderCount === 0) settle(ref);
  };
}

export function drawWindows(windows: LayerWindows): void {
  const drawn = new Map([...windows].filter(([ref]) => aheads.has(ref) && findReferredLayer(ref)));
  note('drawn', drawn);
  const entries = toWindowEntries(drawn);
  for (const { sn, layerId, window } of entries) addInternalLayerUpdateKey('window', sn, layerId, window);
  changeLayerModel(entries);
}

/** They are drawn once more: a read that left between drawing and sending brings the old rectangles. */
export function acceptWindows(windows: LayerWindows): void {
  note('accepted', windows);
  const newest = [...aheads].filter(([ref]) => windows.has(ref) && findReferredLayer(ref));
  changeLayerModel(toWindowEntries(new Map(newest.map(([ref, { drawn }]) => [ref, drawn]))));
}

export const getAcceptedWindows = (refs: Iterable<LayerRef>): LayerWindows =>
  new Map([...refs].flatMap((ref) => (aheads.has(ref) ? [[ref, aheads.get(ref)?.accepted as Rectangle]] : [])));

/** With no edit under way, that is a hand which holds a layer where its device cannot have it. */
export const isAnyWindowAhead = () =>
  [...aheads].some(([ref, { accepted, drawn }]) => findReferredLayer(ref) && !isEqual(accepted, drawn));

/** Takes back all that is drawn ahead of this device. */
export function settleDeviceWindows(sn: string): void {
  for (const ref of aheads.keys()) if (ref.sn === sn) settle(ref);
}

function note(field: 'accepted' | 'drawn', windows: LayerWindows): void {
  for (const [ref, window] of windows) {
    const ahead = aheads.get(ref);
    if (ahead) ahead[field] = window;
  }
}

function settle(ref: LayerRef): void {
  const ahead = aheads.get(ref);
  if (!ahead) return;
  const { accepted, drawn } = ahead;
  // Somebody else has written here meanwhile, and only the device knows who came last.
  const isInDoubt = !isEqual(findReferredLayer(ref)?.window, drawn);
  if (!isEqual(drawn, accepted)) drawWindows(new Map([[ref, accepted]]));
  aheads.delete(ref);
  if (isInDoubt) readAgain(ref.sn, DeviceStoreKey.layerList);
}

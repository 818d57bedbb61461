// The rectangles that are drawn before their devices have them.

import type { Rectangle } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import type { LayerWindowEntry } from '../../device/geometry/layerWindow';
import { addCutCompanionWindows } from '../../device/layerRules/cutCompanions';
import { uniqueLayerSns } from '../../device/layerRules/layersByDevice';
import { readAgain } from '../../device/reports/readReport';
import { holdRereadsUntil } from '../../device/reread/drawnAhead';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { changeLayerModel } from '../changeLayers';
import { useEditorStore } from '../layerEditorStore';
import { findReferredLayer, type LayerRef } from './layerRefs';

export type LayerWindows = ReadonlyMap<LayerRef, Rectangle>;

/**
 * A layer that is drawn ahead, which means before its device has taken the change. What the device really has is kept,
 * so that the page can return to it.
 */
interface Ahead {
  /** The last rectangle that the device is known to have. */
  accepted: Rectangle;
  /** The rectangle that the page has drawn last. */
  drawn: Rectangle;
  /** How many gestures and edits are moving the layer now. */
  holderCount: number;
}

const aheads = new Map<LayerRef, Ahead>(); // @owner request

/** The entries of a window request: one for each layer, and one for its cut layer, which moves along with it. */
export const toWindowEntries = (windows: LayerWindows): LayerWindowEntry[] =>
  addCutCompanionWindows(
    [...windows].map(([{ sn, layerId }, window]) => ({ layerId, sn, window })),
    useEditorStore.getState().layerList,
  );

/**
 * Begins to remember what the devices have of these layers. Call it before drawing ahead. Gives the function that lets
 * the layers go: when the last holder of a layer has called it, the layer is drawn as its device has it.
 */
export function holdWindows(refs: readonly LayerRef[]): () => void {
  let letGo = () => {};
  const released = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  holdRereadsUntil(uniqueLayerSns(refs), released);
  const held = refs.flatMap((ref) => {
    const window = findReferredLayer(ref)?.window;
    if (!window) return [];
    const ahead = aheads.get(ref) ?? { accepted: window, drawn: window, holderCount: 0 };
    aheads.set(ref, ahead);
    ahead.holderCount++;
    return { ref, ahead };
  });
  return () => {
    letGo();
    for (const { ref, ahead } of held.splice(0)) if (--ahead.holderCount === 0) settle(ref);
  };
}

/** Draws rectangles ahead of the devices. Only layers that are held are drawn. */
export function drawWindows(windows: LayerWindows): void {
  const drawn = new Map([...windows].filter(([ref]) => aheads.has(ref) && findReferredLayer(ref)));
  note('drawn', drawn);
  changeLayerModel(toWindowEntries(drawn));
}

/** Notes that the device has taken these rectangles. */
export const acceptWindows = (windows: LayerWindows) => note('accepted', windows);

export const getAcceptedWindows = (refs: Iterable<LayerRef>): LayerWindows =>
  new Map([...refs].flatMap((ref) => (aheads.has(ref) ? [[ref, aheads.get(ref)?.accepted as Rectangle]] : [])));

export const areOnDevice = (windows: LayerWindows) => {
  const accepted = getAcceptedWindows(windows.keys());
  return [...windows].every(([ref, window]) => isEqual(accepted.get(ref), window));
};

/** Draws the held layers of this device where the device has them, and gives up what was drawn ahead. */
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
  // The page no longer shows what was drawn here, so somebody else has moved the layer meanwhile. Only the device knows
  // who came last.
  const isInDoubt = !isEqual(findReferredLayer(ref)?.window, drawn);
  if (!isEqual(drawn, accepted)) drawWindows(new Map([[ref, accepted]]));
  aheads.delete(ref);
  if (isInDoubt) readAgain(ref.sn, DeviceStoreKey.layerList);
}

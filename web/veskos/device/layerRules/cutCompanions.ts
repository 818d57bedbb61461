// A cut layer gives the picture of its fill layer a shape. Both layers are moved, copied and deleted together.

import type { Rectangle } from '../../../common/geometry/shapes';
import { OnOff } from '../../foundation/enums/screen';
import { CANVAS_LIMITS } from '../../foundation/tables/canvasLimits';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { LayerWindowEntry } from '../geometry/layerWindow';
import { findLayer, type LayerKey } from './layerLookup';

type CutLayer = LayerKey & { fillId?: number; cutFill?: { relative?: Rectangle } };
type FillLayer = LayerKey & { cutId?: number; cutFill?: { enable: OnOff } };

/** Gives the window of a cut layer. `relative` is its place within the window of its fill layer, in per cent. */
export function getCutWindow(fill: Rectangle, relative: Rectangle): Rectangle {
  const share = (length: number, percent: number) => Math.round((length * percent) / 100);
  return {
    x: fill.x + share(fill.width, relative.x),
    y: fill.y + share(fill.height, relative.y),
    width: Math.max(share(fill.width, relative.width), CANVAS_LIMITS.minw),
    height: Math.max(share(fill.height, relative.height), CANVAS_LIMITS.minh),
  };
}

/** Whether a device has told the place of a cut layer. It leaves out what is zero, so an untold place is all zeros. */
const isTold = (place: Rectangle | undefined): place is Rectangle => Object.values(place ?? {}).some(Boolean);

/**
 * Adds the cut layers to the entries of a window request, so that they follow their fill layers. A cut layer that
 * already has an entry keeps it, and one whose place is not known stays. `layers` may be all layers.
 */
export function addCutCompanionWindows<Entry extends LayerWindowEntry>(
  entries: readonly Entry[],
  layers: readonly CutLayer[],
): Entry[] {
  const followers = layers.filter((layer) => layer.fillId && !findLayer(entries, layer));
  const companions = entries.flatMap((entry) =>
    followers.flatMap(({ layerId, sn, fillId, cutFill }) =>
      sn === entry.sn && fillId === entry.layerId && isTold(cutFill?.relative)
        ? [{ ...entry, layerId, window: getCutWindow(entry.window, cutFill.relative) }]
        : [],
    ),
  );
  return [...entries, ...companions];
}

export const getCutCompanionIds = (keys: readonly DeviceKey[], layers: readonly FillLayer[]): LayerKey[] =>
  keys.flatMap(({ id, sn }) => {
    const fill = findLayer(layers, { layerId: id, sn });
    if (!fill?.cutId || fill.cutFill?.enable !== OnOff.on) return [];
    const cut = { layerId: fill.cutId, sn };
    return findLayer(layers, cut) ? [cut] : [];
  });

/** Makes the entries of a delete request: the items, then those of their cut layers that are not among them. */
export function withCutCompanions(items: readonly DeviceKey[], layers: readonly FillLayer[]): LayerKey[] {
  const entries = items.map((item) => ({ layerId: item.id, ...item }));
  return [...entries, ...getCutCompanionIds(items, layers).filter((cut) => !findLayer(entries, cut))];
}

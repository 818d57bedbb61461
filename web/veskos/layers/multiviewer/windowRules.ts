// The rules for the places of a multiviewer's windows. Unlike layers they never cover each other, and never leave their
// screen.
import { isRectContained, isRectIntersecting } from '../../../common/geometry/rectangles';
import type { Rectangle } from '../../../common/geometry/shapes';
import type { LayerWindowEntry } from '../../device/geometry/layerWindow';
import { findLayer } from '../../device/layerRules/layerLookup';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { CANVAS_LIMITS } from '../../foundation/tables/canvasLimits';
import { useEditorStore } from '../layerEditorStore';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { readScreenLayers } from '../screenLayers';

export const isMultiviewerWindow = ({ layerIdObj }: { layerIdObj: { type: LayerTypeBit } }) =>
  layerIdObj.type === LayerTypeBit.mvr;

/** Finds why a window cannot lie here among the others. */
export function findWindowFlaw(window: Rectangle, screen: Rectangle, others: readonly Rectangle[]) {
  if (window.width < CANVAS_LIMITS.minw || window.height < CANVAS_LIMITS.minh) return 'mvr-cell-lt-tips';
  if (!isRectContained(window, screen)) return 'mvr-layer-out-of-screen-tips';
  return others.some((other) => isRectIntersecting(other, window)) ? 'mvr-layer-overlap-tips' : undefined;
}

/** Finds why layers cannot be moved or resized like this. Only those of a multiviewer are bound. */
export function findMoveFlaw(entries: readonly LayerWindowEntry[]) {
  const { layerList } = useEditorStore.getState();
  for (const entry of entries) {
    const layer = findLayer(layerList, entry);
    const screen = layer && isMultiviewerWindow(layer) ? findEditorScreen(layer.layerIdObj.screenGuid) : undefined;
    if (!screen) continue;
    const others = readScreenLayers(screen.guid)
      .filter((other) => !findLayer([entry], other))
      .map((other) => findLayer(entries, other)?.window ?? other.window);
    const flaw = findWindowFlaw(entry.window, screen.mosaic.window, others);
    if (flaw) return flaw === 'mvr-layer-overlap-tips' ? 'mvr-layer-overlap-tips-position' : flaw;
  }
  return undefined;
}

import type { Rectangle } from '../../../common/geometry/shapes';
import type { LayerRef } from './layerRefs';

/**
 * A layer's new rectangle, in pixels of the device. Its `x` and `y` include the position of the screen's own window.
 */
export interface WindowEntry {
  layerId: number;
  sn: string;
  window: Rectangle;
}

/** One step of a drag, of a held key or of a field's slider. */
export interface WindowChange {
  data: readonly WindowEntry[];
  /** "stop" carries the last rectangles. "cancel" returns the layers to where the gesture found them. */
  phase: 'move' | 'stop' | 'cancel';
  /** The layers that the hand has taken. When one of them ends, no later step may begin with its id anew. */
  refs?: readonly LayerRef[];
}

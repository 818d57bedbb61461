import type { Point } from '../../../common/geometry/shapes';
import type { DeviceKey } from '../../foundation/types/deviceKey';

/** Where a dragged connector would land. */
export interface OutputDropTarget {
  /** The place in the pixels of the screen's mosaic. */
  point: Point;
  /** The output under the pointer, by interface id. */
  replaces?: DeviceKey;
}

/**
 * What the toolbar and a dragged connector may ask of one screen view. That is only what the view alone knows: its zoom
 * and its place on the page. Outputs are changed with `changeOutputs`, and the view follows.
 */
export interface ScreenCanvasController {
  getCanvasContext(): { scale: number };
  /** Finds where a connector would land. Gives nothing while the pointer is outside the view. */
  findDropTarget(clientPoint: Point): OutputDropTarget | undefined;
  /** Fits all outputs into the view. */
  handleCanvasReset(): void;
  handleFitSelected(): void;
  /** Zooms about the middle of the view. */
  handleZoom(factor: number): void;
}

const controllers = new Map<string, ScreenCanvasController>(); // @owner view

/** Offers the view of a screen while it is shown. Gives the function that takes it back. */
export function registerCanvasController(guid: string, controller: ScreenCanvasController): () => void {
  controllers.set(guid, controller);
  return () => {
    if (controllers.get(guid) === controller) controllers.delete(guid);
  };
}

export const getCanvasController = (guid: string) => controllers.get(guid);

// All that the rest of the operating page may ask of the canvas. What it draws, it reads from the stores.

import type { Point, Rectangle } from '../../../common/geometry/shapes';
import type { RegionFlag } from '../../foundation/enums/deviceData';
import { createAtom } from '../../foundation/stores/atom';
import type { DeviceKey } from '../../foundation/types/deviceKey';
import type { CanvasScene } from './scene/canvasScene';

export type CanvasZoomDirection = 'zoomIn' | 'zoomOut';

/** What lies under the pointer. */
export interface DropTarget {
  guid: string;
  sceneType: RegionFlag;
  /** In the coordinates of a layer's `window`: device pixels, with the offset of the screen's mosaic. */
  point: Point;
  /** The front layer there that is no background. */
  layer?: DeviceKey;
  /** Pixels of the display per device pixel, in this window. */
  scale: Point;
}

export interface CanvasEditorHost {
  /** One step, about the middle. */
  handleCanvasZoom(direction: CanvasZoomDirection): void;
  /** Fits all screens into the view, or the selected layers. */
  handleCanvasResponsive(fitsSelection?: boolean): void;
  handleResetView(): void;
  findDropTarget(clientPoint: Point): DropTarget | undefined;
  /** What its frames are painted from. */
  readScene(): CanvasScene;
}

/** What a drop would do now. */
export interface DropPreview {
  guid: string;
  sceneType: RegionFlag;
  /** Of the new layer, or of the one whose source would be replaced. */
  window: Rectangle;
  isAllowed: boolean;
}

/** Empty while no canvas is shown. */
export const canvasHostAtom = createAtom<CanvasEditorHost | undefined>('canvas-host', undefined);

/** The canvas writes it. */
export const canvasScaleAtom = createAtom('canvas-scale', 0.1);

/** The operator's choice: whether a grid lies behind the screens. */
export const isGridShownAtom = createAtom('is-grid-shown', true);

/** The canvas writes it: the pointer is moving or sizing layers. */
export const isDraggingLayersAtom = createAtom('is-dragging-layers', false);

/** The cut layer whose settings are open. Whoever shows them writes it, and the cut can then be dragged on the canvas. */
export const cutInHandAtom = createAtom<DeviceKey | undefined>('cut-in-hand', undefined);

/** Whoever drags a source writes it. */
export const dropPreviewAtom = createAtom<DropPreview | undefined>('drop-preview', undefined);

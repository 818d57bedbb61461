// All that the rest of the operating page may ask of the canvas. What it draws, it reads from the stores.

import type { MouseEvent } from 'react';
import type { Point, Rectangle } from '../../../common/geometry/shapes';
import { ownedBy } from '../../api/stores/owners';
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
  /** The pixels of the display for each device pixel, in this window. */
  scale: Point;
}

export interface CanvasEditorHost {
  focus(): void;
  /** Zooms by one step, about the middle. */
  handleCanvasZoom(direction: CanvasZoomDirection): void;
  /** Fits all screens into the view, or the selected layers. */
  handleCanvasResponsive(fitsSelection?: boolean): void;
  handleResetView(): void;
  findDropTarget(clientPoint: Point): DropTarget | undefined;
  /** Gives what the next frame is painted from. */
  readScene(): CanvasScene;
}

/** What a drop on the canvas would do now. */
export interface DropPreview {
  guid: string;
  sceneType: RegionFlag;
  /** The place of the new layer, or of the one whose source would be replaced. */
  window: Rectangle;
  isAllowed: boolean;
}

/** The canvas that is shown, if there is one. @owner view */
export const canvasHostAtom = createAtom<CanvasEditorHost | undefined>('canvas-host', undefined);

/**
 * Gives the focus to the canvas after a click on a button of the show, since the arrows and the space bar still mean what
 * is selected there. A button that was pressed by a key keeps it.
 */
export function returnToCanvas({ detail: clickCount, currentTarget }: MouseEvent<HTMLElement>): void {
  if (clickCount === 0) return;
  currentTarget.blur();
  canvasHostAtom.get()?.focus();
}

/** The zoom of the canvas, which the canvas itself writes. */
export const canvasScaleAtom = createAtom('canvas-scale', 0.1);

/** Whether a grid lies behind the screens, as the operator has chosen. */
export const isGridShownAtom = createAtom('is-grid-shown', true);

/** Whether the pointer is moving or sizing layers. The canvas writes it. */
export const isDraggingLayersAtom = createAtom('is-dragging-layers', false);

/**
 * The cut layer whose settings are open, which can then be dragged on the canvas. The view that shows the settings
 * writes it.
 */
export const cutInHandAtom = ownedBy('device', createAtom<DeviceKey | undefined>('cut-in-hand', undefined));

/** What a drop of the dragged source would do, for the canvas to draw. The drag writes it. */
export const dropPreviewAtom = ownedBy('project', createAtom<DropPreview | undefined>('drop-preview', undefined));

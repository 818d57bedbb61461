// The cell of a layout over which the operator holds a source. The other hand may press the key for a new layer.
import type { Rectangle } from '../../../common/geometry/shapes';
import { keepIfEqual } from '../../../common/isEqual';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../layerEditorStore';
import { findLayoutCell } from './findLayoutCell';
import type { DropChange, DropPlace } from './planDrop';

/** Notes the cell that a drop would fill now. One that gives a layer another source fills none. */
export function noteHeldCell(place: DropPlace | undefined, change: DropChange | undefined): void {
  const { rectBounding, setRectBounding } = useEditorStore.getState();
  const { sn } = change?.source ?? {};
  const cell = place && sn && change?.kind === 'create' && findLayoutCell(sn, change.screen, place.point);
  if (!cell) {
    setRectBounding(undefined);
    return;
  }
  const { guid, mosaic } = change.screen;
  const held = { ...cell, x: cell.x - mosaic.window.x, y: cell.y - mosaic.window.y, guid, sn };
  setRectBounding(keepIfEqual(rectBounding, held));
}

/** Gives the window of a new layer in the cell, if it lies on the device's share of this screen. */
export function readHeldCell(sn: string, { guid, mosaic }: ScreenRecord): Rectangle | undefined {
  const { rectBounding: cell } = useEditorStore.getState();
  if (cell?.guid !== guid || cell.sn !== sn) return undefined;
  const { x, y } = mosaic.window;
  return {
    x: Math.floor(cell.x + x),
    y: Math.floor(cell.y + y),
    width: Math.floor(cell.width),
    height: Math.floor(cell.height),
  };
}

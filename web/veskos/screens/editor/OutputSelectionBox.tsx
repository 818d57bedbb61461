import { toViewRect, type Viewport } from '../../../common/geometry/viewport';
import { getLayersBoundingBox } from '../../device/geometry/outputGeometry';
import type { Outputs } from '../mosaic/changeOutputs';
import type { ResizeHandle } from './resizeOutput';
import { toBoxStyle } from './toBoxStyle';

interface OutputSelectionBoxProps {
  outputs: Outputs;
  viewport: Viewport;
  isResizable: boolean;
}

/** The handles by the points of the compass, as the cursors are named. */
const HANDLES: Record<string, ResizeHandle> = {
  nw: { x: -1, y: -1 },
  n: { x: 0, y: -1 },
  ne: { x: 1, y: -1 },
  e: { x: 1, y: 0 },
  se: { x: 1, y: 1 },
  s: { x: 0, y: 1 },
  sw: { x: -1, y: 1 },
  w: { x: -1, y: 0 },
};

/** The smallest box with handles. On a smaller one they would leave nothing to move it by. */
const MIN_SIZE_FOR_HANDLES_PX = 40;

/**
 * Finds the handle that was pressed. Handles lie half outside their output, so the element tells it, and not the place.
 */
export const findPressedHandle = ({ target }: Event): ResizeHandle | undefined =>
  target instanceof HTMLElement ? HANDLES[target.dataset.handle ?? ''] : undefined;

/** The box around the selection. A single output also shows its whole frame, within which it can be resized. */
export function OutputSelectionBox({ outputs, viewport, isResizable }: OutputSelectionBoxProps) {
  const [first] = outputs;
  if (!first) return null;
  const box = toViewRect(viewport, getLayersBoundingBox(outputs));
  const isSingle = outputs.length === 1;
  const hasHandles = isSingle && isResizable && Math.min(box.width, box.height) >= MIN_SIZE_FOR_HANDLES_PX;
  return (
    <>
      {isSingle && <div className="output-frame" style={toBoxStyle(toViewRect(viewport, first.pos))} />}
      <div className="rect-container" style={toBoxStyle(box)}>
        {hasHandles &&
          Object.entries(HANDLES).map(([name, handle]) => (
            <div
              key={name}
              className="resize-handle"
              data-handle={name}
              style={{ left: `${50 + 50 * handle.x}%`, top: `${50 + 50 * handle.y}%`, cursor: `${name}-resize` }}
            />
          ))}
      </div>
    </>
  );
}

import type { Point } from '../../common/geometry/shapes';
import { type ListDragRule, trackListDrag } from './trackListDrag';

/** What a tile of a list does while it is dragged. All points are those of the pointer. */
export interface TileDrag extends Pick<ListDragRule, 'isScrolledAfterRest'> {
  move(pointer: Point): void;
  drop(pointer: Point): void;
  end(): void;
}

const toPoint = ({ clientX, clientY }: PointerEvent) => ({ x: clientX, y: clientY });

/** Follows a press on a tile, which may become a drag to the canvas. Every button drags but the one for menus. */
export function pressTile(press: PointerEvent, drag: TileDrag, onClick?: () => void): void {
  const handlers = {
    onStart() {
      // The field with the focus loses it, because the next keys are meant for the new layer.
      if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
    },
    onMove: (move: PointerEvent) => drag.move(toPoint(move)),
    onDrop: (release: PointerEvent) => drag.drop(toPoint(release)),
    onCancel: drag.end.bind(drag),
    onClick: press.button === 0 ? onClick : undefined,
  };
  const { isScrolledAfterRest } = drag;
  trackListDrag(press, handlers, { scrolls: 'vertical', isScrolledAfterRest, isAnyButton: true });
}

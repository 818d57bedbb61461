import { createDragThumbImage } from '../../../canvas/thumbs/createDragThumbImage';
import { DragThumbManager } from '../../../canvas/thumbs/DragThumbManager';
import type { SignalRecord } from '../../../sources/model/records';
import { onSourceDrop, useSourceDrag } from '../sourceDrag';
import { useSwitcherStore } from '../switcher/switcherStore';

interface DropHandlers {
  /** Called with the layer over which the source is now, and with none when it has left. */
  onTarget(layerId: number | undefined): void;
  onDrop(layerId: number, signal: Partial<SignalRecord>): void;
}

const NO_TARGET = -1;

/**
 * Draws what is dragged out of the list of sources, and finds the box on which it is dropped. The boxes are those
 * elements of the canvas that have the id of their layer as `idx`. Gives the function that ends this.
 */
export function followSourceDrag(canvas: HTMLElement, { onTarget, onDrop }: DropHandlers): () => void {
  const manager = new DragThumbManager<Partial<SignalRecord>>({
    allowedDragThumb: createDragThumbImage(true),
    unallowedDragThumb: createDragThumbImage(),
    layoutNodes: [],
    targetIndex: NO_TARGET,
  });
  /** A take on the shown screen gives the ids of its layers to others, which ends the drag. */
  const countExchanges = () => {
    const { exchanges, screenGuid = '' } = useSwitcherStore.getState();
    return exchanges[screenGuid];
  };
  let countAtStart = countExchanges();
  const areThere = () => countExchanges() === countAtStart;

  function findBoxes(): void {
    manager.set('layoutNodes', areThere() ? [...canvas.querySelectorAll<HTMLElement>('[data-idx]')] : []);
  }
  function getTarget(): number | undefined {
    const idx = manager.get('layoutNodes')[manager.get('targetIndex')]?.dataset.idx;
    return idx === undefined ? undefined : Number(idx);
  }
  manager.__watch('targetIndex', () => onTarget(getTarget()));

  const stopFollowing = useSourceDrag.subscribe(({ held }, { held: before }) => {
    if (!held) {
      manager.dragEnd();
      onTarget(undefined);
      return;
    }
    if (!before) {
      countAtStart = countExchanges();
      manager.dragStart(held.signal);
    }
    findBoxes();
    manager.touchMove(held.point);
  });
  const stopDrops = onSourceDrop((signal, point) => {
    findBoxes();
    manager.touchMove(point);
    const target = getTarget();
    manager.set('targetIndex', NO_TARGET);
    if (target !== undefined) onDrop(target, signal);
  });

  return () => {
    stopFollowing();
    stopDrops();
    manager.dragEnd();
    manager.emptyDragThumb.remove();
  };
}

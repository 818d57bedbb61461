// Dragging functions and objects from a list onto the keys, knobs and faders of a desk, with a mouse or a finger.
import { type PointerEvent, type ReactElement, type Ref, useState } from 'react';
import { createPortal } from 'react-dom';
import { beginDrag, type DragHandlers, DropTarget } from '../../../kit/controls/smallControls';
import { createAtom } from '../../foundation/stores/atom';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import type { FunctionItem } from '../areas/functionGroups';
import { CustomConfigStore } from '../stores/customConfigStore';
import type { BusinessItem } from '../stores/modelTags';
import { getDragItemType } from './getDragItemType';
import '../../../kit/gestures/dragLabel.css';

/** An item that can be laid on a key, knob or fader. */
export type DeskItem = BusinessItem | FunctionItem;

/**
 * The kind of all items for the drag library. They share one, so that every place hears of every item and can also say
 * that it refuses one.
 */
const DESK_ITEM = 'desk-item';

/** The item that is being dragged. @owner view */
export const dragSourceAtom = createAtom<DeskItem | undefined>('desk-drag-source', undefined);

export function onDraging(item: DeskItem): void {
  dragSourceAtom.set(item);
  CustomConfigStore.setState({ waitBindList: [item] });
}

export function onStopDrag(): void {
  dragSourceAtom.set(undefined);
  CustomConfigStore.setState({ waitBindList: [] });
}

interface DragBox {
  name: string;
  /**
   * The kind of the item, if the box at the pointer is that of one. Its edge tells whether the place below takes it.
   */
  kind?: string;
  x: number;
  y: number;
}

const dragBoxAtom = createAtom<DragBox | undefined>('desk-drag-box', undefined); // @owner view
const dragBoxStyleAtom = createAtom<{ borderColor?: string }>('desk-drag-box-style', {}); // @owner view

/** Makes the data of a drag whose box shows this name. */
export const showInDragBox = (name: string, kind?: string): Required<DragHandlers> => ({
  onDragMove: ({ x, y }) => dragBoxAtom.set({ name, kind, x, y }),
  onDragEnd: () => dragBoxAtom.set(undefined),
});

/**
 * Begins to drag an item when the pointer goes down on it. While it is dragged, it is also the item that waits for a
 * place.
 */
export function dragItem(start: PointerEvent, item: DeskItem, name: string): void {
  const box = showInDragBox(name, getDragItemType(item.areaType));
  beginDrag(
    start.nativeEvent,
    { type: DESK_ITEM, source: item },
    {
      onDragMove(position) {
        if (!dragSourceAtom.get()) onDraging(item);
        box.onDragMove(position);
      },
      onDragEnd(result) {
        box.onDragEnd(result);
        onStopDrag();
      },
    },
  );
}

/** The box at the pointer with the name of what is dragged. A page with places for items draws it once. */
export function ItemDragBox() {
  const box = useAtomValue(dragBoxAtom);
  const style = useAtomValue(dragBoxStyleAtom);
  if (!box) return null;
  return createPortal(
    <div className="drag-label" data-kind={box.kind} style={{ left: box.x, top: box.y, ...(box.kind && style) }}>
      {box.name}
    </div>,
    document.body,
  );
}

export interface ItemDrops<Place> {
  /** Whether a place takes an item. It is asked again with every drawing while the item is held over the place. */
  accepts(item: DeskItem, place: Place): boolean;
  onDrop(item: DeskItem, place: Place): unknown;
}

interface ItemDropTargetProps<Place> extends ItemDrops<Place> {
  target: Place;
  /** Draws the place as one element that takes a `ref`. `isWelcoming` says whether it takes what is held over it. */
  children(isWelcoming: boolean | undefined): ReactElement<{ ref?: Ref<Element | null> }>;
}

/** A place on which items can be dropped. */
export function ItemDropTarget<Place>({ target, accepts, onDrop, children }: ItemDropTargetProps<Place>) {
  const [held, setHeld] = useState<DeskItem>();
  return (
    <DropTarget<DeskItem, Place>
      type={DESK_ITEM}
      target={target}
      canDrop={accepts}
      onDrop={onDrop}
      onHover={(isOver) => setHeld(isOver ? CustomConfigStore.getState().waitBindList[0] : undefined)}
      setDragBoxStyle={dragBoxStyleAtom.set}
    >
      {children(held && accepts(held, target))}
    </DropTarget>
  );
}

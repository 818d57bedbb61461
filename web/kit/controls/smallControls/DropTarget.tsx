import {
  cloneElement,
  type ReactElement,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useState,
} from 'react';
import { getThemeToken } from '../../theme/tokens';
import { addDropZone, type DragItem } from './dragManager';

export interface DropTargetProps<Source, Target> {
  /** The place to drop on, one element that takes a `ref`. */
  children?: ReactElement<{ ref?: Ref<Element | null> }>;
  target?: Target;
  /** The type of the items that can be dropped here. */
  type: string;
  canDrop?: (source: Source, target: Target) => boolean;
  onHover?: (isOver: boolean) => void;
  onDrop?: (source: Source, target: Target) => void;
  setDragBoxStyle?: (style: { borderColor: string }) => void;
}

/** Makes its child a place to drop what `beginDrag` drags. */
export function DropTarget<Source, Target>(props: DropTargetProps<Source, Target>) {
  const { children, target, type, canDrop = () => true } = props;
  const [element, setElement] = useState<Element | null>(null);
  useImperativeHandle<Element | null, Element | null>(children?.props.ref, () => element, [element]);
  const [hovering, setHovering] = useState<DragItem>();

  // The source of an item, whose type tells the shape of it.
  const sourceOf = (item: DragItem) => item.source as Source;
  const allows = (item: DragItem) => item.source != null && target != null && canDrop(sourceOf(item), target);
  const isOver = hovering !== undefined;
  const isWelcome = isOver && allows(hovering);

  const drop = useEffectEvent((item: DragItem) => {
    const isAllowed = allows(item);
    if (isAllowed && target != null) props.onDrop?.(sourceOf(item), target);
    return { canDrop: isAllowed, source: item.source, target };
  });
  useEffect(() => {
    if (element)
      return addDropZone(element, {
        accepts: (dragged) => dragged === type,
        hover: setHovering,
        drop: (item) => drop(item),
      });
  }, [element, type]);

  const reportHover = useEffectEvent((isNowOver: boolean) => props.onHover?.(isNowOver));
  useEffect(() => {
    reportHover(isOver);
  }, [isOver]);

  const colorDragBox = useEffectEvent((isValid: boolean) =>
    props.setDragBoxStyle?.({ borderColor: getThemeToken(isValid ? 'g06' : 'r06') }),
  );
  // This is a layout effect, because the targets share one drag box. All layout effects of a rendering run before other
  // effects, so the target that was left cannot paint over the colour of the one that was entered.
  useLayoutEffect(() => {
    if (!isOver) colorDragBox(false);
  }, [isOver]);
  useEffect(() => {
    if (isOver) colorDragBox(isWelcome);
  }, [isOver, isWelcome]);

  return children ? cloneElement(children, { ref: setElement }) : null;
}

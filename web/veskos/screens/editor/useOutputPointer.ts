import { type PointerEvent as Press, useEffect, useRef, useState } from 'react';
import { getBoundingRect } from '../../../common/geometry/rectangles';
import type { Point, Rectangle } from '../../../common/geometry/shapes';
import { SNAP_DISTANCE_PX } from '../../../common/geometry/snapping';
import { toContentPoint } from '../../../common/geometry/viewport';
import { type DragHandlers, trackPointerDrag } from '../../../kit/gestures/trackPointerDrag';
import { toast } from '../../../kit/toast/toast';
import { getCoveredOutputs } from '../../device/geometry/outputGeometry';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { changeOutputs, type Outputs } from '../mosaic/changeOutputs';
import { type Drag, type Gesture, toMoveGesture, toResizeGesture } from './outputGestures';
import { activateScreenView, readSelectedKeys, selectOutputs } from './outputSelection';
import type { ResizeHandle } from './resizeOutput';
import type { ViewportControl } from './useViewport';

interface PointerScene {
  guid: string;
  outputs: Outputs;
  freeCells: readonly Rectangle[];
  control: ViewportControl;
  /** Why the outputs cannot be changed. */
  obstacle: string | undefined;
  isPanning: boolean;
}

type Pointer = Pick<PointerEvent, 'clientX' | 'clientY'>;

const MAIN_BUTTON = 0;
const MIDDLE_BUTTON = 1;

export const addsToSelection = (event: Pick<MouseEvent, 'shiftKey' | 'ctrlKey' | 'metaKey'>) =>
  event.shiftKey || event.ctrlKey || event.metaKey;

export const toggleKey = (keys: readonly string[], key: string) =>
  keys.includes(key) ? keys.filter((other) => other !== key) : [...keys, key];

/** What a press in a view leads to. A drag is only drawn; nothing is sent before the drop. */
export function useOutputPointer({ guid, outputs, freeCells, control, obstacle, isPanning }: PointerScene) {
  const [gesture, setGesture] = useState<Gesture>();
  const [band, setBand] = useState<Rectangle>();
  const cancel = useRef<() => void>(undefined);
  useEffect(() => () => cancel.current?.(), []);

  const { viewport } = control;
  const locate = ({ clientX: x, clientY: y }: Pointer): Point =>
    toContentPoint(viewport, control.toViewPoint({ x, y }));

  function track(press: Press, handlers: DragHandlers): void {
    cancel.current = trackPointerDrag(press, handlers);
  }

  function pan(press: Press): void {
    // The middle button would start the browser's own scrolling.
    press.preventDefault();
    const onMove = ({ clientX, clientY }: Pointer) =>
      control.setViewport({
        ...viewport,
        x: viewport.x + clientX - press.clientX,
        y: viewport.y + clientY - press.clientY,
      });
    track(press, { onMove, onDrop: onMove, onCancel: () => control.setViewport(viewport) });
  }

  function selectByBand(press: Press): void {
    const before = readSelectedKeys();
    const kept = addsToSelection(press) ? before : [];
    const start = locate(press);
    track(press, {
      onMove(event) {
        const rect = getBoundingRect([start, locate(event)].map((point) => ({ ...point, width: 0, height: 0 })));
        setBand(rect);
        selectOutputs(guid, [...kept, ...getCoveredOutputs(rect, outputs).map(bottomInterfaceKey)]);
      },
      onDrop: () => setBand(undefined),
      onCancel() {
        setBand(undefined);
        selectOutputs(guid, before);
      },
      onClick: () => selectOutputs(guid, kept),
    });
  }

  function drag(press: Press, toGesture: (drag: Drag) => Gesture, onClick?: () => void): void {
    const keys = readSelectedKeys();
    const start = locate(press);
    function follow(event: PointerEvent): Gesture {
      const { x, y } = locate(event);
      const reach = event.altKey ? 0 : SNAP_DISTANCE_PX / viewport.scale;
      return toGesture({ outputs, keys, freeCells, reach, offset: { x: x - start.x, y: y - start.y } });
    }
    track(press, {
      onStart() {
        if (!obstacle) return;
        toast.warning(obstacle);
        cancel.current?.();
      },
      onMove: (event) => setGesture(follow(event)),
      onDrop(event) {
        setGesture(undefined);
        void changeOutputs(guid, follow(event).change);
      },
      onCancel: () => setGesture(undefined),
      onClick,
    });
  }

  /** Gives the handler of a press, which is the element's alone. */
  const onPress = (begin: (press: Press) => void) => (press: Press) => {
    press.stopPropagation();
    if (!press.isPrimary) return;
    activateScreenView(guid);
    if (press.button === MIDDLE_BUTTON || (press.button === MAIN_BUTTON && isPanning)) pan(press);
    else if (press.button === MAIN_BUTTON) begin(press);
  };

  const pressOutput = (key: string) =>
    onPress((press) => {
      const before = readSelectedKeys();
      const isAdded = addsToSelection(press);
      // A selected output takes the others along, so the selection shrinks only when the press stays a click.
      if (!before.includes(key)) selectOutputs(guid, isAdded ? [...before, key] : [key]);
      drag(press, toMoveGesture, () => selectOutputs(guid, isAdded ? toggleKey(before, key) : [key]));
    });

  const pressHandle = (handle: ResizeHandle) => onPress((press) => drag(press, (it) => toResizeGesture(it, handle)));

  return { gesture, band, pressBackground: onPress(selectByBand), pressOutput, pressHandle };
}

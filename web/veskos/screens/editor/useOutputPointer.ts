import { type RefObject, useEffectEvent, useState } from 'react';
import type { Rectangle } from '../../../common/geometry/shapes';
import { SNAP_DISTANCE_PX } from '../../../common/geometry/snapping';
import { toContentPoint } from '../../../common/geometry/viewport';
import { toggleEntry } from '../../../common/toggleEntry';
import type { Press } from '../../../kit/gestures/followGestures';
import type { DragHandlers } from '../../../kit/gestures/trackPointerDrag';
import { useGestures } from '../../../kit/gestures/useGestures';
import { toast } from '../../../kit/toast/toast';
import { getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { changeOutputs, type Outputs, type ScreenOutput } from '../mosaic/changeOutputs';
import { findPressedHandle } from './OutputSelectionBox';
import { type Drag, type Gesture, toMoveGesture, toResizeGesture } from './outputGestures';
import { activateScreenView, readSelectedKeys, selectOutputs } from './outputSelection';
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

type OutputPress = Press<ScreenOutput>;

export const addsToSelection = (event: Pick<MouseEvent, 'shiftKey' | 'ctrlKey' | 'metaKey'>) =>
  event.shiftKey || event.ctrlKey || event.metaKey;

/** What a press in a view leads to. A drag is only drawn; nothing is sent before the drop. */
export function useOutputPointer(surface: RefObject<HTMLElement | null>, scene: PointerScene) {
  const { guid, outputs, freeCells, control, obstacle, isPanning } = scene;
  const { viewport } = control;
  const [gesture, setGesture] = useState<Gesture>();
  const [band, setBand] = useState<Rectangle>();
  // The wheel may zoom during a drag.
  const readScale = useEffectEvent(() => viewport.scale);

  useGestures<ScreenOutput>(surface, {
    listItems: () => outputs,
    getRect: getOutputVisibleRect,
    toContentPoint: (point) => toContentPoint(viewport, point),
    pan: control.pan,
    zoom: control.zoom,
    isPanning: () => isPanning,
    press(press) {
      activateScreenView(guid);
      const handle = findPressedHandle(press.event);
      if (handle) return drag(press, (it) => toResizeGesture(it, handle));
      const output = press.findItem();
      return output ? pressOutput(press, bottomInterfaceKey(output)) : selectByBand(press);
    },
  });

  function selectByBand({ event, trackBand }: OutputPress): DragHandlers {
    const before = readSelectedKeys();
    const kept = addsToSelection(event) ? before : [];
    return trackBand({
      onMove({ rect, listCovered }) {
        setBand(rect);
        selectOutputs(guid, [...kept, ...listCovered().map(bottomInterfaceKey)]);
      },
      onDrop: () => setBand(undefined),
      onCancel() {
        setBand(undefined);
        selectOutputs(guid, before);
      },
      onClick: () => selectOutputs(guid, kept),
    });
  }

  function pressOutput(press: OutputPress, key: string): DragHandlers {
    const before = readSelectedKeys();
    const isAdded = addsToSelection(press.event);
    const pick = () => selectOutputs(guid, isAdded ? toggleEntry(before, key) : [key]);
    // A finger that pans the view must not move an output, which may be on air.
    if (press.event.pointerType === 'touch' && !before.includes(key)) return { ...press.trackPan(), onClick: pick };
    // The other selected outputs stay selected on the press, as a drag takes them along. Only a click leaves this one
    // alone selected.
    if (!before.includes(key)) selectOutputs(guid, isAdded ? [...before, key] : [key]);
    return { ...drag(press, toMoveGesture), onClick: pick };
  }

  function drag({ point: start, locate }: OutputPress, toGesture: (drag: Drag) => Gesture): DragHandlers {
    if (obstacle) return { onStart: () => toast.warning(obstacle) };
    const keys = readSelectedKeys();
    function follow(event: PointerEvent): Gesture {
      const { x, y } = locate(event);
      const reach = event.altKey ? 0 : SNAP_DISTANCE_PX / readScale();
      return toGesture({ outputs, keys, freeCells, reach, offset: { x: x - start.x, y: y - start.y } });
    }
    return {
      onMove: (event) => setGesture(follow(event)),
      onDrop(event) {
        setGesture(undefined);
        void changeOutputs(guid, follow(event).change);
      },
      onCancel: () => setGesture(undefined),
    };
  }

  return { gesture, band };
}

import type { Point } from '../../../common/geometry/shapes';
import { classifySwipe, SWIPE_WINDOW_MS } from '../../../kit/controls/smallControls/swipeGesture';
import { trackPointerDrag } from '../../../kit/gestures/trackPointerDrag';
import { toast } from '../../../kit/toast/toast';
import { isScreenSource } from '../../device/sources/sourceKinds';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import type { LibrarySource } from '../../inputs/sources/librarySource';
import { isEditingLiveBkg } from '../../layers/liveBkg/liveBkgEditStore';
import { isOsdSource } from '../../layers/osd/dropOsd';
import { LiveBkgDrag } from './liveBkg/LiveBkgDrag';
import { OsdDrag } from './osd/OsdDrag';
import { SourceDrag } from './SourceDrag';
import { useSourcePanelStore } from './sourcePanelStore';

const DRAG_BROKE_OFF = '[inputSource] a step of a drag broke off';

/** The angle from which on the move of a finger scrolls the list. */
const DRAG_ANGLE_DEGREES = 75;

let cancelPress: (() => void) | undefined;

const toPoint = ({ clientX, clientY }: PointerEvent) => ({ x: clientX, y: clientY });

/**
 * Whether a finger means to scroll. The canvas may lie above the list, so a finger that has rested first may also go
 * straight up.
 */
const isScrolling = (press: PointerEvent, move: PointerEvent) =>
  press.pointerType === 'touch' &&
  move.timeStamp - press.timeStamp < SWIPE_WINDOW_MS &&
  classifySwipe(move.clientX - press.clientX, move.clientY - press.clientY, DRAG_ANGLE_DEGREES) === 'vertical';

/** What a tile does while it is dragged. All points are those of the pointer. */
interface TileDrag {
  move(pointer: Point): void;
  drop(pointer: Point): void;
  end(): void;
}

export const pressSource = (press: PointerEvent, source: LibrarySource) => pressTile(press, dragSource(source));

/**
 * Drags a source. What that does depends on the editor that is open. If another one opens during the drag, it begins
 * anew there with the next move. A drop without one was not meant for that editor, and does nothing.
 */
export function dragSource(source: LibrarySource): TileDrag {
  let drag: TileDrag | undefined;
  let isLiveBkg: boolean | undefined;
  const isOvertaken = () => drag !== undefined && isLiveBkg !== isEditingLiveBkg();
  function follow(): TileDrag {
    if (drag && !isOvertaken()) return drag;
    drag?.end();
    isLiveBkg = isEditingLiveBkg();
    if (isLiveBkg) drag = new LiveBkgDrag(source);
    else drag = isOsdSource(source) ? new OsdDrag(source) : new SourceDrag(source);
    return drag;
  }
  function attempt(step: 'move' | 'drop', pointer: Point): void {
    try {
      follow()[step](pointer);
    } catch (error) {
      for (const text of describeFailure(source, step)) logger.error(text, error);
      if (step === 'drop') drag?.end();
    }
  }
  return {
    move: (pointer) => attempt('move', pointer),
    drop(pointer) {
      if (!isOvertaken()) {
        attempt('drop', pointer);
        return;
      }
      drag?.end();
      toast.warning(formatMessage({ id: 'source-drop-overtaken' }));
    },
    end: () => drag?.end(),
  };
}

/**
 * Describes for the log how a step of a drag has failed. Only the log tells of it: after a failed move the drag goes
 * on, and a failed drop leaves nothing behind.
 */
function describeFailure(source: LibrarySource, step: 'move' | 'drop'): string[] {
  if (isOsdSource(source)) return [step === 'move' ? '文字 OSD 预设拖拽过程异常' : 'onTextOsdDragEnd...'];
  if (!isEditingLiveBkg()) {
    return [
      step === 'drop' && isScreenSource(source.sourceType) ? '[inputSource] PGM 输出拖拽结束处理失败' : DRAG_BROKE_OFF,
    ];
  }
  if (!isScreenSource(source.sourceType)) return [DRAG_BROKE_OFF];
  if (step === 'move') return ['[liveBKG] 屏幕源拖拽中处理失败'];
  return ['LiveBKG 编辑模式下屏幕源拖拽结束处理失败', '[liveBKG] 屏幕源拖拽结束处理失败'];
}

/** How long the mouse has to rest on a live background before it can be dragged. */
const LONG_PRESS_DRAG_DELAY = 300;

/** Follows a press on a card whose name and marks are worked on too. The mouse drags such a card only after a while. */
export function pressAndHoldSource(press: PointerEvent, source: LibrarySource): void {
  if (press.pointerType === 'touch') {
    pressSource(press, source);
    return;
  }
  cancelPress?.();
  const ending = new AbortController();
  const timer = setTimeout(() => {
    ending.abort();
    pressSource(press, source);
  }, LONG_PRESS_DRAG_DELAY);
  const cancel = () => {
    clearTimeout(timer);
    ending.abort();
  };
  // The press has to be cancelled when the list closes before the time is over.
  cancelPress = cancel;
  window.addEventListener('pointerup', cancel, { signal: ending.signal, capture: true });
  window.addEventListener('blur', cancel, { signal: ending.signal });
}

/** Follows a press on a tile, which may become a drag to the canvas. */
export function pressTile(press: PointerEvent, drag: TileDrag, onClick?: () => void): void {
  if (press.button !== 0 || !press.isPrimary) return;
  cancelPress?.();
  cancelPress = trackPointerDrag(press, {
    onStart(move) {
      if (isScrolling(press, move)) cancelPress?.();
      // The field with the focus loses it, because the next keys are meant for the new layer.
      else if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
    },
    onMove: (move) => drag.move(toPoint(move)),
    onDrop: (release) => drag.drop(toPoint(release)),
    onCancel: () => drag.end(),
    onClick,
  });
}

/**
 * Follows a press on a tile that cannot be used now. A click or a drag tells why, but not a finger that scrolls the
 * list.
 */
export function pressBarredTile(press: PointerEvent, obstacle: string): void {
  let isTold = false;
  function tell(): void {
    if (!isTold) toast.warning(obstacle);
    isTold = true;
  }
  pressTile(press, { move: tell, drop: tell, end() {} }, tell);
}

/** Keeps the browser from scrolling with a finger that drags. Gives the function that ends this, and any drag. */
export function hostSourceDrags(list: HTMLElement): () => void {
  const holdStill = (event: TouchEvent) => {
    if (event.cancelable && useSourcePanelStore.getState().dragBoxStyle) event.preventDefault();
  };
  // This listener is there from the start, as the browser asks none that was added after the finger came down.
  list.addEventListener('touchmove', holdStill, { passive: false });
  return () => {
    list.removeEventListener('touchmove', holdStill);
    cancelPress?.();
  };
}

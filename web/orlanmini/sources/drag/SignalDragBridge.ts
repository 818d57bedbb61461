import type { Point } from '../../../common/geometry/shapes';
import { DRAG_THRESHOLD_PX, trackPointerDrag } from '../../../kit/gestures/trackPointerDrag';
import type { SignalRecord } from '../model/records';

/** Where the pointer is in the window. `x` and `y` are the mouse's own, or a finger's place on the page. */
export interface DragPoint extends Partial<Point> {
  clientX: number;
  clientY: number;
}

/** The point that says, at the end, that the drag was given up. It has no `x` and `y`. */
const CANCELLED: DragPoint = { clientX: 0, clientY: 0 };
export const isCancelledDrag = ({ clientX, clientY, x, y }: DragPoint) =>
  clientX === 0 && clientY === 0 && x === undefined && y === undefined;

/** Called with the place of a drag. The signal is empty where none is known. */
type OnSignalDrag = (point: DragPoint, signal: Partial<SignalRecord>) => void;

export interface SignalDragOptions {
  onSignalDrag?: OnSignalDrag;
  onSignalDragStop?: OnSignalDrag;
  disabled?: boolean;
}

type Finger = Pick<Touch, 'clientX' | 'clientY' | 'pageX' | 'pageY'>;
interface Fingers {
  /** What the finger came down on. It gets all events of the touch, even after it has left the page. */
  target?: EventTarget | null;
  touches: ArrayLike<Finger>;
  changedTouches: ArrayLike<Finger>;
  stopPropagation(): void;
}

export interface SignalDragHandlers {
  onMouseDown(event: Pick<MouseEvent, 'button' | 'clientX' | 'clientY'>): void;
  onTouchStart(event: Fingers): void;
  /** Called when a finger moves. While it may be scrolling the list, no drag is allowed. */
  onTouchMove(event: Fingers, isAllowed?: boolean): void;
  onTouchEnd(event: Fingers, isAllowed?: boolean): void;
}

const RIGHT_BUTTON = 2;

const isBeyondThreshold = ({ x, y }: Point) => Math.max(Math.abs(x), Math.abs(y)) > DRAG_THRESHOLD_PX;
const toDragPoint = ({ clientX, clientY, pageX, pageY }: Finger): DragPoint => ({
  clientX,
  clientY,
  x: pageX,
  y: pageY,
});

interface TouchGesture {
  start: Finger;
  isMoved: boolean;
  /** Whether the press has been reported as a drag. In that case its end is reported too. */
  isDragging: boolean;
  /** Ends with the touch. */
  ending: AbortController;
}

/**
 * Lets the operator drag sources out of their list, by mouse or finger. It is one object for the life of the list, so
 * rows can be given its handlers without being drawn anew.
 */
export class SignalDragBridge {
  options: SignalDragOptions = {};
  private readonly handlers = new WeakMap<SignalRecord, SignalDragHandlers>();
  private signal: SignalRecord | undefined;
  private pointer: Pick<PointerEvent, 'pointerId' | 'pointerType'> | undefined;
  private cancelMouse: (() => void) | undefined;
  private touch: TouchGesture | undefined;
  private scroller: HTMLElement | undefined;
  private heldScrollTop = 0;
  private ownOverflow = '';

  readonly getSignalDragHandlers = (signal: SignalRecord): SignalDragHandlers => {
    const known = this.handlers.get(signal);
    if (known) return known;
    const handlers: SignalDragHandlers = {
      onMouseDown: (event) => this.pressMouse(event, signal),
      onTouchStart: (event) => this.startTouch(event, signal),
      onTouchMove: (event, isAllowed = false) => this.moveTouch(event, signal, isAllowed),
      onTouchEnd: (event) => this.endTouch(event, signal),
    };
    this.handlers.set(signal, handlers);
    return handlers;
  };

  /** Takes the list that must not scroll under a finger that drags. */
  readonly bindTouchScrollLock = (scroller?: HTMLElement | null): void => {
    this.scroller?.removeEventListener('scroll', this.holdScroll);
    this.scroller = scroller ?? undefined;
    this.heldScrollTop = scroller?.scrollTop ?? 0;
    scroller?.addEventListener('scroll', this.holdScroll, { passive: true });
  };

  /** Follows what else happens in the window. Gives the function that ends this, and any drag. */
  watch(): () => void {
    const ending = new AbortController();
    const options = { signal: ending.signal, passive: true };
    const notePointer = (event: PointerEvent) => {
      this.pointer = event;
    };
    const noteFingers = ({ touches }: TouchEvent) => {
      if (touches.length > 1) this.cancelTouch();
    };
    const cancelDrag = () => {
      if (this.touch?.isDragging) this.finishTouch(CANCELLED);
    };
    window.addEventListener('pointerdown', notePointer, { ...options, capture: true });
    window.addEventListener('touchstart', noteFingers, options);
    window.addEventListener('touchmove', noteFingers, options);
    window.addEventListener('touchend', ({ touches }) => touches.length > 0 && cancelDrag(), options);
    window.addEventListener('blur', cancelDrag, options);
    this.followFinger(ending.signal);
    return () => {
      ending.abort();
      this.cancelMouse?.();
      cancelDrag();
      this.resetTouch();
      this.bindTouchScrollLock();
    };
  }

  /** Whether the page wants to hear of drags at all. */
  get isEnabled(): boolean {
    return Boolean(this.options.onSignalDrag ?? this.options.onSignalDragStop);
  }

  private canDrag({ sourceDisabled }: SignalRecord): boolean {
    return this.isEnabled && !this.options.disabled && !sourceDisabled;
  }

  private reportStop(point: DragPoint, signal = this.signal): void {
    this.options.onSignalDragStop?.(point, signal ?? {});
  }

  private pressMouse(
    { button, clientX, clientY }: Pick<MouseEvent, 'button' | 'clientX' | 'clientY'>,
    signal: SignalRecord,
  ): void {
    // After a tap, browsers also play a press of the mouse, which does not count.
    if (!this.pointer || this.pointer.pointerType === 'touch') return;
    if (button === RIGHT_BUTTON || !this.canDrag(signal)) return;
    this.signal = signal;
    this.cancelMouse?.();
    let last: DragPoint | undefined;
    this.cancelMouse = trackPointerDrag(
      { pointerId: this.pointer.pointerId, clientX, clientY },
      {
        onMove: ({ clientX, clientY, x, y }) => {
          if (last?.clientX === clientX && last.clientY === clientY) return;
          last = { clientX, clientY, x, y };
          this.options.onSignalDrag?.(last, signal);
        },
        onDrop: ({ clientX, clientY, x, y }) => this.reportStop({ clientX, clientY, x, y }, signal),
        onCancel: () => this.reportStop(CANCELLED, signal),
      },
      DRAG_THRESHOLD_PX,
      isBeyondThreshold,
    );
  }

  private startTouch({ target, touches }: Fingers, signal: SignalRecord): void {
    const { touch } = this;
    if (touch?.isDragging) this.finishTouch(CANCELLED);
    const [start, ...others] = Array.from(touches);
    if (start && others.length === 0 && this.canDrag(signal)) {
      this.signal = signal;
      this.resetTouch();
      this.touch = { start, isMoved: false, isDragging: false, ending: new AbortController() };
      if (target instanceof Element) this.followRemoved(target, this.touch.ending.signal);
    } else if (!touch?.isDragging) {
      this.resetTouch();
      this.reportStop(CANCELLED, signal);
    }
  }

  private moveTouch(event: Fingers, signal: SignalRecord, isAllowed: boolean): void {
    event.stopPropagation();
    this.signal = signal;
    const { touch } = this;
    const finger = event.touches[0] ?? event.changedTouches[0];
    const isRefused = event.touches.length > 1 || !this.canDrag(signal);
    if (isRefused || (touch?.isDragging && !isAllowed)) this.cancelTouch();
    if (isRefused || !isAllowed || !touch || !finger) return;
    this.noteMove(touch, finger);
    if (!touch.isMoved || touch.isDragging) return;
    touch.isDragging = true;
    this.lockScroll();
    this.options.onSignalDrag?.(toDragPoint(finger), signal);
  }

  private endTouch(event: Fingers, signal: SignalRecord): void {
    event.stopPropagation();
    // Only a tap ends here. The end of a drag has been noticed already, because the whole document is followed.
    if (event.touches.length > 0 || !this.canDrag(signal)) this.cancelTouch();
    this.resetTouch();
  }

  /**
   * Follows a finger through the whole document, because it leaves the list, whose rows may go meanwhile. Only
   * listeners that were there before the finger came down can keep the browser from scrolling.
   */
  private followFinger(signal: AbortSignal): void {
    const options = { signal, capture: true, passive: false };
    document.addEventListener('touchmove', this.follow, options);
    document.addEventListener('touchend', this.end, options);
    document.addEventListener('touchcancel', this.end, options);
  }

  /**
   * Follows a finger whose row leaves the page, as when its source loses the signal. The document then hears nothing.
   */
  private followRemoved(row: Element, signal: AbortSignal): void {
    const ifRemoved = (handle: (event: TouchEvent) => void) => (event: Event) => {
      if (!row.isConnected) handle(event as TouchEvent);
    };
    row.addEventListener('touchmove', ifRemoved(this.follow), { signal, passive: false });
    row.addEventListener('touchend', ifRemoved(this.end), { signal });
    row.addEventListener('touchcancel', ifRemoved(this.end), { signal });
  }

  private readonly follow = (event: TouchEvent): void => {
    const { touch } = this;
    const [finger, ...others] = event.touches;
    if (!touch?.isDragging || !finger) return;
    if (others.length > 0) {
      this.finishTouch(CANCELLED);
      return;
    }
    if (event.cancelable) event.preventDefault();
    this.noteMove(touch, finger);
    this.options.onSignalDrag?.(toDragPoint(finger), this.signal ?? {});
  };

  private readonly end = ({ type, touches, changedTouches: [finger] }: TouchEvent): void => {
    const { touch } = this;
    // The browser has taken the finger, which scrolls the list.
    if (!touch?.isDragging && type === 'touchcancel') this.resetTouch();
    if (!touch?.isDragging) return;
    const isDrop = type === 'touchend' && touches.length === 0 && touch.isMoved && finger;
    this.finishTouch(isDrop ? toDragPoint(finger) : CANCELLED);
  };

  private noteMove(touch: TouchGesture, { clientX, clientY }: Finger): void {
    const { start } = touch;
    touch.isMoved = isBeyondThreshold({ x: clientX - start.clientX, y: clientY - start.clientY });
  }

  /** Gives up a touch. The page hears of it even when nothing was dragged yet, since it may have got ready. */
  private cancelTouch(): void {
    if (this.touch) this.finishTouch(CANCELLED);
  }

  private finishTouch(point: DragPoint): void {
    this.resetTouch();
    this.reportStop(point);
  }

  private resetTouch(): void {
    this.touch?.ending.abort();
    if (this.touch?.isDragging && this.scroller) this.scroller.style.overflowY = this.ownOverflow;
    this.touch = undefined;
  }

  private lockScroll(): void {
    if (!this.scroller) return;
    this.heldScrollTop = this.scroller.scrollTop;
    // The old style is kept, because virtual lists scroll by a style of their element.
    this.ownOverflow = this.scroller.style.overflowY;
    this.scroller.style.overflowY = 'hidden';
  }

  private readonly holdScroll = (): void => {
    if (this.scroller && this.touch?.isDragging) this.scroller.scrollTop = this.heldScrollTop;
  };
}

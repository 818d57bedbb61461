import { type CSSProperties, type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { classifySwipe, SWIPE_WINDOW_MS, type SwipeDirection } from './swipeGesture';

export interface SwipeLayerProps {
  children?: ReactNode;
  /** Called on every move of a horizontal swipe. */
  onHorizontal?: () => void;
  onVertical?: () => void;
  /** How many degrees off the horizontal still count as horizontal. */
  degreeValue?: number;
  touchAction?: CSSProperties['touchAction'];
  /** The direction in which swipes do not scroll the page. */
  touchDirection?: SwipeDirection;
}

interface Gesture {
  start: Touch;
  startedAtMs: number;
  direction?: SwipeDirection;
}

export function SwipeLayer(props: SwipeLayerProps) {
  const { children, degreeValue = 15, touchAction = 'pan-y', touchDirection = 'horizontal' } = props;
  const areaRef = useRef<HTMLDivElement>(null);

  const follow = useEffectEvent((gesture: Gesture, event: TouchEvent) => {
    const [touch] = event.touches;
    const isDeciding = !gesture.direction;
    if (isDeciding && touch && event.timeStamp - gesture.startedAtMs < SWIPE_WINDOW_MS) {
      const { start } = gesture;
      gesture.direction = classifySwipe(touch.clientX - start.clientX, touch.clientY - start.clientY, degreeValue);
    }
    if (!gesture.direction) return;
    if (event.cancelable && gesture.direction === (isDeciding ? 'horizontal' : touchDirection)) event.preventDefault();
    (gesture.direction === 'horizontal' ? props.onHorizontal : props.onVertical)?.();
  });

  // The listeners are added here, because React's own are passive and could not keep the page from scrolling.
  useEffect(() => {
    const listening = new AbortController();
    const options = { signal: listening.signal, passive: false };
    let gesture: Gesture | undefined;
    const begin = ({ touches: [start], timeStamp }: TouchEvent) => {
      gesture = start && { start, startedAtMs: timeStamp };
    };
    const end = () => {
      gesture = undefined;
    };
    areaRef.current?.addEventListener('touchstart', begin, { ...options, passive: true });
    areaRef.current?.addEventListener('touchmove', (event) => gesture && follow(gesture, event), options);
    areaRef.current?.addEventListener('touchend', end, options);
    areaRef.current?.addEventListener('touchcancel', end, options);
    return () => listening.abort();
  }, []);

  return (
    <div ref={areaRef} className="swiper-layer" style={{ touchAction }} data-test-id="swipe-layer">
      {children}
    </div>
  );
}

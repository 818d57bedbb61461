import { type CSSProperties, type KeyboardEvent, type PointerEvent, useRef, useState } from 'react';
import { followRest } from '../../gestures/followRest';
import './fader.css';

export interface FaderProps {
  name: string;
  color: string | undefined;
  isFixed: boolean;
  /** Where the fader is driven by its value. */
  percent: number | undefined;
  /** Where the fader stood at first. Once a value or a hand has moved it, it stays where it was left. */
  startPercent?: number;
  onPush(percent: number): void;
}

/** A desk's fader, which can be pushed. While a hand holds it, it stays where the hand is. */
export function Fader({ name, color, isFixed, percent: value, startPercent, onPush }: FaderProps) {
  const first = value ?? startPercent;
  const [own, setOwn] = useState({ percent: first ?? 0, driven: first, isDue: false, isAtStart: true });
  const driven = own.isAtStart ? first : value;
  const [isHeld, setHeld] = useState(false);
  /** Where the grip was taken. The hand keeps hold of that place. */
  const grip = useRef<{ pointerId: number; offsetPx: number; rest: ReturnType<typeof followRest> }>(undefined);
  // A value that arrives while the fader is held waits for the hand to go, unless the hand has moved it since.
  if (driven !== own.driven) setOwn({ ...own, driven, isDue: true, isAtStart: own.isAtStart && value === undefined });
  else if (own.isDue && !isHeld) setOwn({ ...own, percent: driven ?? own.percent, isDue: false });
  const { percent } = own;

  function push(to: number): void {
    const next = Math.min(100, Math.max(0, Math.round(to)));
    if (next === percent) return;
    setOwn({ percent: next, driven: value, isDue: false, isAtStart: false });
    onPush(next);
  }

  const measure = (element: Element) => {
    const { bottom, height } = element.getBoundingClientRect();
    return { bottom, height };
  };

  /** Measures how far the hand is from the grip's own place. */
  function measureOffset({ currentTarget, clientY }: PointerEvent): number {
    const { bottom, height } = measure(currentTarget);
    return clientY - (bottom - (height * percent) / 100);
  }

  function take(event: PointerEvent<HTMLDivElement>): void {
    if (event.button !== 0 || grip.current) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    grip.current = { pointerId: event.pointerId, offsetPx: measureOffset(event), rest: followRest(event) };
    setHeld(true);
  }

  function follow(event: PointerEvent): void {
    const { current } = grip;
    if (current?.pointerId !== event.pointerId) return;
    const state = current.rest(event);
    if (state === 'leaving') current.offsetPx = measureOffset(event);
    if (state !== 'moving') return;
    const { bottom, height } = measure(event.currentTarget);
    push(((bottom - event.clientY + current.offsetPx) / height) * 100);
  }

  function pushByKey(event: KeyboardEvent): void {
    const steps: Record<string, number | undefined> = {
      ArrowUp: 1,
      ArrowRight: 1,
      ArrowDown: -1,
      ArrowLeft: -1,
      PageUp: 10,
      PageDown: -10,
      Home: -100,
      End: 100,
    };
    const step = steps[event.key];
    if (!step) return;
    event.preventDefault();
    push(percent + step);
  }

  return (
    <div
      className="fader"
      role="slider"
      tabIndex={0}
      aria-label={name}
      aria-orientation="vertical"
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={percent}
      aria-disabled={isFixed}
      inert={isFixed}
      style={{ '--control-light': color, '--percent': percent } as CSSProperties}
      onPointerDown={take}
      onPointerMove={follow}
      onLostPointerCapture={({ pointerId }) => {
        if (grip.current?.pointerId !== pointerId) return;
        grip.current = undefined;
        setHeld(false);
      }}
      onKeyDown={pushByKey}
    >
      <span className="grip" />
    </div>
  );
}

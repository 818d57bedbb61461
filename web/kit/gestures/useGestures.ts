import { type RefObject, useEffect, useEffectEvent } from 'react';
import { followGestures, type GestureSurface } from './followGestures';

/** Uses `followGestures` in a React view. Each gesture meets the surface as it was last drawn. */
export function useGestures<Item>(element: RefObject<HTMLElement | null>, surface: GestureSurface<Item>): void {
  const readSurface = useEffectEvent(() => surface);
  useEffect(() => (element.current ? followGestures(element.current, () => readSurface()) : undefined), [element]);
}

import { useEffect } from 'react';
import { stopLocating } from './boxMaintainPresenter';

/** Stops the blinking of cabinets with the view that lets them blink, also when the whole page closes. */
export function useStopLocating(sn?: string): void {
  useEffect(() => {
    window.addEventListener('pagehide', stopLocating);
    return () => {
      window.removeEventListener('pagehide', stopLocating);
      stopLocating();
    };
  }, [sn]);
}
